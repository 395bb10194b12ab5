/*
 * Applies rewards to the player's records; a negative quantity takes something away, so costs go
 * the same way. ApplyReward chooses by the kind of the reward: plain amounts are changed through a
 * table, and the other kinds by a case of the switch, often with a function of their own. The
 * reward is returned for the reply, and incubators and creatures get their new ids in its
 * metadata. Statistics wait in AfterPush until the records have been stored, so a change that
 * isn't stored isn't counted.
 */
#include "server/core/dev_server_rewards.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "content/util/helpers.h"
#include "data/messages/rewards.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/change_count.h"
#include "data/rules/player_levels.h"
#include "data/rules/reward_strings.h"
#include "data/rules/stats.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server.h"
#include "server/core/dev_server_pending_rewards.h"

using engine::Async;

namespace game {
namespace {

using Kind = ZXObjectType;

// Kinds of rewards that are plain amounts in UserCurrencyData.
struct Counter {
    int kind;
    Property<int> UserCurrencyData::* amount;
};
// A new kind that is a plain amount needs only a row here. ApplyReward looks in this table first,
// so a case in its switch for the same kind would not be reached.
constexpr Counter kCounters[] = {
    {Kind::SoftCurrency, &UserCurrencyData::SoftCurrency},     {Kind::HardCurrency, &UserCurrencyData::HardCurrency},
    {Kind::FactionToken, &UserCurrencyData::FactionToken},     {Kind::RaidTicket, &UserCurrencyData::RaidTicket},
    {Kind::SeasonalSummon, &UserCurrencyData::SeasonalSummon}, {Kind::SeasonalBoost, &UserCurrencyData::SeasonalBoost}};

void LogSpending(const PlayerRecords& player, const RewardData& reward) {
    // Only spending is logged here, as a positive amount: a quantity of -50 is logged as 50. The
    // callback below gets copies, because the reward may be gone when it runs.
    if (reward.Quantity >= 0) return;
    player.AfterPush([id = player.UserID(), kind = reward.RewardType, amount = -reward.Quantity] {
        Stats::LogStat(id, StatType::Spend, amount, {Stats::RewardType(kind)});
    });
}

// Marks the creature as owned in the dex, and logs it with Stats.
void NoteOwned(const PlayerRecords& player, UserData& user, const MonsterInitData& monster,
               const ContentMonsterData& species) {
    user.SetMonsterOwned(int(species.PID), monster.IsShiny);
    // The grade is read now, but the species is kept by reference, so it must outlive the request.
    // AddMonster passes an object of the content catalogue.
    player.AfterPush([id = player.UserID(), &species, grade = MonsterGrade(*monster.grd)] {
        DevServerRewards::CountMonster(id, species, grade);
    });
}

}  // namespace

void DevServerRewards::CountMonster(const std::string& userID, const ContentMonsterData& species, MonsterGrade grade) {
    // Rarities are logged from 1, while the enum's value is one less.
    Stats::LogStat(userID, StatType::GetItem, 1,
                   {Stats::PID(species.PID), Stats::Element(species.Element), Stats::Category(species.Category),
                    Stats::Rarity(int(species.Rarity) + 1), Stats::RewardType(Kind::Monster), Stats::Grade(grade)});
}

Async<std::vector<RewardData>> DevServerRewards::ApplyRewards(PlayerRecords player, std::vector<RewardData> rewards) {
    // The rewards are applied one after another, so each sees the changes of those before it. If
    // the collection has one free place and two creatures come as separate rewards, the first
    // takes it and the second goes to the stash. Each result replaces its reward in place, and
    // ClaimStashed relies on that order.
    for (RewardData& reward : rewards) reward = co_await ApplyReward(player, reward);
    co_return rewards;
}

Async<RewardData> DevServerRewards::ApplyReward(PlayerRecords player, RewardData reward) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (const auto* counter = std::ranges::find(kCounters, reward.RewardType, &Counter::kind);
        counter != std::end(kCounters)) {
        LogSpending(player, reward);
        // This is a reference into the loaded record, so the assignment below changes the player's
        // purse itself.
        Property<int>& amount = (*purse).*counter->amount;
        amount = UtilityMethods::AddCounts(amount, reward.Quantity);
        co_return reward;
    }
    switch (reward.RewardType) {
        case Kind::Consumable:
        case Kind::ManaStone:
        case Kind::Rune:
        case Kind::Egg:
        case Kind::NewGachaTicket:
            LogSpending(player, reward);
            // These kinds share one store of counts in the purse, so the content type is passed
            // along to tell their ids apart.
            ChangeCount<UserCurrencyData, std::string_view>(*purse, reward, &UserCurrencyData::AddSubCurrency,
                                                            &UserCurrencyData::RemoveSubCurrency,
                                                            Kind::GetContentType(reward.RewardType));
            break;
        case Kind::GachaTicket:
            LogSpending(player, reward);
            ChangeCount(*purse, reward, &UserCurrencyData::AddGachaTickets, &UserCurrencyData::RemoveGachaTickets);
            break;
        case Kind::MonsterToken:
            co_await AddMonsterToken(player, reward);
            break;
        case Kind::Booster:
            co_await AddBooster(player, reward);
            break;
        case Kind::PlayerXP:
            co_await AddPlayerXP(player, reward);
            break;
        case Kind::Trophy:
            co_await AddPlayerTrophies(player, reward);
            break;
        case Kind::Key:
            co_await AddKey(player, reward);
            break;
        case Kind::Incubator:
            // Incubators and creatures return the reward from their own function, because it fills
            // in the metadata. For the other kinds, the reward goes back as it came.
            co_return co_await AddPlayerIncubator(player, reward);
        case Kind::Monster:
            co_return co_await AddMonster(player, reward);
        default:
            break;  // other kinds change no record
    }
    co_return reward;
}

