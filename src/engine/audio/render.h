#pragma once
// Makes the sound that a score describes.

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/instrument.h"
#include "engine/audio/score.h"

namespace engine {

struct WrittenSound {
    Score score;
    std::shared_ptr<const Instruments> instruments;  // that it needs, and others
};

// All that is wrong with the score, in words.
std::vector<std::string> ScoreProblems(const Score& score, const Instruments& instruments);

// For scores without problems.
float ScoreLength(const Score& score, const Instruments& instruments);  // seconds until nothing is heard
Recording Render(const Score& score, const Instruments& instruments);
void StopRendering();  // for good, as the program ends: what isn't finished comes out empty

// Linear to half of the loudest that there is, then rounder and rounder, and never above.
float Pressed(float height);

}  // namespace engine
