// A raid gives the rewards of a battle for a ticket, without a fight. It doesn't count as a victory, and the client
// can't predict its rewards.

#include <algorithm>

#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/shop_rules.h"
#include "loot/loot_extensions.h"
#include "loot/rollable_managers.h"
#include "loot/rollable_metas.h"
#include "server/battle/dev_server_battle.h"
#include "server/battle/won_battle.h"
#include "server/core/dev_server_rewards.h"

namespace game {
namespace {

using Kind = ZXObjectType;

// The chest for the first victory is never a lucky one.
void RollChest(const WonBattle& battle, const RollArguments& how, MBattleRaid::SMsg& reply) {
    const std::string name = battle.ChestTable();
    // This path takes everything from the shared helper and leaves reply.Lucky untouched.
    if (battle.IsFirstChest()) {
        RolledRewards rolled = UtilityMethods::GetRewardsFromBattleRollableTable(name, how);
        reply.ChestRewards = std::move(rolled.Rewards);
        reply.Chest = std::move(rolled.Chest);
        return;
    }
    // Rolls the table directly, because the rolled objects themselves are needed below to look for
    // the lucky chest's metadata. A missing table gives no chest rewards.
    const auto table = BattleRewardsRollableManager::Instance()->GetTable(name);
    if (!table) return;
    if (table->OwningGroup) {
        // The group has to know these values and conditions before the roll. The helper above gets
        // them through its argument instead.
        for (const auto& data : how.valueData) table->OwningGroup->SetValueData(data);
        for (const auto& data : how.conditionData) table->OwningGroup->SetConditionalData(data);
    }
    const Rollables rolled = table->Roll(1, nullptr, true);
    reply.ChestRewards = ExtensionMethods::ToRewards(rolled, reply.Chest, how.rewardSource, how.rewardSourceData);
    // One object with this metadata is enough to make the chest lucky.
    reply.Lucky = std::ranges::any_of(rolled, [](const auto& object) {
        return std::ranges::any_of(object->MetaDatas, [](const auto& meta) {
            return dynamic_cast<const LuckyChestRollableMetaData*>(meta.get());
        });
    });
}

}  // namespace

Reply<MBattleRaid> DevServerBattle::Serve(MBattleRaid::CMsg request, PlayerRecords player) {
    co_await engine::Until(WonBattle::TablesAreLoaded);
    MBattleRaid::SMsg reply;
    const auto entry = BattlesDataTable::Instance()->GetEntry(request.BattleID);
    // An unknown battle gives an empty reply, before a ticket is checked or taken.
    if (!entry) co_return reply;
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto user = co_await player.LoadData<UserData>();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    // Only a check. The ticket is taken at the end, together with the other changes.
    if (!purse->HasSufficientCurrency(Kind::RaidTicket, 1, 0)) throw Refusal(ErrorType::RaidInsufficientCurrency);

    const WonBattle battle(entry, request.DifficultyTier, request.UserDisplayedRating, user);
    // No random generator is passed, whereas a victory passes one made from the cached seed.
    RollArguments how = battle.HowToRoll(RewardSourceType::Raid, nullptr);
    // Must be added before the rolls, so that conditions in the tables can take the player's
    // currencies into account.
    how.conditionData.push_back(purse);
    const bool has_gold_booster = boosters->IsBoosterActivated(BoosterType::GoldFromBattle);
    // Only notes a cost of one in the reply. It takes effect when the lists are applied below.
    const auto spend = [&](int kind) {
        reply.CurrencyDecrements.push_back(
            {.RewardType = kind, .Quantity = -1, .TrackingSource = RewardSourceType::Raid});
    };

    spend(Kind::RaidTicket);
    if (const auto xp = battle.XP()) {
        reply.CommonRewards.push_back(*xp);
        reply.LevelUpRewards = battle.LevelUpRewards(xp->Quantity, has_gold_booster);
    }
    // The chest needs a key, or the booster that replaces keys.
    const bool is_free = boosters->IsBoosterActivated(BoosterType::EndlessKeys);
    // Without a key or the booster, the raid still costs its ticket and gives experience and
    // common rewards, but no chest. With the booster no key is spent, even if the player has some.
    if (keys->keys > 0 || is_free) {
        RollChest(battle, how, reply);
        // The gold booster is applied to the chest alone, as the common rewards are rolled later
        // into a list of their own.
        if (has_gold_booster) UtilityMethods::ApplyBooster(reply.ChestRewards, BoosterType::GoldFromBattle);
        reply.UsedKey = !is_free;
        if (reply.UsedKey) spend(Kind::Key);
    }
    // Appended, since the list may already hold the experience.
    std::ranges::move(UtilityMethods::GetRewardsFromBattleRollableTable(battle.CommonTable(), how).Rewards,
                      std::back_inserter(reply.CommonRewards));
    reply.MonsterTokenOnNode = battle.CountMonsterToken(reply.CommonRewards);
    if (boosters->IsBoosterActivated(BoosterType::DoubleManaStoneInBattle))
        UtilityMethods::ApplyBooster(reply.CommonRewards, BoosterType::DoubleManaStoneInBattle);
    MakeSomeShiny(reply.ChestRewards);

    // Up to here the lists were only filled, so a refusal or an early return has changed nothing.
    // Now gains and costs are applied alike, and each list is replaced by what ApplyRewards
    // returns, which is what the client gets.
    for (Rewards* list : {&reply.ChestRewards, &reply.CommonRewards, &reply.CurrencyDecrements, &reply.LevelUpRewards})
        *list = co_await DevServerRewards::ApplyRewards(player, std::move(*list));
    co_return reply;
}

}  // namespace game
