#pragma once
// Sounds that took long to make, kept on disk for the next start (engine/base/kept_files.h).

#include <cstdint>
#include <functional>
#include <string>

#include "engine/audio/samples.h"

namespace engine::KeptSounds {

// The kept sound, or else a new one. From any thread. `made_of`: a number for what it is made from.
Recording Get(const std::string& name, uint64_t made_of, const std::function<Recording()>& make);

}  // namespace engine::KeptSounds
