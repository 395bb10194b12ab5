#include "engine/audio/kept_sounds.h"

#include <cstring>
#include <string_view>
#include <utility>

#include "engine/base/kept_files.h"

namespace engine::KeptSounds {
namespace {

KeptFiles& Files() {
    static auto* files = new KeptFiles(46 << 20);
    return *files;
}

// ---- Packed: how far each value is from where the last two lead, and the same for the distance between both sides.
// Most of these steps are small; their lower and upper bytes lie apart, so that the files get small, too ----

class Course {  // numbers go round, as those of the frames do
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

std::string Pack(std::string_view head, const Recording& recording) {
    const size_t count = recording.size() * 2;
    std::string packed(head);
    packed.resize(head.size() + count * 2);
    char *low = packed.data() + head.size(), *high = low + count;
    Course left, apart;
    for (const StoredFrame& frame : recording)
        for (const uint16_t step :
             {left.StepTo(uint16_t(frame.left)), apart.StepTo(uint16_t(frame.right - frame.left))}) {
            *low++ = char(step);
            *high++ = char(step >> 8);
        }
    return packed;
}

Recording Unpack(std::string_view packed) {
    const size_t count = packed.size() / 2;
    Recording recording(count / 2);
    Course left, apart;
    const auto step = [&](size_t i) { return uint16_t(uint8_t(packed[i]) | uint8_t(packed[count + i]) << 8); };
    for (size_t i = 0; i < recording.size(); ++i) {
        StoredFrame& frame = recording[i];
        frame.left = int16_t(left.Follow(step(2 * i)));
        frame.right = int16_t(frame.left + apart.Follow(step(2 * i + 1)));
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
    Files().Write(name, Pack(head, made));
    return made;
}

}  // namespace engine::KeptSounds
