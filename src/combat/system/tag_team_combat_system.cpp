/*
 * Prepares a story battle and supplies what the flow needs between rounds. Initialise runs in
 * stages: it stores the table entry, finds the background, takes teams and challenges, starts the
 * flow, then waits for the reward seed before it wires the screens and hands over to the base
 * class. A missing chapter part or a team without creatures ends it early with CantBeFought set.
 * Afterwards BattleData and CurrentRoundIndex are the shared state from which the round count and
 * the banner are worked out.
 */
#include "combat/system/tag_team_combat_system.h"

#include "battle/battle_challenge.h"
#include "battle/battle_loader.h"
#include "battle/battle_place.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/flying_numbers.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/util/extension_methods.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "engine/scene/reference.h"
#include "navigation/busy.h"
#include "online/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TagTeamCombatSystem)

void TagTeamCombatSystem::OnAwake() {
    IMessageHandler::Register(this);
    IStateHandler::Register(this);
}

// Undoes both registrations from OnAwake before the base class cleans up. Both handler bases are
// named in the calls because each has its own Register and Remove.
void TagTeamCombatSystem::OnSingletonDestroy() {
    IMessageHandler::Remove(this);
    IStateHandler::Remove(this);
    CombatSystemBase::OnSingletonDestroy();
}

// ---- Set-up ----

engine::Routine TagTeamCombatSystem::Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                                std::optional<FriendlingOptionData> friendlingOption) {
    // The routine is suspended several times below. A second call in the meantime returns here, so
    // the flow, the teams and the challenges are not added twice.
    if (Initialised || Initialising) co_return;
    Initialising = true;
    TakeScreens();
    CacheBattleAndRoundData(battleEntry);
    co_await engine::Until([] { return ChaptersDataTable::Instance()->IsLoaded; });
    if (!FindBackground()) {
        engine::LogError("Battle " + engine::ToText(battleEntry->PID) + " doesn't belong to any part of a chapter");
        CantBeFought = true;
        co_return;
    }
    auto* flow = GetObject()->Add<TagTeamCombatFlow>();
    TakeTeams(flow, std::move(friendlingOption));
    TakeChallenges();
    co_await StartFlow();
    if (!HasBothTeams()) {
        engine::LogError("Battle " + engine::ToText(battleEntry->PID) + " has a team without creatures");
        CantBeFought = true;
        co_return;
    }
    // Only the first round is noted here. StartNextRound notes the later ones, once their
    // creatures exist.
    NoteOpponents();
    MysteryBoxCollected = false;
    co_await LoadBackground();

    DifficultyTier = BattleLoader::Instance()->DifficultyTier;
    IsMainPathBattle = ExtensionMethods::IsMainNode(BattleData->BattleType);
    // The loop below holds the set-up until BattleRewardSeedReceived is true, so nothing after it
    // runs without the seed.
    Dispatcher::Send(MBattleRewardSeed::CMsg{.UserID = OrvaneAccounts::UserID()});
    while (!BattleRewardSeedReceived) co_await engine::NextFrame();
    BoardEvents.clear();
    ScopedDamageTotals = {{BattleScope::Attack, 0}, {BattleScope::Battle, 0}};
    if (RewardsDrawer) co_await RewardsDrawer->Initialise(RewardChest);
    for (const engine::Ref<DefeatScreen>& screen :
         {DefeatScreenComponent, engine::Ref<DefeatScreen>(SurrenderScreenComponent)})
        if (screen) screen->Initialise(CommonRewardTableName, RewardChest, *BattleData);
    // The index counts from 0 and the banner from 1: index 0 of 3 rounds is passed as 1 and 3.
    if (RoundBanner) RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, RoundCount());
    WireScreens();
    // Both conditions must hold. With TutorialBattleIds at 5, a latest normal battle of 5 still
    // hides the buttons and 6 shows them; on another tier they are shown whatever the number.
    const bool is_learning = DataLayer::Instance()->UserGameData->CurrentBattleTier() == BattleTier::Normal &&
                             BattlesDataTable::GetLatestBattlePID(BattleTier::Normal) <= TutorialBattleIds;
    CanShowOptionButtons = !is_learning;
    SetShown(OptionButtons, CanShowOptionButtons);
    co_await CombatSystemBase::Initialise(BattleData, {});
}

