#pragma once
// Turns the readable content into the files that the game downloads.

#include "publication.h"

namespace builder {

// What to check for faults. All includes the scenes and templates in bundles: for these, the game's package must be
// open.
enum class Parts { Content, All };

// Returns nothing if there is any fault. The log has each fault with its place, and the previous publication stays.
std::optional<Publication::Result> Build(const engine::Folder& sources, const Keys& keys, engine::Folder& output,
                                         Parts parts = Parts::Content);

}  // namespace builder
