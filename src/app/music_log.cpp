#include "app/music_log.h"

#include <fstream>

#include "battle/results/defeat_screen.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "engine/audio/mixer.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "navigation/state_manager.h"

namespace app {
namespace {

using namespace game;

// A voice can't be heard before its sound has been rendered. Without an audio device nothing is rendered, and `data` is
// empty.
bool IsHeardMusic(const engine::mixer::Voice& voice) {
    return voice.Runs() && voice.group->in && voice.group->in->name == "Music" && (!voice.data || voice.data.IsReady());
}

// The results of a battle have music of their own, so they are recorded as another screen.
bool IsFightOver() {
    const State::Type screen = StateManager::CurrentState();
    if ((screen != State::Battle() && screen != State::BattlePvP()) || CombatSystemBase::IsNull()) return false;
    const CombatSystemBase& fight = *CombatSystemBase::Instance();
    const DefeatScreen* defeat = fight.DefeatScreenComponent;
    return (fight.TypedCombatFlow && fight.TypedCombatFlow->IsOver) ||
           (defeat && defeat->GetObject()->ActiveInHierarchy());
}

}  // namespace

void MusicLog::Listen(const std::string& screen) {
    const double now = engine::Clock::RealNow();
    if (!seconds_.empty() && now < seconds_.back().at + 1) return;
    Second second{.at = now, .screen = screen + (IsFightOver() ? " over" : "")};
    const std::lock_guard lock(engine::mixer::lock);
    float most = 0;
    for (const auto& voice : engine::mixer::voices) {
        const float loudness = IsHeardMusic(*voice) ? voice->volume * voice->group->Loudness() : 0;
        if (loudness <= most) continue;  // while one piece fades into another, the louder one counts
        most = loudness;
        second.piece = voice->clip->Name();
        second.position = float(voice->position);
    }
    seconds_.push_back(std::move(second));
}

bool MusicLog::Save(const std::string& file) const {
    std::ofstream out(file);
    out << "at_s,screen,piece,position_s\n";
    for (const Second& second : seconds_)
        out << *engine::Format("{0:0.0},", second.at) << second.screen << "," << second.piece
            << *engine::Format(",{0:0.0}", second.position) << "\n";
    out.close();
    if (!out) engine::LogError("The list of the music can't be written to " + file);
    return bool(out);
}

}  // namespace app
