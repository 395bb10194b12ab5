/*
 * Links a sound field with its clip by name: reading looks the name up, writing stores it.
 */
#include "engine/scene/fields.h"

#include "engine/audio/sound_clip.h"
#include "engine/audio/sound_table.h"

namespace engine {

void Codec<std::shared_ptr<SoundClip>>::Read(std::shared_ptr<SoundClip>& clip, Reader& in) {
    clip = nullptr;
    std::string name;
    // Null and an empty name leave the field without a clip, and without a report.
    if (in.IsNull() || !in.Get(name) || name.empty()) return;
    clip = FindSound(name);
    if (!clip) in.Report("there is no sound '" + name + "'");
}

void Codec<std::shared_ptr<SoundClip>>::Write(const std::shared_ptr<SoundClip>& clip, Writer& out) {
    if (!clip) return out.Null();
    out.Put(std::string_view(clip->Name()));
}

}  // namespace engine
