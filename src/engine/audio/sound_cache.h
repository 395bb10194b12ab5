#pragma once
// A cache on disk for sounds, which take long to make (see engine/base/disk_cache.h).

#include <cstdint>
#include <functional>
#include <string>

#include "engine/audio/samples.h"

namespace engine::SoundCache {

// Returns the cached sound, or makes and caches a new one. Can be called from any thread. `content_hash` is a hash of
// all that the sound is made from: if it differs from that of the cached sound, the sound is made again.
Recording Get(const std::string& name, uint64_t content_hash, const std::function<Recording()>& make);

}  // namespace engine::SoundCache
