#pragma once
// Computes the sound that a score describes.

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/instrument.h"
#include "engine/audio/score.h"

namespace engine {

struct WrittenSound {
    Score score;
    std::shared_ptr<const Instruments> instruments;  // the whole table, not only those that the score needs
};

// Returns what is wrong with the score, in words; empty if it can be played. Some faults hide others until they are
// corrected.
std::vector<std::string> ScoreProblems(const Score& score, const Instruments& instruments);

// ScoreLength and Render need a score without problems. The length is in seconds: until the sound has died away, or
// until a loop begins again.
float ScoreLength(const Score& score, const Instruments& instruments);
Recording Render(const Score& score, const Instruments& instruments);
void StopRendering();  // called when the program ends; unfinished sounds are empty

// Limits a sample smoothly: up to 0.5 it stays the same, above that it approaches 0.95 more and more slowly.
float SoftClip(float height);

}  // namespace engine
