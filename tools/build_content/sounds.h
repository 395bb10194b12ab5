#pragma once
// Publishes the tables of sounds: what is heard at each event, the voices of all creatures, and the channels.

#include "publication.h"
#include "sources.h"

namespace builder {

// `game` is the folder with the game's assets, which has the sounds themselves.
void PublishSounds(Sources& sources, const engine::Folder& game, Publication& publication);

}  // namespace builder
