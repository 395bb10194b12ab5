#pragma once
// Turns the readable content into the files that the game reads.

#include "publication.h"

namespace builder {

// What to check for faults. Parts::All also loads the scenes and templates in bundles, as the game does. They use the
// game's package, which must be open. Parts::Game also expects every file that the whole game needs.
enum class Parts { Content, All, Game };

// If there are faults, logs them with their places and returns nothing. The previous publication then stays, unless the
// fault was in writing the files.
std::optional<Publication::Result> Build(const engine::Folder& sources, const Keys& keys, engine::Folder& output,
                                         Parts parts = Parts::Content);

}  // namespace builder
