/*
 * Exchanges tokens for creatures at a price per creature that depends on rarity. Both handlers
 * find the row for the rarity with RulesFor, check the count and the player's tokens with CostOf,
 * and collect the creatures as rewards. PriceOf then adds the tokens as a negative reward, so that
 * a single call of ApplyRewards handles both sides. One handler generates the species that was
 * requested, the other rolls from the row's summon table.
 */
#include "server/monsters/dev_server_monster_token.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/reward_strings.h"
#include "loot/rollable_managers.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerMonsterToken)

namespace {

// Returns the first row that `fits` accepts, as a reference into the catalogue and not as a copy.
// Refuses if there is none, so callers needn't test the result.
template <class Fits>
const ContentTokensData& RulesFor(Fits fits) {
    for (const auto& [pid, rules] : ContentLayer::GetTableContents<ContentTokensData>())
        if (fits(*rules)) return *rules;
    throw Refusal(ErrorType::ItemNotAvailableForPurchase);
}

// Returns how many tokens `count` creatures cost. Refuses if the player has too few, or if the count is below 1.
int CostOf(const ContentTokensData& rules, int count, const UserCurrencyData& purse, unsigned token) {
    // Multiplied in 64 bits, because the count comes from the request: 50 tokens times 100,000,000
    // is 5,000,000,000, too much for a 32-bit int. It is narrowed only after it has been compared
    // with the player's tokens.
    const std::int64_t cost = std::int64_t(rules.TokenRequiredToSummon) * count;
    // The count needs its own test: -2 creatures at 50 tokens would cost -100, which any balance
    // covers, and PriceOf would turn that into a gain of 100.
    if (count < 1 || purse.GetCurrency(ZXObjectType::MonsterToken, token) < cost)
        throw Refusal(ErrorType::InsufficientCurrency);
    return int(cost);
}

RewardData PriceOf(unsigned token, int cost, RewardSourceType source) {
    return {.RewardType = ZXObjectType::MonsterToken, .Quantity = -cost, .ObjectId = token, .TrackingSource = source};
}

}  // namespace

Reply<MSummonMonsterFromToken> DevServerMonsterToken::Serve(MSummonMonsterFromToken::CMsg request,
                                                            PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const ContentTokensData& rules =
        RulesFor([&](const ContentTokensData& row) { return row.Rarity == request.MonsterRarity; });
    // The tokens of a creature are stored under the PID of the creature itself.
    const int cost = CostOf(rules, request.Count, *purse, request.MonsterPID);
    const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(request.MonsterPID);
    // The row was chosen by the rarity in the request, so the species must really have that
    // rarity. Otherwise a rare creature could be had at the price of a common one.
    if (!kind || kind->Rarity != rules.RarityEnum) throw Refusal(ErrorType::ItemNotAvailableForPurchase);

    std::vector<RewardData> rewards;
    // Each creature is generated separately and gets its own entry, as the metadata describes a
    // single creature.
    for (int i = 0; i < request.Count; ++i)
        rewards.push_back({.RewardType = ZXObjectType::Monster,
                           .Quantity = 1,
                           .RewardMetaData = engine::ToJson(
                               *UtilityMethods::GenerateMonsterInitialistionData(request.MonsterPID, 1, 0, false)),
                           .TrackingSource = RewardSourceType::MonsterSummon});
    rewards.push_back(PriceOf(request.MonsterPID, cost, RewardSourceType::MonsterSummon));
    co_return MSummonMonsterFromToken::SMsg{.Rewards =
                                                co_await DevServerRewards::ApplyRewards(player, std::move(rewards))};
}

Reply<MSummonMonsterFromWildToken> DevServerMonsterToken::Serve(MSummonMonsterFromWildToken::CMsg request,
                                                                PlayerRecords player) {
    // The roll below uses this manager's tables, so they must be loaded first.
    co_await engine::Until([] { return TokenMonsterSummonRollableManager::Instance()->IsInitialised; });
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    // Wild tokens belong to a rarity and not to a species, so their PID follows from the rarity.
    const unsigned token = UserCurrencyData::GetWCTokenPID(request.TokenRarity);
    const ContentTokensData& rules =
        RulesFor([&](const ContentTokensData& row) { return row.RarityEnum == request.TokenRarity; });
    const int cost = CostOf(rules, request.Count, *purse, token);

    auto rolled = UtilityMethods::GetRewardsFromTokenMonsterSummonTable(
        rules.SummonTableID, {.rewardSource = RewardSourceType::WildMonsterSummon, .rollCount = request.Count});
    // Refuses before the price is added, so that no tokens are taken for an empty roll.
    if (rolled.Rewards.empty()) throw Refusal(ErrorType::ItemNotAvailableForPurchase);
    rolled.Rewards.push_back(PriceOf(token, cost, RewardSourceType::WildMonsterSummon));
    co_return MSummonMonsterFromWildToken::SMsg{
        .Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(rolled.Rewards))};
}

}  // namespace game
