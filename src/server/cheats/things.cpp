// Cheats for currencies and items, the player's level, the stash, cohorts and subscriptions.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/player_levels_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"
#include "data/rules/reward_strings.h"
#include "online/clock/timer_manager.h"
#include "server/cheats/dev_server_cheats.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"

namespace game {

// Gives and takes currencies, items and XP, and edits the player's stash, inbox, cohorts and
// subscriptions. Many handlers build a list of rewards and hand it to Give, which applies it and
// returns the results in the reply. Taking something away is a reward with a negative quantity, so
// these handlers first load the record with the current amount. Other handlers change a loaded
// record directly, or add entries to the stash that the player can collect later.
SERVER_CLASS(DevServerCheats)

namespace {

using Kind = ZXObjectType;
using RewardList = std::vector<RewardData>;

// Everything uses the large amount for currencies and mana stones, and the small one for runes and
// monster tokens.
constexpr int kLargeAmount = 999'999, kSmallAmount = 999;
// Given by MCheatCurrency if the request names no amount.
constexpr int kUsualAmount = 99'999;
constexpr unsigned kEggOfTheStory = 1781036031;  // reserved for a lesson; the content has no such egg so far
constexpr ContentRarity kRarities[] = {ContentRarity::Common, ContentRarity::Uncommon, ContentRarity::Rare,
                                       ContentRarity::Legendary, ContentRarity::Mythical};

// A negative quantity takes away. `pid` stays 0 for kinds that need no particular object, such as
// soft currency or XP.
RewardData Cheat(int kind, int quantity, unsigned pid = 0) {
    return {.RewardType = kind, .Quantity = quantity, .ObjectId = pid, .TrackingSource = RewardSourceType::Cheats};
}

// Adds a reward for each rune that the shop can sell, unless quantity_of returns nullopt for it.
template <class Wanted>
void AddRunes(RewardList& rewards, Wanted quantity_of) {
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) {
        // Also applies to a reset: runes that the shop can't sell are neither given nor taken
        // away.
        if (!rune->AvailableShop) continue;
        // Only nullopt leaves a rune out. A quantity of 0 still adds a reward.
        const std::optional<int> quantity = quantity_of(pid);
        if (quantity) rewards.push_back({.RewardType = Kind::Rune, .Quantity = *quantity, .ObjectId = pid});
    }
}

// Builds the list for a currency request with the kind -1. It contains currencies and tokens, but
// no creatures, keys or boosters.
RewardList Everything() {
    RewardList rewards;
    for (const int kind : {Kind::SoftCurrency, Kind::HardCurrency, Kind::FactionToken})
        rewards.push_back(Cheat(kind, kLargeAmount));
    for (const ElementType element : {ElementType::Fire, ElementType::Water, ElementType::Earth, ElementType::Light,
                                      ElementType::Dark, ElementType::All})
        rewards.push_back({.RewardType = Kind::ManaStone,
                           .Quantity = kLargeAmount,
                           .ObjectId = ContentManaStoneData::GetManaStonePID(element)});
    AddRunes(rewards, [](unsigned) { return kSmallAmount; });
    // Bosses are left out, so no tokens are given for them.
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!species->IsBoss)
            rewards.push_back({.RewardType = Kind::MonsterToken, .Quantity = kSmallAmount, .ObjectId = pid});
    // These tokens belong to a rarity and not to one species, so there is one entry for each
    // rarity.
    for (const ContentRarity rarity : kRarities)
        rewards.push_back({.RewardType = Kind::MonsterToken,
                           .Quantity = kSmallAmount,
                           .ObjectId = UserCurrencyData::GetWCTokenPID(rarity)});
    return rewards;
}

// Returns the first species in the table that isn't a boss, or 0 if there is none. It serves as a
// sample for the stash.
unsigned AnyMonster() {
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!species->IsBoss) return pid;
    return 0;
}

// Returns how much the player has of a currency or an item, which is the most that can be taken away.
engine::Async<int> MostToTake(PlayerRecords player, int kind, unsigned pid) {
    // Keys and boosters have records of their own; every other kind is looked up in the currency
    // record.
    if (kind == Kind::Key) co_return (co_await player.LoadData<UserKeyData>())->keys;
    if (kind == Kind::Booster) co_return (co_await player.LoadData<UserBoosterData>())->GetBoosterCount(pid);
    co_return (co_await player.LoadData<UserCurrencyData>())->GetCurrency(kind, pid);
}

// Works for any message whose SMsg has a Results field that accepts the list from ApplyRewards.
template <class M>
CheatReply<M> Give(PlayerRecords player, RewardList rewards) {
    co_return typename M::SMsg{.Results = co_await DevServerRewards::ApplyRewards(player, std::move(rewards))};
}

