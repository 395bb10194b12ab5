#pragma once
// Turns the readable content into the files that the game downloads.

#include "publication.h"

namespace builder {

// What is looked through for faults. All: also the scenes and templates in bundles, for which the game's package must be
// open.
enum class Parts { Content, All };

// None when anything is wrong: every fault is in the log with its place, and what was published before stays.
std::optional<Publication::Result> Build(const engine::Folder& sources, const Keys& keys, engine::Folder& output,
                                         Parts parts = Parts::Content);

}  // namespace builder
