/*
 * Decides what a tap on the arena's button does and welcomes newcomers. A tap passes two gates in
 * turn, first the closed arena and then the newcomer with too few creatures, and changes the state
 * only after both. A refusal ends with a tooltip or with Doorstop's tutorial. Welcome() runs apart
 * from the tap but uses the same newcomer test and GetTutorial(), so both agree on who is let in.
 */
#include "arena/arena_button.h"

#include "arena/own_profile.h"
#include "arena/pvp_arena_system.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/player.h"
#include "data/rules/arena_rules.h"
#include "data/rules/feature_controller.h"
#include "engine/base/text.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(ArenaButton)

static bool IsNewcomer() {
    // Trophies count as experience too: with 1 trophy, a player is no newcomer even if the
    // tutorial was never played.
    return !UtilityMethods::PlayedArenaTutorial() && OwnProfile().Trophies < 1;
}

void ArenaButton::OnAwake() {
    GetObject()->SetName("ToArena");
}

bool ArenaButton::IsOpen() {
    return FeatureController::IsPlaceOpen(State::PvPArena());
}

void ArenaButton::OnEnterState(State::All, State::Type) {
    // Until the player's data has arrived, the lock keeps its present look. A later change of
    // state sets it.
    if (!DataLayer::UserDataInitialised) return;
    if (IsOpen())
        ArenaUnlockState();
    else
        ArenaLockState();
}

void ArenaButton::ArenaLockState() {
    SetShown(LockImage, true);
}
void ArenaButton::ArenaUnlockState() {
    SetShown(LockImage, false);
}

void ArenaButton::ToPvPArena() {
    if (!IsOpen()) {
        // When Doorstop's tutorial starts, it replaces the tooltip and its sound. Otherwise the
        // tap falls through to them.
        if (IntroduceDoorstop()) return;
        const std::string why = Localise("LOC_ARENA_TOOLTIP_LOCKEDBUTTON", FeatureController::ArenaUnlockLevel);
        ToolTipManager::Instance()->Show(why, this, {}, false);
        ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
        return;
    }
    // If no tutorial has the welcome's trigger, GetTutorial() returns null as well, and newcomers
    // are refused here.
    if (IsNewcomer() && !GetTutorial()) {
        ToolTipManager::Instance()->Show("LOC_ARENA_TOOLTIP_LOCKEDBUTTON_B", this);
        ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
        return;
    }
    StateManager::ChangeState<State::PvPArena>();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
    PvPArenaSystem::Instance()->OnArenaButtonsTapped.Raise(TutorialCompletionType::ArenaButtonTapped);
}

void ArenaButton::Welcome() {
    const TutorialData* first_words = IsNewcomer() ? GetTutorial() : nullptr;
    if (first_words) {
        const int index = first_words->Index;
        TutorialSystem::Instance()->LoadTutorial(first_words->ID, true);
        // The welcome counts as seen as soon as it is loaded, both here and on the server, not
        // when the player reaches its end.
        DataLayer::Instance()->UserGameData->SetTutorialComplete(index);
        MTutorialComplete::CMsg seen{.TutorialIndex = index};
        seen.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(seen));
    }
    if (UtilityMethods::PlayedArenaTutorial()) OwnProfile().IsArenaTutorialComplete = true;
}

// At the first tap, Doorstop explains in person that the arena is still closed. Returns false if he has done so before,
// or if a tutorial is running.
bool ArenaButton::IntroduceDoorstop() {
    TutorialSystem& tutorials = *TutorialSystem::Instance();
    const TutorialData* refusal = tutorials.Tutorials.Find("arena_closed");
    // LoadTutorial() must stay last, because it acts: it may run only after the other tests have
    // passed.
    return refusal && !tutorials.TutorialRunning() &&
           !DataLayer::Instance()->UserGameData->IsTutorialComplete(refusal->Index) &&
           tutorials.LoadTutorial(refusal->ID, true);
}

const TutorialData* ArenaButton::GetTutorial() {
    for (const auto& [id, tutorial] : TutorialSystem::Instance()->Tutorials) {
        // The first tutorial with this trigger decides alone. If its parameter is 3, a player with
        // 2 creatures gets null and one with 3 gets the tutorial. A parameter that isn't a number
        // counts as 0.
        if (tutorial.TriggerType() != TutorialTriggerType::CollectNineArenaMonsters) continue;
        const int needed = engine::ParseNumber<int>(tutorial.TriggerParameter).value_or(0);
        return DataLayer::Instance()->UserGameData->monster_count >= needed ? &tutorial : nullptr;
    }
    return nullptr;
}

}  // namespace game
