#pragma once
// Bundles: each folder in bundles/ travels as one file, when the game needs something of it. It is laid out like
// assets/, and its name is what the game asks for.

#include <string>
#include <unordered_set>

#include "publication.h"

namespace builder {

void PublishBundles(const engine::Folder& sources, Publication& publication);

// Those of all atlases in bundles, as "atlas/picture", and "atlas/" for each atlas.
std::unordered_set<std::string> Pictures(const engine::Folder& sources);

}  // namespace builder
