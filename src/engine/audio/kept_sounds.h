#pragma once
// Sounds that took long to make, kept on disk for the next start, like painted pictures.

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

#include "engine/audio/samples.h"

namespace engine::KeptSounds {

void Open(const std::filesystem::path& folder);  // music lies beside it; without a folder nothing is kept

// The kept sound, or else a new one. From any thread. `made_of`: a number for what it is made from.
Recording Get(const std::string& name, uint64_t made_of, const std::function<Recording()>& make);

}  // namespace engine::KeptSounds
