#pragma once
// Turns the readable content into the files that the game downloads.

#include "publication.h"

namespace builder {

// None when anything is wrong: every fault is in the log with its place, and what was published before stays.
std::optional<Publication::Result> Build(const engine::Folder& sources, const Keys& keys, engine::Folder& output);

}  // namespace builder