// ---- One function for each kind ----

Async<void> DevServerRewards::AddMonsterToken(PlayerRecords player, RewardData reward) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    LogSpending(player, reward);
    ChangeCount(*purse, reward, &UserCurrencyData::AddMonsterToken, &UserCurrencyData::RemoveMonsterTokens);
    // A token reveals its creature in the dex. Wild tokens, whose ids are negative here, stand for no single creature.
    const int species = int(reward.ObjectId);
    // Spending tokens reveals nothing, so the player's dex is loaded only for a gain of a certain
    // creature's tokens.
    if (reward.Quantity <= 0 || species < 0) co_return;
    const auto user = co_await player.LoadData<UserData>();
    if (!user->encyclopediaSeen->GetBit(species)) user->SetMonsterSeen(species);
}

Async<void> DevServerRewards::AddBooster(PlayerRecords player, RewardData reward) {
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    LogSpending(player, reward);
    ChangeCount(*boosters, reward, &UserBoosterData::AddBooster, &UserBoosterData::RemoveBooster);
}

Async<void> DevServerRewards::AddPlayerXP(PlayerRecords player, RewardData reward) {
    // The purse and the spending log aren't involved: ApplyXPToUser changes the user's record
    // directly.
    UtilityMethods::ApplyXPToUser(*co_await player.LoadData<UserData>(), reward.Quantity);
}

Async<void> DevServerRewards::AddPlayerTrophies(PlayerRecords player, RewardData reward) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(profile->CurrentLeaugePID);
    // A defeat can't push the player below the start of their league: with 1020 trophies in a
    // league that starts at 1000, a loss of 30 leaves 1000. Without a league the limit is 0. The
    // league itself isn't changed here.
    profile->Trophies = std::max(profile->Trophies + reward.Quantity, league ? league->MinTrophies : 0);
}

