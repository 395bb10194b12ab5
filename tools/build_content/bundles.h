#pragma once
// Bundles: each folder in bundles/ travels as one file, when the game needs something of it. It is laid out like
// assets/, and its name is what the game asks for.

#include <string>
#include <unordered_set>

#include "publication.h"

namespace builder {

void PublishBundles(const engine::Folder& sources, Publication& publication);

// Those of all atlases, in bundles and in the game itself, as "atlas/picture". Reports those that nobody can draw.
std::unordered_set<std::string> Pictures(const engine::Folder& sources, const engine::Folder& game);

// "painted:tile,tindersnap" needs somebody of that name who has a body.
void CheckBodies(const engine::Folder& sources, const Table& creatures);

}  // namespace builder
