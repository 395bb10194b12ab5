/*
 * Takes creatures out of the player's list in exchange for faction tokens, reputation and, if
 * requested, their runes, and makes runes from those one rarity lower. Both handlers test the
 * request against the loaded records and throw a Refusal if it can't be met. Costs and gains then
 * go into one list of rewards, in which a negative quantity is a cost, and
 * DevServerRewards::ApplyRewards carries it out. Reputation isn't a reward in that list:
 * DevServerFaction adds it separately.
 */
#include "server/monsters/dev_server_convert.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/monsters/promotion.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/prices.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "server/core/dev_server_rewards.h"
#include "server/factions/dev_server_faction.h"
#include "server/monsters/dev_server_monsters.h"
#include "server/users/letters.h"

namespace game {

SERVER_CLASS(DevServerConvert)

Reply<MConvertMonsters> DevServerConvert::Serve(MConvertMonsters::CMsg request, PlayerRecords player) {
    const auto standings = co_await DevServerFaction::GetFactionData();
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const auto user = co_await player.LoadData<UserData>();
    const auto purse = co_await player.LoadData<UserCurrencyData>();

    // Ids of creatures that the player doesn't have are ignored.
    auto& all = monsters->DataList;
    // Moves the requested creatures to the end and keeps the order of the others: 1, 2, 3, 4 with
    // a request for 2 and 4 becomes 1, 3, 2, 4. An id that is requested twice still counts once,
    // as each creature is tested once. `leaving` refers to positions in `all`, so the list must
    // not change before the erase below.
    const auto leaving = std::ranges::stable_partition(
        all, [&](const auto& monster) { return !engine::Contains(request.MonsterIDs, *monster->mid); });
    // Shares ownership of the creatures, because their runes, points and tokens are still needed
    // after they have been erased from the list.
    const std::vector<std::shared_ptr<MonsterInitData>> given(leaving.begin(), leaving.end());
    // The first creature, members of a team and locked creatures can't leave, even if the client requests it.
    const StayReason reason = co_await DevServerMonsters::GetStayReason(player, given);
    if (reason != StayReason::None)
        throw Refusal(reason == StayReason::Locked ? ErrorType::UpgradeLockedMonster : ErrorType::EnlistInvalidMonster);
    all.erase(leaving.begin(), leaving.end());
    // The count is stored apart from the list, so it has to follow each change of the list's size.
    user->monster_count = int(all.size());
    SayGoodbye(player, *user, given, NewHome::Houses);

    MConvertMonsters::SMsg reply{.Option = request.Option};
    constexpr auto kSource = RewardSourceType::MonsterConversion;
    const UtilityMethods::WornRunes worn = UtilityMethods::GetWornRunes(given);
    // Destroyed runes are only counted for the reply. Kept runes become rewards, together with the
    // price of their removal.
    if (request.Option == DonationOption::DestroyRunes) reply.RunesDestroyed = int(worn.runes.size());
    if (request.Option == DonationOption::KeepRunes)
        reply.Results = DevServerMonsters::KeepRunes(worn, *purse, kSource);

    int points = 0, tokens = 0;
    for (const auto& monster : given) {
        reply.RemovedMonsterIDs.push_back(monster->mid);
        points += UtilityMethods::GetMonsterReputationValue(*monster);
        tokens += UtilityMethods::GetTokensFromReputation(*monster);
    }
    // With faction 0 there are neither tokens nor reputation, but the creatures leave all the
    // same.
    const unsigned faction = user->faction;
    if (faction != 0 && tokens > 0)
        reply.Results.push_back(
            {.RewardType = ZXObjectType::FactionToken, .Quantity = tokens, .TrackingSource = kSource});
    reply.Results = co_await DevServerRewards::ApplyRewards(player, std::move(reply.Results));
    if (faction != 0 && points > 0 && ContentLayer::GetDataObject<ContentFactionData>(faction))
        co_await DevServerFaction::AddFactionReputation(player, points, standings);

    // Captures copies of the id and the count, so that the callback needs nothing from this
    // coroutine.
    player.AfterPush(
        [id = player.UserID(), count = int(given.size())] { Stats::LogStat(id, StatType::ConvertMonster, count); });
    co_return reply;
}

Reply<MCraftRune> DevServerConvert::Serve(MCraftRune::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const int count = request.DesiredQuantity;
    if (const auto objection =
            UtilityMethods::WhyNotCraftRune(request.DesiredType, request.DesiredRarity, count, *purse))
        throw Refusal(*objection);

    const auto runes = [&](ContentRarity rarity, int quantity) {
        return RewardData{.RewardType = ZXObjectType::Rune,
                          .Quantity = quantity,
                          .ObjectId = ContentRuneData::GetRunePID(request.DesiredType, rarity),
                          .TrackingSource = RewardSourceType::Crafting};
    };
    // Rarities are consecutive numbers here, so 1 less is the next lower one. If
    // kRunesForOneBetter is 3, a request for 2 runes gives 2 of the desired rarity and takes 6 of
    // the one below.
    const ContentRarity below = ContentRarity(int(request.DesiredRarity) - 1);
    co_return MCraftRune::SMsg{
        .Results = co_await DevServerRewards::ApplyRewards(
            player, {runes(request.DesiredRarity, count), runes(below, -count * UtilityMethods::kRunesForOneBetter)})};
}

}  // namespace game
