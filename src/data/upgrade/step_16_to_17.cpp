// Removes stamina and fuel, turns eggs from creatures into items, and replaces the five grades with ten.

#include <algorithm>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/upgrade/steps.h"

namespace game {

using engine::Json;

namespace {

constexpr unsigned kStaminaBooster = 925471374;
// All three kinds are removed, but only rare fuel is paid for.
constexpr unsigned kBasicFuel = 2652107006, kCommonFuel = 1300612481, kRareFuel = 951781303;
constexpr int kRareFuelValue = 100;                                                    // gems for each piece
constexpr unsigned kEggs[] = {572465059, 601096407, 596713184, 593118033, 588878704};  // by rarity
constexpr MonsterGrade kGrades[] = {MonsterGrade::D, MonsterGrade::C, MonsterGrade::B, MonsterGrade::A,
                                    MonsterGrade::S};  // by old grade; shiny creatures get the plus grade
constexpr float kShinyBoost = 0.1f;
constexpr int kSummerMonster = 232;

// Rarities 0 to 4 select an egg. Others, such as the -1 that callers pass for a missing field,
// give 0.
unsigned GetEggPID(std::int64_t rarity) {
    return rarity >= 0 && rarity < std::ssize(kEggs) ? kEggs[rarity] : 0;
}
// A creature without "_hh" counts as hatched. Rows that have been set to null are no objects and
// don't count as eggs.
bool IsUnhatched(const Json& monster) {
    return monster.is_object() && monster.contains("_hh") && !IsSet(monster, "_hh");
}

// Returns the reward of a stash entry if it has this type, else null.
Json* RewardOf(Json& entry, int type) {
    // The pointer leads into the entry, so callers can edit the reward in place, but must not use
    // it once the entry is null. An entry that is null already has no reward to find, so the
    // functions below can walk the stash one after another.
    const auto reward = entry.find("PendingReward");
    return reward != entry.end() && NumberIn(*reward, "RewardType") == type ? &*reward : nullptr;
}

// Stamina is found in three places: the player's cohorts, the boosters, both active and owned, and
// the stash. A stash entry set to null is removed when the changes are stored.
void RemoveStaminaBoosterData(StoredSave& save) {
    save.Change<UserData>([](UserData& user) {
        const auto stamina = std::ranges::find_if(
            user.CohortData, [](const auto& cohort) { return cohort->CohortName == std::string("stamina"); });
        // Erasing the end iterator would be undefined behaviour, so a player without this cohort
        // needs the check.
        if (stamina != user.CohortData.end()) user.CohortData.erase(stamina);
    });
    save.Change<UserBoosterData>([](UserBoosterData& boosters) {
        boosters.RemoveActiveBooster(kStaminaBooster);
        boosters.RemoveBooster(kStaminaBooster, boosters.GetBoosterCount(kStaminaBooster));
    });
    for (const auto& [pid, entry] : save.Rows<PendingRewardsData>()) {
        const Json* booster = RewardOf(entry, ZXObjectType::Booster);
        if (RewardOf(entry, ZXObjectType::PlayerSP) || (booster && NumberIn(*booster, "ObjectId") == kStaminaBooster))
            entry = nullptr;
    }
}

// Lets players of the champion league claim milestones again, from the start of the league below up to their trophies.
void ClaimChampionLeagueMilestone(StoredSave& save) {
    const auto& leagues = ContentLayer::GetTableContents<ContentLeagueData>();
    // Returns the first league of a category, or null if the content has none. The return type is
    // spelt out because the two return statements differ in type.
    const auto find = [&](LeagueCategory category) -> const ContentLeagueData* {
        for (const auto& [pid, league] : leagues)
            if (league->GetLeagueCategory() == category) return league;
        return nullptr;
    };
    const ContentLeagueData* champion = find(LeagueCategory::Champion);
    const ContentLeagueData* fallback = champion ? find(champion->GetFallbackLeagueCategory()) : nullptr;
    // Without the league below there is no lower limit for the milestones, so nothing is changed.
    if (!fallback || !save.Has<UserPvPData>()) return;
    save.Change<UserPvPData>([&](UserPvPData& arena) {
        if (arena.CurrentLeaugePID != champion->PID) return;
        for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>()) {
            // Both limits are included. If the league below starts at 3000 trophies and the player
            // has 4200, milestones from 3000 to 4200 can be claimed, but not one at 4201.
            if (milestone->TrophiesRequired < fallback->MinTrophies || milestone->TrophiesRequired > arena.Trophies)
                continue;
            // Only milestones that already have a status in the record are changed; none are
            // added.
            if (auto* status = TrophyRoadRewardStatus::Find(*arena.RewardStatus, pid))
                status->Status = engine::EnumName(eMilestoneRewardState::Claim);
        }
    });
}

// Adds up the rare fuel in the stash and the purse, removes all fuel, then puts the payment into
// the stash. For example, 2 pieces in the stash and 3 in the purse give 5 * 100 = 500 gems.
void RemoveFuelData(StoredSave& save) {
    int rare_fuel = 0;
    for (const auto& [pid, entry] : save.Rows<PendingRewardsData>()) {
        const Json* fuel = RewardOf(entry, ZXObjectType::Fuel);
        // 0 is none of the three kinds, so entries without fuel are skipped below, and `fuel`
        // isn't null after that test.
        const std::int64_t kind = fuel ? NumberIn(*fuel, "ObjectId") : 0;
        if (kind != kBasicFuel && kind != kCommonFuel && kind != kRareFuel) continue;
        // Read the quantity before the entry is cleared, because `fuel` points into it.
        if (kind == kRareFuel) rare_fuel += int(NumberIn(*fuel, "Quantity"));
        entry = nullptr;
    }
    save.Change<UserCurrencyData>([&](UserCurrencyData& purse) {
        // A negative count in the purse must not reduce the payment for fuel from the stash.
        rare_fuel += std::max(0, GetCount(purse.SubData, kRareFuel));
        for (const unsigned kind : {kBasicFuel, kCommonFuel, kRareFuel}) purse.SubData.Remove(kind);
    });
    if (rare_fuel > 0)
        save.AddToStash("ConvertFuelToHC", "LOC_IN_EGG_B",
                        {.RewardType = ZXObjectType::HardCurrency,
                         .Quantity = rare_fuel * kRareFuelValue,
                         .TrackingSource = RewardSourceType::System});
}

// Turns eggs from creatures into items. Eggs in an incubator or in the stash stay there, the others go to the bag.
void UpdateEggRarity(StoredSave& save) {
    save.Change<UserData>([](UserData& user) {
        // The count of creatures has included the eggs, so subtract them before their own count is
        // reset.
        user.monster_count -= *user.egg_count;
        user.egg_count = 0;
    });
    std::vector<Json> eggs;
    for (const auto& [key, monster] : save.Rows<MonsterInitData>()) {
        if (!IsUnhatched(monster)) continue;
        // The eggs are copied, because their rarity and ID are still needed after the rows are
        // cleared.
        eggs.push_back(monster);
        monster = nullptr;
    }
    for (const auto& [key, incubator] : save.Rows<PlayerIncubatorData>()) {
        if (!incubator.contains("_MID")) continue;
        const std::int64_t id = NumberIn(incubator, "_MID");
        const auto egg = std::ranges::find_if(eggs, [id](const Json& egg) { return NumberIn(egg, "_mid", -1) == id; });
        // An egg without an ID is compared as -1, so an incubator that holds -1 would match it
        // without this test.
        const bool has_egg = id != -1 && egg != eggs.end();
        incubator["_EggPID"] = has_egg ? GetEggPID(NumberIn(*egg, "_er", -1)) : 0;
        // Once placed, an egg leaves the list. Otherwise it would also go to the bag, or fill a
        // second incubator.
        if (has_egg) eggs.erase(egg);
    }
    save.Change<UserCurrencyData>([&](UserCurrencyData& purse) {
        for (const Json& egg : eggs)
            if (egg.contains("_er")) AddCount(purse.SubData, GetEggPID(NumberIn(egg, "_er")), 1);
    });
    for (const auto& [pid, entry] : save.Rows<PendingRewardsData>()) {
        Json* reward = RewardOf(entry, ZXObjectType::Monster);
        // A creature in the stash is stored as JSON text inside its reward, so it must be parsed
        // to see whether it has hatched.
        const std::string text = reward ? reward->value("RewardMetaData", "") : "";
        const auto monster = text.empty() ? nullptr : engine::ParseJson(text, "a creature in the stash");
        if (!monster || !IsUnhatched(*monster)) continue;
        (*reward)["ObjectId"] = std::to_string(GetEggPID(NumberIn(*monster, "_er")));
        (*reward)["RewardType"] = ZXObjectType::Egg;
        (*reward)["RewardMetaData"] = "";
    }
}

// ---- Creatures ----

using Runes = engine::OrderedMap<unsigned, int>;  // how many of each

// Both fields get the same value. UpgradeMonster takes the presence of "_bst_hth" as the sign that
// a creature is done.
void SetBoost(Json& monster, float boost) {
    monster["_bst"] = monster["_bst_hth"] = Stored(boost);
}

void UpgradeMonster(Json& monster, Runes& refund) {
    if (monster.contains("_bst_hth")) return;  // this creature has been upgraded already
    const bool is_shiny = IsSet(monster, "_plus");
    float boost = FloatIn(monster, "_bst");
    // This must come before the shiny boost is added, so that being shiny alone doesn't bring the
    // summer background.
    if (boost > 0 && NumberIn(monster, "_tid") == kSummerMonster) monster["_bgo"] = "collection_bg_summer";
    if (is_shiny) {
        // A shiny creature with a boost of 0.2 gets 0.3 in total, of which "_bst_abt" records the
        // 0.1.
        boost += kShinyBoost;
        monster["_bst_abt"] = Stored(kShinyBoost);
    }
    if (is_shiny || monster.contains("_bst")) SetBoost(monster, boost);

    std::int64_t grade = NumberIn(monster, "_grd", -1);
    // Old grade 2 becomes B, and a shiny creature moves on by one, which relies on each plus grade
    // directly following its plain grade in the enum. A grade outside 0 to 4 isn't translated.
    if (grade >= 0 && grade < std::ssize(kGrades)) grade = std::int64_t(kGrades[grade]) + is_shiny;
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    // The species' minimum raises grades that are too low, and also gives a grade to a creature
    // that has none, as -1 is below it.
    if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(NumberIn(monster, "_tid"))))
        grade = std::max(grade, std::int64_t(rules.GetMinimumGradeForRarity(species->Rarity)));
    if (grade < 0) return;  // neither its grade nor its species is known
    monster["_grd"] = grade;

    const char* slots[] = {"_rune_1", "_rune_2", "_rune_3"};
    // Empties the slots beyond what the new grade allows. With a limit of 1, "_rune_1" stays and
    // the runes in the other two slots are refunded.
    for (int slot = std::max(0, rules.GetMaxRunesForGrade(MonsterGrade(grade))); slot < std::ssize(slots); ++slot) {
        const auto rune = unsigned(NumberIn(monster, slots[slot]));
        if (rune == 0) continue;
        refund[rune] += 1;
        // The emptied slot keeps its type, text or number.
        monster[slots[slot]] = monster[slots[slot]].is_string() ? Json("0") : Json(0);
    }
}

}  // namespace

// Eggs must be gone from the creature records before the loop below, or they would be upgraded
// like hatched creatures. The loop collects the refunded runes of all creatures, and they are
// added to the purse in one go afterwards.
void SaveUpgrade_16_17(StoredSave& save) {
    RemoveStaminaBoosterData(save);
    ClaimChampionLeagueMilestone(save);
    RemoveFuelData(save);
    UpdateEggRarity(save);

    Runes refund;
    for (const auto& [key, monster] : save.Rows<MonsterInitData>()) UpgradeMonster(monster, refund);
    save.Change<UserCurrencyData>([&](UserCurrencyData& purse) {
        for (const auto& [rune, count] : refund) AddCount(purse.SubData, rune, count);
    });
    UpgradeMessage message{"LOC_UP_7_8_HEADER"};
    message.AddMessage("LOC_UP_16_UPGRADE_MESSAGE");
    save.Tell(std::move(message));
}

}  // namespace game
