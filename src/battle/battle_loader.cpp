/*
 * Takes a story battle from the chosen parameters to the first move. The parameters are only
 * stored at first; LoadStateData then loads the scenes, starts the combat and has the board linked
 * to it. Once the state is entered, PostLoadBattle plays the opening and hands over the first
 * move. Failed loading isn't passed on as a result: PostLoadBattle finds out through CanBegin and
 * returns to the map.
 */
#include "battle/battle_loader.h"

#include "combat/system/tag_team_combat_system.h"
#include "content/tables/battle_table_entry.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "engine/base/log.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(BattleLoader)

void BattleLoader::SetBattleParameters(BattleTier difficultyTier, int subchapterID,
                                       std::shared_ptr<BattleTableEntry> entry,
                                       std::optional<FriendlingOptionData> friendling, int displayedRating,
                                       bool hasKey) {
    // Stored for the routines that run during and after the change of state. AppliedBoosters isn't
    // part of the parameters and stays untouched here.
    DifficultyTier = difficultyTier;
    SubChapterID = subchapterID;
    BattleEntry = std::move(entry);
    Friendling = std::move(friendling);
    DisplayedRating = displayedRating;
    Key = hasKey;
}

// ---- Loading, opening and unloading ----

engine::Routine BattleLoader::LoadStateData() {
    if (!BattleEntry) {
        engine::LogError("No battle can be loaded: SetBattleParameters must be called before the screen opens");
        co_return;
    }
    co_await LoadScenes("CombatTagTeam");
    // Rating and tier are written into the entry before Initialise receives it below.
    BattleEntry->UserDisplayedRating = DisplayedRating;
    BattleEntry->SetUserSelectedTier(DifficultyTier);
    // Without both systems there is nothing to initialise or link, and the calls below would use a
    // null instance.
    if (!AreScenesLoaded()) co_return;
    CombatSystemBase* fight = CombatSystemBase::Instance();
    // Started but not awaited, so that combat and board initialise side by side. LinkBoard waits
    // for both before it links their events.
    fight->Start(fight->Initialise(BattleEntry, Friendling));
    co_await LinkBoard(ForTier(BattleEntry->CollectionConfigs, DifficultyTier), BattleEntry->SpawnTableOverride());
}

engine::Routine BattleLoader::PostLoadBattle() {
    // The flag is still set from the battle before, so it is cleared before anything else happens.
    IsPostBattleInitialized = false;
    // The PID is -1 if no entry was set, because the event is raised before it is known whether
    // the battle can begin.
    const BattleLoadedArgs battle = {BattleEntry ? BattleEntry->PID : -1};
    BattleLoadedEvent.Raise(battle);
    const bool is_boss =
        BattleEntry && (BattleEntry->BattleType == BattleType::MiniBoss || BattleEntry->BattleType == BattleType::Boss);
    // A battle with a boss begins without auto play. Done here, so that the toggles are off from the first frame.
    if (is_boss && !CombatSystemBase::IsNull()) CombatSystemBase::Instance()->DisableAutoPlay();
    while (StateManager::IsChangingState()) co_await engine::NextFrame();
    // The waiting in LinkBoard also ends when a system is gone or the battle can't be fought, so
    // getting here doesn't prove that the combat is initialised. The check follows the wait for
    // the running change of state, as it may start another one.
    if (!CanBegin()) {
        StateManager::ChangeState<State::Map>();  // the log says why the battle can't begin
        co_return;
    }
    // Null if the combat system is of another type; the initial effects and the exit of the banner
    // are then skipped.
    TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    if (story) {
        story->PlayerTeam->AddInitialCombatEffects();
        story->OpponentTeam->AddInitialCombatEffects();
    }
    ZXAudioManager::PlayBattleMusic();
    co_await PlayOpeningDialogue();
    BattleStartedEvent.Raise(battle);

    CombatSystemBase& combat = *CombatSystemBase::Instance();
    if (IsDialogueOrTutorialRunning()) combat.DisableAutoPlay();  // so that the player can follow what is said
    co_await combat.PlayRoundBanner();
    if (story) {
        co_await story->PlayBannerExit();
        story->TypedCombatFlow->HasBegun = true;
    }
    GiveFirstMove();
    // Set last, so that whoever sees the flag knows the first move has been given.
    IsPostBattleInitialized = true;
}

// Plays the conversation before the battle, at normal difficulty only, and only until the player has won the battle.
engine::Routine BattleLoader::PlayOpeningDialogue() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const bool is_won = user.GetBattleProgressBit(BattleEntry->PID, BattleTier::Normal,
                                                  ExtensionMethods::IsMainNode(BattleEntry->BattleType));
    // An empty id means that the battle has no conversation. The tier compared here comes from the
    // user's data, not from DifficultyTier.
    if (BattleEntry->dialogue_id.empty() || user.CurrentBattleTier() != BattleTier::Normal || is_won) co_return;
    co_await DialogueSystem::Instance()->StartDialogueCoroutine(BattleEntry->dialogue_id);
}

// Runs before the scenes are unloaded, and also when only the board goes. Both can happen for one
// battle, so this must bear being called twice.
void BattleLoader::Unlink() {
    BattleScenes::Unlink();
    AppliedBoosters.clear();
}

}  // namespace game
