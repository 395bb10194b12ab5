/*
 * Samples the music channel about once a second of the game's clock, keeps the samples in memory,
 * and writes them as a table when asked.
 */
#include "app/heard_music.h"

#include <fstream>

#include "engine/audio/sound_clip.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "ui/audio/audio_source_wrapper.h"
#include "ui/zx_audio_manager.h"

namespace app {
namespace {

// Where one piece fades into another, the louder one.
const engine::SoundSource* Loudest() {
    const game::ZXAudioManager* manager = game::ZXAudioManager::IsNull() ? nullptr : game::ZXAudioManager::Instance();
    const auto* pool = manager ? manager->AudioSources.Find(game::AudioChannel::Music) : nullptr;
    const engine::SoundSource* loudest = nullptr;
    if (!pool) return nullptr;
    for (const auto& one : *pool)
        if (one->Source.IsPlaying() && (!loudest || one->Source.Volume() > loudest->Volume())) loudest = &one->Source;
    return loudest;
}

}  // namespace

void HeardMusic::Listen(const std::string& screen) {
    const double now = engine::Clock::RealNow();
    // The second is counted from the last entry: after one at 0.4, the next comes with the first
    // frame from 1.4 on. Silence gets an entry too, with empty names.
    if (!seconds_.empty() && now < seconds_.back().at + 1) return;
    if (const engine::SoundSource* music = Loudest())
        seconds_.push_back({now, screen, music->Clip()->Name(), music->Clip()->Family(), music->Position()});
    else
        seconds_.push_back({now, screen, "", "", 0});
}

bool HeardMusic::Save(const std::string& file) const {
    std::ofstream out(file);
    out << "at_s,screen,piece,family,position_s\n";
    for (const Second& second : seconds_)
        out << *engine::Format("{0:0.0},", second.at) << second.screen << "," << second.piece << "," << second.family
            << *engine::Format(",{0:0.0}", second.position) << "\n";
    // Closing writes out what is still buffered, so the check below also notices a disk that
    // filled up at the end.
    out.close();
    if (!out) engine::LogError("What was heard can't be written: " + file);
    return bool(out);
}

}  // namespace app
