/*
 * Takes saves from version 11 to 16, with one function for each version. The steps edit records
 * either as typed objects, through Change, or as raw JSON rows, through Rows, where setting a row
 * to null removes it. Results that are needed beyond a callback, such as sums and flags, are kept
 * in local variables outside it. Nothing is stored here: the edits stay in the StoredSave that is
 * passed in.
 */
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/upgrade/steps.h"

namespace game {

using engine::Json;

// ---- Repairs after a faulty seasonal event ----

void SaveUpgrade_11_12(StoredSave& save) {
    if (!save.Has<UserCurrencyData>()) return;
    bool was_in_debt = false;
    save.Change<UserCurrencyData>([&](UserCurrencyData& purse) {
        // Only debts are cleared: -30 becomes 0, while 0 and 20 stay.
        for (auto* balance : {&purse.SeasonalBoost, &purse.SeasonalSummon}) {
            if (*balance >= 0) continue;
            *balance = 0;
            was_in_debt = true;
        }
    });
    // The player gets one gift of 50, even if both balances were negative.
    if (was_in_debt)
        save.AddToStash(
            "Halloween2020_SE", "LOC_UP_11_12_GIFT",
            {.RewardType = ZXObjectType::SeasonalBoost, .Quantity = 50, .TrackingSource = RewardSourceType::System});
}

// Pays out the seasonal currencies in the stash, or removes them if the player takes part in no seasonal event.
// Beginners start over: while the first tutorial is incomplete, the server resets their records at each start.
void SaveUpgrade_12_13(StoredSave& save) {
    bool is_beginner = false, has_season = false;
    save.Change<UserData>([&](UserData& user) {
        is_beginner = user.ccb < 6;
        has_season = user.SeasonalEventData->ActiveSeasonalEvent != 0u;
        // Marking tutorial 0 as incomplete is what makes a beginner start over. Other players who
        // have finished tutorial 20 also get 55 marked as complete.
        if (is_beginner)
            user.SetTutorialIncomplete(0);
        else if (user.IsTutorialComplete(20))
            user.SetTutorialComplete(55);
    });
    // The records of beginners will be reset, so their stash needs no work.
    if (is_beginner) return;

    int summons = 0, boosts = 0;
    for (const auto& [pid, entry] : save.Rows<PendingRewardsData>()) {
        // This is a copy, so it can still be read after the entry is cleared.
        const Json reward = entry.value("PendingReward", Json::object());
        const std::int64_t type = NumberIn(reward, "RewardType");
        if (type != ZXObjectType::SeasonalSummon && type != ZXObjectType::SeasonalBoost) continue;
        (type == ZXObjectType::SeasonalSummon ? summons : boosts) += int(NumberIn(reward, "Quantity"));
        // The entry goes in either case; whether its amount is credited is decided after the loop.
        entry = nullptr;
    }
    if (!has_season || !save.Has<UserCurrencyData>()) return;
    save.Change<UserCurrencyData>([&](UserCurrencyData& purse) {
        if (boosts > 0) purse.SeasonalBoost += boosts;
        if (summons > 0) purse.SeasonalSummon += summons;
    });
}

// ---- A creature's boost was stored as text, with the decimal separator of the player's language ----

void SaveUpgrade_13_14(StoredSave& save) {
    for (const auto& [key, monster] : save.Rows<MonsterInitData>()) {
        const auto boost = monster.find("_bst");
        // Boosts that are numbers already stay as they are.
        if (boost == monster.end() || !boost->is_string()) continue;
        const std::string text = boost->get<std::string>();
        if (text.empty()) continue;
        // Text with only one kind of separator is clear: "0,25" becomes 0.25. With both, as in
        // "1.234,5", the value is ambiguous and becomes 0, as does text that isn't a number.
        const bool is_clear = !engine::Contains(text, ",") || !engine::Contains(text, ".");
        const auto number = engine::ParseNumber<float>(engine::Replace(text, ",", "."));
        *boost = Stored(is_clear ? number.value_or(0) : 0);
    }
}

// ---- Beginners start over, others skip the tutorials from 60 to 63 ----

void SaveUpgrade_14_15(StoredSave& save) {
    save.Change<UserData>([](UserData& user) {
        // Beginners leave here, so tutorials 60 to 63 stay untouched for them.
        if (user.ccb < 6) return user.SetTutorialIncomplete(0);
        for (const int tutorial : {60, 61, 62, 63}) user.SetTutorialComplete(tutorial);
    });
}

// ---- Claiming the stash for the player ----

// Returns false if the reward must stay in the stash.
static bool Claim(const Json& reward, UserData& user, UserCurrencyData& purse, UserBoosterData& boosters, int& keys) {
    const int quantity = int(NumberIn(reward, "Quantity"));
    const auto pid = unsigned(NumberIn(reward, "ObjectId"));
    switch (NumberIn(reward, "RewardType")) {
        case ZXObjectType::SoftCurrency:
            purse.SoftCurrency += quantity;
            return true;
        case ZXObjectType::HardCurrency:
            purse.HardCurrency += quantity;
            return true;
        case ZXObjectType::FactionToken:
            purse.FactionToken += quantity;
            return true;
        case ZXObjectType::RaidTicket:
            purse.RaidTicket += quantity;
            return true;
        case ZXObjectType::PlayerXP:
            user.xp += quantity;
            return true;
        case ZXObjectType::Key:
            // Keys are only counted here; SaveUpgrade_15_16 adds them to the user record
            // afterwards.
            keys += quantity;
            return true;
        case ZXObjectType::Booster:
            // An entry without a positive quantity is worth nothing, so it is removed without
            // credit.
            if (quantity > 0) boosters.AddBooster(pid, quantity);
            return true;
        case ZXObjectType::MonsterToken:
            if (quantity <= 0) return true;
            purse.AddMonsterToken(pid, quantity);
            // The ID also serves as the index of a bit. IDs from 2^31 on turn negative as an int
            // and are skipped: 3000000000 becomes -1294967296.
            if (int(pid) >= 0 && !user.encyclopediaSeen->GetBit(int(pid))) user.encyclopediaSeen->SetBit(int(pid));
            return true;
        // Rewards of these types are removed, but not credited.
        case ZXObjectType::PlayerSP:
        case ZXObjectType::Consumable:
        case ZXObjectType::ManaStone:
        case ZXObjectType::Rune:
        case ZXObjectType::Fuel:
            return true;
        // Rewards of other types, such as creatures, stay in the stash.
        default:
            return false;
    }
}

// The three records are opened inside one another, because Claim may credit any of them while the
// loop walks the stash.
void SaveUpgrade_15_16(StoredSave& save) {
    int keys = 0;
    bool has_claimed = false;
    save.Change<UserData>([&](UserData& user) {
        save.Change<UserCurrencyData>([&](UserCurrencyData& purse) {
            save.Change<UserBoosterData>([&](UserBoosterData& boosters) {
                for (const auto& [pid, entry] : save.Rows<PendingRewardsData>()) {
                    const auto reward = entry.find("PendingReward");
                    if (reward == entry.end() || !Claim(*reward, user, purse, boosters, keys)) continue;
                    // The entry is removed in the same set of changes that holds the credit. A
                    // restart therefore finds either both or neither, and can't pay twice.
                    entry = nullptr;
                    has_claimed = true;
                }
            });
        });
    });
    Json& user = save.Of<UserData>();
    // With 3 keys stored and 2 claimed, "_keys" becomes 5.
    if (keys > 0 && user.contains("_keys")) user["_keys"] = NumberIn(user, "_keys") + keys;
    // If nothing was claimed, the player gets no message.
    if (!has_claimed) return;
    UpgradeMessage message{"LOC_UP_7_8_HEADER"};
    message.AddMessage("LOC_STASH_UPGRADE");
    save.Tell(std::move(message));
}

}  // namespace game
