/*
 * Sends the player's public profile and takes battle results into the records. Both work on the
 * one record behind OwnProfile(), so a caller changes it first and then publishes.
 */
#include "arena/own_profile.h"

#include "data/layer/kept_fight.h"
#include "data/layer/reward_receiver.h"
#include "engine/base/text.h"
#include "online/orvane_accounts.h"

namespace game {

void PublishProfile() {
    const UserPvPData& player = OwnProfile();
    MPvPNameRegionUpdate::CMsg profile = {.Name = player.Name, .Region = player.Region, .Avatar = player.Avatar};
    profile.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(profile));
}

std::string Signed(int trophies) {
    // abs() removes the number's own sign, so that it doesn't appear twice: -7 becomes "−" and
    // "7". Zero gets no sign.
    return (trophies > 0 ? "+" : trophies < 0 ? "−" : "") + engine::ToText(std::abs(trophies));
}

void TakeFightResult(const MPvPBattleResult::SMsg& result) {
    KeptFight::Forget();
    UserPvPData& player = OwnProfile();
    player.CurrentLeaugePID = result.CurrentLeaugePID;
    // PvPArenaSystem::TellOfLastFight() waits for this to be 0.
    player.TrophyToLoseIfClose = 0;
    player.NextDailyRewardTime = result.NextDailyRewardTime;
    player.TotalGoldWin = result.TotalGoldWin;
    player.TotalKeysWin = result.TotalKeysWin;
    player.TotalBattlePlayedToday = result.TotalBattlePlayedToday;
    player.SeasonData.SeasonTrophies = result.SeasonTrophies;
    player.SeasonData.PlayFightInSeason = result.PlayFightInSeason;
    player.SeasonData.LastDailyReceiveDay = result.LastDailyReceiveDay;
    // Trophies are applied in any case, gold and keys only if the result holds them.
    RewardReceiver::ApplyRewards({result.EarnedTrophies});
    for (const auto& reward : {result.GoldReward, result.KeysReward})
        if (reward) RewardReceiver::ApplyRewards({*reward});
    // Milestones without an entry in RewardStatus are skipped.
    for (const unsigned pid : result.ClaimMilestonePIDs)
        if (auto* gift = TrophyRoadRewardStatus::Find(*player.RewardStatus, pid)) gift->Status = "Claim";
}

}  // namespace game
