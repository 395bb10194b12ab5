#include "engine/audio/kept_sounds.h"

#include <cstring>
#include <string_view>

#include "engine/base/kept_files.h"

namespace engine::KeptSounds {
namespace {

KeptFiles& Files() {
    static auto* files = new KeptFiles(100 << 20);
    return *files;
}

// ---- Packed: each frame as a step from the one before, and how far the right side is from the left. Most steps are
// small, and take a byte ----

void Put(std::string& packed, int step) {
    auto number = uint32_t(step < 0 ? -2 * step - 1 : 2 * step);
    for (; number >= 128; number >>= 7) packed += char(number | 128);
    packed += char(number);
}
int Take(std::string_view packed, size_t& at) {
    uint32_t number = 0;
    for (int shift = 0; at < packed.size() && shift < 32; shift += 7) {
        const auto byte = uint8_t(packed[at++]);
        number |= uint32_t(byte & 127) << shift;
        if (byte < 128) break;
    }
    return number % 2 ? -int(number / 2) - 1 : int(number / 2);
}

std::string Pack(const Recording& recording) {
    std::string packed;
    packed.reserve(recording.size() * 2);
    StoredFrame last;
    int apart = 0;
    for (const StoredFrame& frame : recording) {
        const int now_apart = frame.right - frame.left;
        Put(packed, frame.left - last.left);
        Put(packed, now_apart - apart);
        last = frame;
        apart = now_apart;
    }
    return packed;
}

Recording Unpack(std::string_view packed) {
    Recording recording;
    recording.reserve(packed.size() / 2);
    int left = 0, apart = 0;
    for (size_t at = 0; at < packed.size();) {
        left += Take(packed, at);
        apart += Take(packed, at);
        recording.push_back({int16_t(left), int16_t(left + apart)});
    }
    return recording;
}

}  // namespace

void Open(const std::filesystem::path& folder) {
    Files().Open(folder);
}

Recording Get(const std::string& name, uint64_t made_of, const std::function<Recording()>& make) {
    if (!Files().IsOpen()) return make();
    const std::string_view head(reinterpret_cast<const char*>(&made_of), sizeof made_of);
    if (const std::string kept = Files().Read(name); kept.starts_with(head))
        return Unpack(std::string_view(kept).substr(head.size()));
    Recording made = make();
    Files().Write(name, std::string(head) + Pack(made));
    return made;
}

}  // namespace engine::KeptSounds