Async<void> DevServerRewards::AddKey(PlayerRecords player, RewardData reward) {
    const int capacity = Global::GConfig->KeyCapacity.GetValue(*co_await player.LoadData<UserData>());
    const auto keys = co_await player.LoadData<UserKeyData>();
    // This must be read before the change, because only the step from full to not full starts the
    // clock. With a capacity of 5, going from 5 to 4 starts it. Going from 4 to 3 leaves the
    // running clock alone, or the player would lose the time already waited, and going from 6 to 5
    // still leaves them full.
    const bool was_full = keys->keys >= capacity;
    keys->keys = UtilityMethods::AddCounts(keys->keys, reward.Quantity);
    if (!was_full || keys->keys >= capacity) co_return;
    // The player no longer has all the keys they can hold, so recharging starts now.
    keys->lkrt = std::int64_t(TimerManager::GetTime());
    player.Send(MKeyRefreshReset::SMsg{.LastRechargeTime = keys->lkrt});
}

Async<RewardData> DevServerRewards::AddPlayerIncubator(PlayerRecords player, RewardData reward) {
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    SerialisableDataList<int> ids;
    // A quantity of 2 makes two incubators with the same PID but separate IDs. With 0 or less,
    // none is added, and the metadata becomes an empty list.
    for (int i = 0; i < reward.Quantity; ++i) {
        auto incubator = NewRecord<PlayerIncubatorData>();
        incubator->ID = co_await player.NextID<PlayerIncubatorData>();
        incubator->PID = reward.ObjectId;
        ids.Add(incubator->ID);
        incubators->Add(incubator);
    }
    // The reply names the new incubators by these ids, in the order in which they were added.
    reward.RewardMetaData = engine::ToJson(ids);
    co_return reward;
}

Async<RewardData> DevServerRewards::AddMonster(PlayerRecords player, RewardData reward) {
    using List = SerialisableDataList<MonsterInitData>;
    const auto collection = co_await player.LoadData<MonsterInitData>();
    const auto user = co_await player.LoadData<UserData>();

    // The metadata is either a list of creatures or a single one.
    List monsters;
    if (auto list = engine::FromJson<List>(reward.RewardMetaData, "a reward")) monsters.AddRange(list->DataList);
    // Remembers which form the metadata had, so that it can be written back in the same form.
    const bool is_list = !monsters.DataList.empty();
    if (!is_list)
        if (std::shared_ptr<MonsterInitData> monster = engine::FromJson<MonsterInitData>(reward.RewardMetaData))
            monsters.Add(monster);
    if (monsters.DataList.empty()) {
        // Neither form gave a creature. The client is told of the error, and the reward returns
        // unchanged, without touching the collection.
        DevServer::SendDBAccessError(ErrorType::InvalidMonsterReward);
        co_return reward;
    }

    int next = co_await player.NextID<MonsterInitData>();
    // If the next id is 41, three creatures get 41, 42 and 43. This must come before the record is
    // written below, or the reply would lack the ids.
    for (const auto& monster : monsters.DataList) monster->mid = next++;
    const std::string record = is_list ? engine::ToJson(monsters) : engine::ToJson(*monsters.DataList.front());

    for (const auto& monster : monsters.DataList) {
        // A creature whose species isn't in the catalogue skips the stash and the dex, but still
        // joins the collection.
        const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(monster->tid);
        if (species && monsters.DataList.size() == 1) {
            // If the collection is full, a single creature goes to the stash. Several at once are always added.
            if (const auto pending = UtilityMethods::GetPendingRewardFromMonster(user->monster_count, reward)) {
                // The entry names the species, from which CompleteMonster can generate the
                // creature if the entry has no metadata.
                pending->PendingReward.ObjectId = monster->tid;
                // This returns before the collection and the dex are touched. When the creature is
                // claimed, it comes through this function again, and gets an id then.
                co_await DevServerPendingRewards::StashIt(player, {pending});
                reward.RewardMetaData = record;
                co_return reward;
            }
        }
        if (species) NoteOwned(player, *user, *monster, *species);
        collection->Add(monster);
    }
    reward.RewardMetaData = record;
    // The count is taken from the list rather than increased, so it can't drift away from it. The
    // next creature is checked against this number to see whether the collection is full.
    user->monster_count = int(collection->DataList.size());
    co_return reward;
}

}  // namespace game
