/*
 * Applies the server's reply to a won battle and prepares what the rest of the screen shows. A
 * successful reply is first reported to analytics, then its gains are taken, the banner is chosen
 * and the rewards are sorted into separate lists. A refused reply, or one without BattleData,
 * skips all of this, yet still ends the wait of the combat system.
 */
#include "battle/results/post_battle_screen.h"

#include "battle/battle_loader.h"
#include "battle/results/result_panels.h"
#include "battle/results/victory_gains.h"
#include "battle/results/victory_medal.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/localisation/localise.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "engine/base/contains.h"
#include "online/analytics_system.h"
#include "tutorial/tutorial_system.h"

namespace game {

REGISTER(PostBattleScreen)

engine::Routine PostBattleScreen::Handle(MBattleResult::SMsg reply) {
    was_refused_ = !reply.Success;
    if (reply.Success && BattleData) {
        const auto* combat = TagTeamCombatSystem::TypedInstance();
        const UserData& user = *DataLayer::Instance()->UserGameData;
        // Reported before TakeGains applies the reply, so that firstTime depends on the progress
        // bit as it was until now. Without a combat system only the report is left out.
        if (combat)
            AnalyticsSystem::TrackBattle(
                {.battlePID = BattleData->PID,
                 .difficultyTier = DifficultyTier,
                 .win = true,
                 .firstTime = !user.GetBattleProgressBit(BattleData->PID, DifficultyTier, combat->IsMainPathBattle),
                 .reviveCount = combat->RevivesUsed,
                 .teamRating = user.UserTeamData.GetCurrentTeamRating(),
                 .blocksSwapped = combat->BlocksSwapped,
                 .battleRating = BattleData->Rating(),
                 .usedKey = BattleLoader::Instance()->Key});
        TakeGains(reply, {BattleData, DifficultyTier});
        ShowBanner();
        CanGetMonsterTokenFromAd = reply.CanGetMonsterTokenFromAd;
        CanDoubleManaStoneFromBooster = reply.CanDoubleManaStoneFromBooster;
        TookKey = engine::Contains(reply.CurrencyDecrements, int(ZXObjectType::Key), &RewardData::RewardType);
        CompareSpoils(reply.CommonBattleRewards);
        SortRewards(reply.BattleRewards);
        TutorialSystem::Instance()->SkipTutorialOfBattle(BattleData->PID);
    }
    // Both steps also follow a refusal; otherwise whoever waits for MBattleResultReceived would
    // never go on. Listeners of BattleComplete run while the flag is not yet set by this reply.
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->BattleComplete.Raise();
    MBattleResultReceived = true;
    co_return;
}

// Battles that a single victory completes show another banner, and a crown instead of medals.
void PostBattleScreen::ShowBanner() {
    // Each object is switched on or off explicitly, so the result does not depend on what the
    // template had active. Medals are only ever hidden here, never shown again.
    const auto show = [](const engine::Ref<engine::Object>& object, bool shown) {
        if (object) object->SetActive(shown);
    };
    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    const bool single = battles.IsSingleCompleteBattle(BattleData->PID);
    show(VictoryBannerDefault, !single);
    show(VictoryBannerSingleComplete, single);
    show(SingleCompleteMedals, single);
    if (single)
        for (const engine::Ref<VictoryMedal>& medal : Medals)
            if (medal) medal->GetObject()->SetActive(false);
    if (single && SingleCompleteText)
        SingleCompleteText->SetContent(Localise(battles.IsBossBattle(BattleData->PID)
                                                    ? "COMBAT_VICTORY_BOSS_DEFEATED"
                                                    : "COMBAT_VICTORY_ENEMIES_DEFEATED"));
}

// Rewards for a new level are shown separately from those of the chest. In both lists all coins, gems and the like are
// merged into one reward of each kind, at the end of the list.
void PostBattleScreen::SortRewards(std::vector<RewardData> rewards) {
    ChestRewards.clear();
    LevelUpRewards.clear();
    TaskRewards.clear();
    // Copied before the loop below, which moves the rewards out of the list.
    std::ranges::copy_if(rewards, std::back_inserter(TaskRewards),
                         [](const RewardData& reward) { return reward.TrackingSource == RewardSourceType::Challenge; });
    // Rewards of a challenge land in ChestRewards too. Their coins are merged with the chest's
    // there, while TaskRewards keeps them as a separate reward.
    for (RewardData& reward : rewards)
        (reward.TrackingSource == RewardSourceType::LevelUp ? LevelUpRewards : ChestRewards)
            .push_back(std::move(reward));
    for (auto* list : {&ChestRewards, &LevelUpRewards}) {
        for (const int kind : {ZXObjectType::SoftCurrency, ZXObjectType::HardCurrency, ZXObjectType::PlayerSP})
            RewardReceiver::MergeRewards(kind, *list);
        // Merging only marks the rewards that were absorbed; left in the list, they would appear
        // beside the merged one.
        std::erase_if(*list, [](const RewardData& reward) { return reward.HasBeenMerged; });
    }
}

}  // namespace game
