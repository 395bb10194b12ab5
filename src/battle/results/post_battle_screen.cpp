#include "battle/results/post_battle_screen.h"

#include "battle/battle_loader.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/tables/battle_table_entry.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/player_quest_data.h"
#include "data/records/serialisable_data_list.h"
#include "data/util/object_type.h"
#include "engine/base/not_built.h"
#include "notify/analytics_system.h"
#include "rewards/reward_receiver.h"
#include "tutorial/tutorial_system.h"

namespace game {

REGISTER(PostBattleScreen)

void PostBattleScreen::Initialise(std::vector<RewardData>, std::string, std::vector<RewardData>, bool,
                                  std::shared_ptr<BattleTableEntry> battleData, BattleTier difficulty) {
    battle_ = std::move(battleData);
    tier_ = difficulty;
}

// ---- The server's answer ----

engine::Routine PostBattleScreen::Handle(MBattleResult::SMsg reply) {
    if (reply.Success && battle_) {
        const auto* combat = TagTeamCombatSystem::TypedInstance();
        const UserData& user = *DataLayer::Instance()->UserGameData;
        if (combat)
            AnalyticsSystem::TrackBattle(
                {.battlePID = battle_->PID,
                 .difficultyTier = tier_,
                 .win = true,
                 .firstTime = !user.GetBattleProgressBit(battle_->PID, tier_, combat->IsMainPathBattle),
                 .reviveCount = combat->RevivesUsed,
                 .teamRating = user.UserTeamData.GetCurrentTeamRating(),
                 .blocksSwapped = combat->BlocksSwapped,
                 .battleRating = battle_->Rating(),
                 .usedKey = BattleLoader::Instance()->Key});
        for (const auto* rewards : {&reply.BattleRewards, &reply.CommonBattleRewards, &reply.CurrencyDecrements})
            RewardReceiver::ApplyRewards(*rewards);
        CanGetMonsterTokenFromAd = reply.CanGetMonsterTokenFromAd;
        CanDoubleManaStoneFromBooster = reply.CanDoubleManaStoneFromBooster;
        SortRewards(reply.BattleRewards);
        ApplyProgress(reply);
        ApplyQuests(reply.Quests);
    }
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->BattleComplete.Raise();
    MBattleResultReceived = true;
    if (ContinueButton) ContinueButton->SetActive(true);
    co_return;
}

// What a new level gives is shown by itself; coins of all sorts come as one sum, and last.
void PostBattleScreen::SortRewards(std::vector<RewardData> rewards) {
    ChestRewards.clear();
    LevelUpRewards.clear();
    for (RewardData& reward : rewards)
        (reward.TrackingSource == RewardSourceType::LevelUp ? LevelUpRewards : ChestRewards)
            .push_back(std::move(reward));
    for (auto* list : {&ChestRewards, &LevelUpRewards}) {
        for (const int kind : {ZXObjectType::SoftCurrency, ZXObjectType::HardCurrency, ZXObjectType::PlayerSP})
            RewardReceiver::MergeRewards(kind, *list);
        std::erase_if(*list, [](const RewardData& reward) { return reward.HasBeenMerged; });
    }
}

void PostBattleScreen::ApplyProgress(const MBattleResult::SMsg& reply) const {
    UserData& user = *DataLayer::Instance()->UserGameData;
    if (reply.MonsterTokenOnNode) {
        user.MonsterTokensProgression->AddMonsterToken(*reply.MonsterTokenOnNode);
        user.MonsterTokensProgression.Notify();
    }
    const bool on_main_path = CombatSystemBase::IsNull() || CombatSystemBase::Instance()->IsMainPathBattle;
    user.SetBattleProgressBit(battle_->PID, tier_, on_main_path, reply.MedalAchieved);
    DataLayer::Instance()->AddPAUConversionData(PAUConversionCondition::CompletedBattle,
                                                user.BattleProgressT1.GetHighestSetBit(), false);
    if (reply.CurrentChapterIndex > user.CurrentChapterIndex) user.CurrentChapterIndex = reply.CurrentChapterIndex;
    if (reply.CurrentSubchapterIndex > user.CurrentSubchapterIndex)
        user.CurrentSubchapterIndex = reply.CurrentSubchapterIndex;
    if (reply.CurrentStoryBattleIndex > user.ccb) user.ccb = reply.CurrentStoryBattleIndex;
    for (const int challenge : reply.CompleteChallengeIDs) user.SetChallengeComplete(challenge);
    TutorialSystem::Instance()->SkipTutorialOfBattle(battle_->PID);
}

void PostBattleScreen::ApplyQuests(const std::string& quests) {
    if (quests.empty()) return;
    const auto list = engine::FromJson<SerialisableDataList<PlayerQuestData>>(quests);
    if (!list) return;
    DataLayer& records = *DataLayer::Instance();
    for (const auto& quest : list->DataList) {
        const auto known = records.PlayerQuests.Find(quest->PID);
        const bool was_complete = known && known->Complete();
        if (known)
            known->Progress = *quest->Progress;
        else
            records.PlayerQuests.Add(quest->PID, quest);
        if (!was_complete && (known ? known : quest)->Complete()) records.QuestCompleteEvent.Raise({quest->PID});
    }
}

// ---- What the player sees ----

void PostBattleScreen::ShowResults(int medalLevel) {
    if (Root) Root->SetActive(true);
    if (ContinueButton) ContinueButton->SetActive(MBattleResultReceived);
    int level = 0;
    for (const auto& medal : {Medal1, Medal2, Medal3})
        if (medal) medal->SetActive(level++ <= std::clamp(medalLevel, 0, 2));
    NOT_BUILT("the show after a victory");
}

void PostBattleScreen::Finish() {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->BattleResultShown.Raise();
    Start(BackToState(State::Map()));
}

engine::Routine PostBattleScreen::BackToState(State::Type state, State::Type majorOverride) {
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->SetCombatTimeScale(1);
    CombatSystemBase::SetPitch(1);
    DataLayer::Instance()->UserGameData->RemoveEffectsByScope(PlayerEffect::EffectScope::Battle);
    StateManager::ChangeState(state, majorOverride);
    co_return;
}

}  // namespace game