// Each call takes a new PID and its own copy of the reward, so stashing the same reward twice
// makes two separate entries.
std::shared_ptr<PendingRewardsData> Stashed(RewardData reward, const std::string& message = {}) {
    auto entry = std::make_shared<PendingRewardsData>();
    entry->PID = DevServerPendingRewards::GetNewPID();
    entry->Message = message;
    entry->PendingReward = std::move(reward);
    return entry;
}

}  // namespace

// ---- Currencies and items ----

CheatReply<MCheatRune> DevServerCheats::Serve(MCheatRune::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    RewardList rewards;
    AddRunes(rewards, [&](unsigned pid) -> std::optional<int> {
        // Takes away exactly what the player has: 40 runes give -40 and leave 0. Type and Amount
        // of the request are ignored.
        if (request.Reset) return -purse->GetCurrency(Kind::Rune, pid);
        // The request names a type without a rarity, so the PID is compared with that of the type
        // at each rarity. All rarities of the type that the shop can sell get the full amount.
        for (const ContentRarity rarity : kRarities)
            if (ContentRuneData::GetRunePID(request.Type, rarity) == pid) return request.Amount;
        return {};
    });
    co_return co_await Give<MCheatRune>(player, std::move(rewards));
}

CheatReply<MCheatCurrency> DevServerCheats::Serve(MCheatCurrency::CMsg request, PlayerRecords player) {
    RewardList rewards;
    if (request.Reset) {
        const auto purse = co_await player.LoadData<UserCurrencyData>();
        // A reset clears only these two currencies; items, tokens and keys stay.
        rewards = {Cheat(Kind::SoftCurrency, -purse->SoftCurrency), Cheat(Kind::HardCurrency, -purse->HardCurrency)};
    } else if (request.Currency == -1) {
        // The amount and the object of the request play no part here.
        rewards = Everything();
    } else {
        // -1 means that no object was named. The check comes before the conversion, which would
        // turn -1 into the largest unsigned number.
        const unsigned pid = request.ObjectId == -1 ? 0 : unsigned(request.ObjectId);
        // -1 also means "not given" here, so it yields the usual amount and doesn't take one away.
        const int amount = request.Amount == -1 ? kUsualAmount : request.Amount;
        // The balance is loaded only if something is to be taken away.
        const int most = amount < 0 ? co_await MostToTake(player, request.Currency, pid) : 0;
        // Keeps the balance from falling below zero. With 300 in the purse, a request of -500
        // becomes max(-500, -300) = -300. For a positive request `most` is 0, so 50 stays 50.
        rewards = {Cheat(request.Currency, std::max(amount, -most), pid)};
    }
    co_return co_await Give<MCheatCurrency>(player, std::move(rewards));
}

CheatReply<MCheatAddManaStone> DevServerCheats::Serve(MCheatAddManaStone::CMsg request, PlayerRecords player) {
    const unsigned stone = ContentManaStoneData::GetManaStonePID(request.ElementType);
    // The reply has room for a single result, so this calls ApplyReward directly and not Give.
    co_return MCheatAddManaStone::SMsg{
        .Result = co_await DevServerRewards::ApplyReward(player, Cheat(Kind::ManaStone, request.Amount, stone))};
}

// Changes nothing: medals can only be won.
CheatReply<MCheatMedals> DevServerCheats::Serve(MCheatMedals::CMsg, PlayerRecords) {
    co_return MCheatMedals::SMsg();
}

CheatReply<MCheatEggs> DevServerCheats::Serve(MCheatEggs::CMsg, PlayerRecords player) {
    RewardList rewards;
    // Gives ten of each egg in the content except the reserved one.
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentSubCurrencyData>())
        if (item->SubCurrencyType == SubCurrencyType::Egg && pid != kEggOfTheStory)
            rewards.push_back({.RewardType = Kind::Egg, .Quantity = 10, .ObjectId = pid});
    co_return co_await Give<MCheatEggs>(player, std::move(rewards));
}

CheatReply<MCheatIncubator> DevServerCheats::Serve(MCheatIncubator::CMsg, PlayerRecords player) {
    co_return co_await Give<MCheatIncubator>(player, {Cheat(Kind::Incubator, 1, ContentIncubatorData::FirstTID)});
}

// ---- The player's level ----

