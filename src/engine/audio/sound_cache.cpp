#include "engine/audio/sound_cache.h"

#include <cstring>
#include <span>
#include <string_view>
#include <utility>

#include "engine/base/disk_cache.h"

namespace engine::SoundCache {
namespace {

// ---- The packed format ----
//
// Each value is stored as its distance from a straight line through the two values before it. The right channel is
// stored relative to the left one. Most of these numbers are small, and their low and high bytes are stored apart, so
// that the files compress well.

class Course {  // encodes each 16-bit number by the two before it, and decodes it; overflows wrap around
public:
    uint16_t StepTo(uint16_t value) {
        const auto off = int16_t(value - Next());
        Go(value);
        return uint16_t(off < 0 ? -2 * off - 1 : 2 * off);
    }
    uint16_t Follow(uint16_t step) {
        const auto value = uint16_t(Next() + (step % 2 ? -(step / 2) - 1 : step / 2));
        Go(value);
        return value;
    }

private:
    int Next() const { return 2 * last_ - before_; }
    void Go(uint16_t value) { before_ = std::exchange(last_, value); }

    uint16_t last_ = 0, before_ = 0;
};

struct Head {
    uint64_t content_hash = 0;
    int rate = 0;
};

std::string Pack(const Head& head, const std::vector<StoredFrame>& frames) {
    const size_t count = frames.size() * 2;
    std::string packed(sizeof head + count * 2, 0);
    std::memcpy(packed.data(), &head, sizeof head);
    char *low = packed.data() + sizeof head, *high = low + count;
    Course left, apart;
    for (const StoredFrame& frame : frames)
        for (const uint16_t step :
             {left.StepTo(uint16_t(frame.left)), apart.StepTo(uint16_t(frame.right - frame.left))}) {
            *low++ = char(step);
            *high++ = char(step >> 8);
        }
    return packed;
}

std::vector<StoredFrame> Unpack(std::string_view packed) {
    const size_t count = packed.size() / 2;
    Course left, apart;
    const auto step = [&](size_t i) { return uint16_t(uint8_t(packed[i]) | uint8_t(packed[count + i]) << 8); };
    std::vector<StoredFrame> frames(count / 2);
    for (size_t i = 0; i + 1 < count; i += 2) {
        StoredFrame& frame = frames[i / 2];
        frame.left = int16_t(left.Follow(step(i)));
        frame.right = int16_t(frame.left + apart.Follow(step(i + 1)));
    }
    return frames;
}

}  // namespace

Recording Get(const std::string& name, uint64_t content_hash, const std::function<Recording()>& make) {
    const std::string file = "sound " + name, kept = SharedDiskCache().Read(file);
    Head head;
    if (kept.size() > sizeof head) {
        std::memcpy(&head, kept.data(), sizeof head);
        if (head.content_hash == content_hash) return {Unpack(std::string_view(kept).substr(sizeof head)), head.rate};
    }
    Recording made = make();
    if (SharedDiskCache().IsOpen()) SharedDiskCache().Write(file, Pack({content_hash, made.rate}, made.frames));
    return made;
}

}  // namespace engine::SoundCache
