// Joining a house, and the rewards for its members at the end of each month.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/reward_strings.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "loot/loot_tables.h"
#include "loot/reward_container.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"
#include "server/factions/dev_server_faction.h"

namespace game {
namespace {

// Returns the message for rewards of an old season, whose id is "2021March" for March 2021.
std::string TellOldSeason(unsigned faction, const std::string& season, bool won) {
    const auto* content = ContentLayer::GetDataObject<ContentFactionData>(faction);
    const std::string text =
        won ? "LOC_FACTION_SEASON_REWARD_OLD_SEASON_WON" : "LOC_FACTION_SEASON_REWARD_OLD_SEASON_LOST";
    const std::string month = "LOC_MONTH_" + engine::ToUpper(season.substr(4));
    // For a win in "2021March" this gives the text key, the house's TrackingID, "LOC_MONTH_MARCH"
    // and "2021", joined by "<". An unknown house leaves its piece empty, so the month and year
    // keep their positions. The id must have at least four characters, or substr(4) throws.
    return engine::Join(std::vector{text, content ? content->TrackingID : "", month, season.substr(0, 4)}, "<");
}

}  // namespace

Reply<MFactionChooseFaction> DevServerFaction::Serve(MFactionChooseFaction::CMsg request, PlayerRecords player) {
    const unsigned faction = request.FactionPID;
    const bool exists = ContentLayer::GetDataObject<ContentFactionData>(faction) != nullptr;
    // Zero is accepted and leaves the player without a house; the cloud is then not told of a new
    // member.
    if (faction != 0 && !exists) throw Refusal(ErrorType::FactionInvalidFaction);
    (co_await player.LoadData<UserData>())->faction = faction;
    if (exists) player.AfterPush([faction] { AddFactionMember(faction); });
    co_return MFactionChooseFaction::SMsg{.FactionPID = faction};
}

Reply<MFactionAddReputation> DevServerFaction::Serve(MFactionAddReputation::CMsg request, PlayerRecords player) {
    // Zero and negative amounts are ignored, so this request can't take points away.
    if (request.Amount > 0) co_await AddFactionReputation(player, request.Amount);
}

// Each month is rewarded once. Rewards for the previous month are given immediately, older ones go to the stash.
Reply<MFactionCheckSeasonRewards> DevServerFaction::Serve(MFactionCheckSeasonRewards::CMsg, PlayerRecords player) {
    co_await engine::Until(
        [] { return FactionSeasonRewardTables::Instance()->IsLoaded && ContentLayer::Instance()->IsInitialised; });
    // Keep this order. The cloud needs the leftover points before the standings are fetched, or
    // they would be missing when the winner is determined. The player's own records are loaded
    // only after both, because ReportWhatIsLeft loads UserData through another handle and the
    // cloud calls can take long.
    co_await ReportWhatIsLeft(player.UserID());
    const auto standings = co_await GetFactionData();
    const auto user = co_await player.LoadData<UserData>();
    const unsigned faction = user->faction;
    const std::string current = ContentFactionData::GetCurrentSeasonID();
    MFactionCheckSeasonRewards::SMsg reply{.FactionData = engine::ToJson(*standings)};
    RecordList<PendingRewardsData> stash;
    for (const FactionSeason& season : standings->Seasons) {
        const std::string& id = season.SeasonID;
        // Compares start times because the ids don't sort by date. The current season is never
        // over by this test, so its rewards wait until the next month.
        const bool is_over =
            ContentFactionData::GetSeasonStartTime(id) < ContentFactionData::GetSeasonStartTime(current);
        if (faction == 0 || !is_over || user->GetReputationContributedToSeason(id) <= 0 ||
            user->HasClaimedRewardsForSeason(id))
            continue;
        // Marked before the table is looked up, so a season that has no table also counts as
        // claimed.
        user->MarkRewardsClaimedForSeason(id);
        user->SetDirty();
        const bool won = standings->WonSeason(faction, id);
        const auto table = ContentFactionData::SeasonReward(id, won);
        if (!table) continue;
        RolledRewards rolled =
            UtilityMethods::GetRewardsFromTable(table.get(), {.rewardSource = RewardSourceType::FactionSeason});
        // Set before the two cases part, so stashed rewards get their expiry times as well.
        RewardContainer::ApplyExpiryTimes(rolled.Rewards, std::nullopt);
        reply.SeasonID = id;
        // In May 2021, rewards for April go into the reply with their chest, while those for March
        // go to the stash with the message from TellOldSeason.
        if (id == ContentFactionData::GetPreviousSeasonID()) {
            reply.ShowSeasonRewards = true;
            reply.Won = won;
            reply.RewardChest = rolled.Chest;
            reply.Rewards = std::move(rolled.Rewards);
        } else {
            std::ranges::move(UtilityMethods::GetPendingRewards(rolled.Rewards, TellOldSeason(faction, id, won)),
                              std::back_inserter(stash));
        }
    }
    if (!stash.empty()) co_await DevServerPendingRewards::StashIt(player, std::move(stash));
    // The reply must carry what ApplyRewards returns, not what was rolled. Stashed rewards aren't
    // in this list, so they aren't applied here.
    reply.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(reply.Rewards));
    co_return reply;
}

}  // namespace game