engine::Routine TagTeamCombatSystem::UnloadBoard() {
    if (!BattleLoader::IsNull()) co_await BattleLoader::Instance()->UnloadCollectionScene();
}

void TagTeamCombatSystem::OnExitState(State::Battle, State::Type) {
    LeaveBattle();
}

// A null entry leaves the BattleData that is already held.
void TagTeamCombatSystem::CacheBattleAndRoundData(std::shared_ptr<BattleTableEntry> battleEntry) {
    if (battleEntry) BattleData = std::move(battleEntry);
}

bool TagTeamCombatSystem::FindBackground() {
    const SubchapterData* place =
        FindPartOfChapter(BattleData->Act, BattleData->Chapter, BattleLoader::Instance()->SubChapterID);
    if (!place) return false;
    CombatBGAssetName = place->CombatBGAssetName;
    CombatBGBundleName = place->CombatBGBundleName;
    // Only the first "_bg" is replaced, and 3 is its length: "forest_bg" gives "forest_atlas". A
    // name without it leaves CombatBGAtlasName as it was.
    const size_t mark = CombatBGAssetName.find("_bg");
    if (mark != std::string::npos) CombatBGAtlasName = std::string(CombatBGAssetName).replace(mark, 3, "_atlas");
    return true;
}

void TagTeamCombatSystem::TakeChallenges() {
    if (BattleChallenges::IsNull()) return;
    // The challenge objects may still have the state of an earlier battle. Only the player's record says which are
    // complete.
    const UserData& player = *DataLayer::Instance()->UserGameData;
    for (const auto& [id, challenge] : BattleChallenges::Instance()->Challenges) {
        if (challenge->OwningBattle != BattleData->PID) continue;
        // Reset comes before the assignment, so the player's record has the last word on
        // IsComplete.
        challenge->Reset();
        challenge->IsComplete = player.IsChallengeComplete(id);
        (challenge->IsComplete ? PreviouslyCompletedCombatChallenges : CombatChallenges).push_back(challenge.get());
    }
    // Only challenges that are still open are initialised. Those in
    // PreviouslyCompletedCombatChallenges stay out of this list, and so out of the resets at the
    // end of the battle.
    for (BattleChallengeBase* challenge : CombatChallenges) {
        challenge->Initiliase();
        if (challenge->StartsComplete) challenge->IsComplete = true;
    }
}

// Appends without clearing or removing duplicates: two enemies with the same TID give two entries.
// It must therefore run just once per round.
void TagTeamCombatSystem::NoteOpponents() {
    for (const engine::Ref<CombatantBase>& combatant : OpponentTeam->RoundCombatants)
        if (combatant) OpponentMonsterPIDs.push_back(combatant->MonsterData->TID);
}

// ---- Rounds ----

int TagTeamCombatSystem::RoundCount() const {
    return int(BattleData->Rounds.size());
}

engine::Routine TagTeamCombatSystem::PlayRoundBanner() {
    if (!RoundBanner) co_return;
    ZXAudioManager::PlayBattleMusic();
    RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, int(BattleData->Rounds.size()));
    // The opponent is introduced only before the first round, and only if that round has
    // DoEnemyCollection. The check for an empty list must come before Rounds[0].
    const bool introduces_opponent =
        CurrentRoundIndex == 0 && !BattleData->Rounds.empty() && BattleData->Rounds[0].DoEnemyCollection;
    co_await RoundBanner->PlayRoundBanner(introduces_opponent, BattleData->OpponentSprite,
                                          BattleData->BattleType == BattleType::Boss);
}

// Not during a dialogue or a tutorial, nor while an opening dialogue may be about to begin: it would continue behind
// the pause screen.
bool TagTeamCombatSystem::CanPause() const {
    if (IsDialogueOrTutorialRunning() || !IsLoaded()) return false;
    return CombatSystemBase::CanPause();
}

bool TagTeamCombatSystem::IsLoaded() const {
    // Without a BattleLoader there is no loading to wait for, so the battle counts as loaded.
    return BattleLoader::IsNull() || BattleLoader::Instance()->IsPostBattleInitialized;
}

}  // namespace game
