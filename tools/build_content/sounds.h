#pragma once
// The tables of sounds: what is heard at each event, and the voices of all creatures.

#include "publication.h"
#include "sources.h"

namespace builder {

void PublishSounds(Sources& sources, Publication& publication);

}  // namespace builder