// The player also gets the rewards for each level that they reach.
CheatReply<MCheatPlayerLevel> DevServerCheats::Serve(MCheatPlayerLevel::CMsg request, PlayerRecords player) {
    const int level = (co_await player.LoadData<UserData>())->lvl;
    // The sum is made in 64 bits, so a huge number of levels can't overflow before it is limited.
    // At level 48 with 5 more requested and a maximum of 50, `last` is 50, and the loop handles
    // levels 49 and 50.
    const int last = int(std::min<std::int64_t>(std::int64_t(level) + request.Levels, Global::GConfig->MaxPlayerLevel));
    RewardList rewards;
    int xp = 0;
    // Starts after the current level, whose rewards aren't given again. With zero or negative
    // Levels the loop doesn't run, and the XP reward is 0.
    for (int reached = level + 1; reached <= last; ++reached) {
        const PlayerLevelsDataTableEntry* row = PlayerLevelsDataTable::Instance()->GetValue(reached);
        // A gap in the table ends the climb, so neither rewards nor XP are counted for levels
        // beyond it.
        if (!row) break;
        for (RewardData& reward : UtilityMethods::GetRewardsFromString(row->Rewards, RewardSourceType::LevelUp))
            rewards.push_back(std::move(reward));
        // Adds up the XP of all levels passed: if the rows for levels 11 and 12 require 300 and
        // 400, going from 10 to 12 gives 700.
        xp += row->RequiredXP;
    }
    rewards.push_back(Cheat(Kind::PlayerXP, xp));
    co_return co_await Give<MCheatPlayerLevel>(player, std::move(rewards));
}

CheatReply<MCheatUserAlmostLevelUp> DevServerCheats::Serve(MCheatUserAlmostLevelUp::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    // Leaves the player one point short: with 500 required and 120 collected, 379 are given, which
    // makes 499.
    co_return co_await Give<MCheatUserAlmostLevelUp>(player, {Cheat(Kind::PlayerXP, user->rxp - user->xp - 1)});
}

// ---- Stash, cohorts and subscriptions ----

CheatReply<MCheatPendingRewards> DevServerCheats::Serve(MCheatPendingRewards::CMsg, PlayerRecords player) {
    RewardData soon_over = Cheat(Kind::SoftCurrency, 25);
    // The short time limit makes it possible to watch an entry run out in the stash.
    soon_over.ExpirationTime = TimerManager::GetTime() + 4;
    const unsigned any_rare = UserCurrencyData::GetWCTokenPID(ContentRarity::Rare);
    // The samples cover entries with and without a time limit, and with and without a message.
    // They are added again each time the cheat is used, unlike the inbox message below.
    co_await DevServerPendingRewards::StashIt(
        player, {Stashed(soon_over), Stashed(soon_over), Stashed(Cheat(Kind::MonsterToken, 7, any_rare)),
                 Stashed(Cheat(Kind::MonsterToken, 15, AnyMonster()), "This is a test message"),
                 Stashed(Cheat(Kind::Key, 5), "This is a test key")});

    const auto inbox = co_await player.LoadData<UserMessage>();
    // The fixed ID keeps the test message from being added twice while it is still in the inbox.
    const auto is_there = [](const auto& message) { return message->DBKey() == "TestMsg01"; };
    if (std::ranges::none_of(inbox->DataList, is_there)) {
        auto message = std::make_shared<UserMessage>();
        message->ID = "TestMsg01";
        message->Subject = "Test Subject";
        message->Message = "Test Message";
        message->TimeStamp = std::int64_t(TimerManager::UtcNow().TotalSeconds());
        inbox->Add(message);
    }
    co_return MCheatPendingRewards::SMsg();
}

CheatReply<MCheatCohort> DevServerCheats::Serve(MCheatCohort::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    auto& cohorts = user->CohortData;
    auto cohort = std::ranges::find_if(cohorts, [&](const auto& data) { return data->CohortName == request.Cohort; });
    if (cohort == cohorts.end()) {
        // insert returns the position of the new entry, so below this block `cohort` is valid in
        // both cases, and the group is set for old and new cohorts alike.
        cohort = cohorts.insert(cohorts.end(), std::make_shared<PlayerCohortData>());
        (*cohort)->CohortName = request.Cohort;
    }
    (*cohort)->CohortValue = request.CohortGroup;
    co_return MCheatCohort::SMsg{.Cohort = request.Cohort, .CohortGroup = request.CohortGroup};
}

// Also removes everything from the stash that came from a subscription.
CheatReply<MCheatFinishDailySubscription> DevServerCheats::Serve(MCheatFinishDailySubscription::CMsg request,
                                                                 PlayerRecords player) {
    const auto subscriptions = co_await player.LoadData<UserDailySubscriptionData>();
    // Removes the subscription as part of the check. If there was none, the stash isn't touched,
    // and the reply goes out without Success being set.
    if (!subscriptions->RemoveSubscription(request.DailySubscriptionPID)) {
        DeveloperMode::Tell("The player has no such subscription.");
        co_return MCheatFinishDailySubscription::SMsg();
    }
    const auto stash = co_await player.LoadData<PendingRewardsData>();
    // Looks only at the source of the reward and not at which subscription it was, so entries from
    // the player's other daily subscriptions go too.
    std::erase_if(stash->DataList, [](const auto& entry) {
        return entry->PendingReward.TrackingSource == RewardSourceType::DailySubscription;
    });
    co_return MCheatFinishDailySubscription::SMsg{.Success = true,
                                                  .RemovedDailySubscriptionPID = request.DailySubscriptionPID};
}

}  // namespace game
