#pragma once
// The tables of sounds: what is heard at each event, and the voices of all creatures.

#include "publication.h"
#include "sources.h"

namespace builder {

// The sounds themselves are in the folder of the game.
void PublishSounds(Sources& sources, const engine::Folder& game, Publication& publication);

}  // namespace builder
