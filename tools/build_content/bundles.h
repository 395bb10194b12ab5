#pragma once
// Bundles: each folder in bundles/ travels as one file, when the game needs something of it. It is laid out like
// assets/, and its name is what the game asks for.

#include "publication.h"

namespace builder {

void PublishBundles(const engine::Folder& sources, Publication& publication);

}  // namespace builder
