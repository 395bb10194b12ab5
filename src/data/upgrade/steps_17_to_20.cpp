/*
 * Upgrades a stored save through three steps, mostly by editing the raw JSON of its records. The
 * first gives keys their own record, the second adjusts tutorials, tickets and arena teams, and
 * the third fits creatures to new limits and pays for lost grades. Each step leaves its edits,
 * rewards and messages in the StoredSave that it gets, and writes nothing to the cloud itself.
 */
#include <algorithm>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/upgrade/steps.h"
#include "engine/base/number.h"
#include "online/clock/timer_manager.h"

namespace game {

using engine::Json;

namespace {

constexpr unsigned kDailyTicket = 903748323, kPremiumTicket = 10287842;
// Compensation for lost grades: tickets, and a fixed number of gems plus some for each grade.
constexpr int kDailyTickets = 10, kPremiumTickets = 1;
constexpr int kBaseRefund = 50, kPerGrade = 100, kMostRefund = 1000;
constexpr float kLevelScale = 2.4f;

}  // namespace

// ---- Keys move to a record of their own ----

void SaveUpgrade_17_18(StoredSave& save) {
    const Json& user = save.Of<UserData>();
    // The user's old fields are copied, not removed. Missing ones become 10, 5 and the current
    // time.
    save.Of<UserKeyData>() = {{"_keys", NumberIn(user, "_keys", 10)},
                              {"_key_l", NumberIn(user, "_key_l", 5)},
                              {"_lkrt", NumberIn(user, "_lkrt", std::int64_t(TimerManager::GetTime()))}};
}

// ---- New hatcheries, and arena fights with a single team ----

void SaveUpgrade_18_19(StoredSave& save) {
    const std::int64_t battle = NumberIn(save.Of<UserData>(), "_csb");
    if (save.Of<UserData>().contains("_tutorialProgressData"))
        save.Change<UserData>([battle](UserData& user) {
            // Each pair is a battle and the tutorial that counts as complete once the player is
            // past it: at battle 10, tutorials 20, 55, 66 and 70 are set, but 67 needs battle 20.
            const std::pair<int, int> tutorials[] = {{3, 20}, {3, 55}, {9, 66}, {9, 70}, {19, 67}};
            for (const auto& [after, tutorial] : tutorials)
                if (battle > after) user.SetTutorialComplete(tutorial);
        });

    Json& purse = save.Of<UserCurrencyData>();
    if (purse.contains("_GachaRollTimes")) purse["_GachaRollTimes"] = Json::array();
    if (battle > 19 && purse.contains("_GachaTickets"))
        purse["_GachaTickets"] = Json::array({{{"PID", kPremiumTicket}, {"Count", 1}}});

    Json& arena = save.Of<UserPvPData>();
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(unsigned(NumberIn(arena, "_currentLeaguePID")));
    // Teams are cut down for a league with one round per fight, or if the record names no league.
    // A named league that isn't found leaves them alone.
    if (arena.contains("_currentLeaguePID") && !(league && league->RoundsInFight == 1)) return;
    const std::vector<std::string> teams = engine::Split(arena.value("_teams", ""), '|', engine::Empty::Drop);
    if (teams.empty()) return;
    std::string first = teams.front();
    // The number of teams stays the same: "1,2,3|4,5,6" becomes "1,2,3|-1,-1,-1".
    for (size_t team = 1; team < teams.size(); ++team) first += "|-1,-1,-1";
    arena["_teams"] = first;
}

// ---- Grades and levels have new limits ----

static void LimitMonster(Json& monster, int& refund, bool& has_lost_grade) {
    for (const char* key : {"_grd", "_lvl", "_tid"})
        if (!monster.contains(key)) return;
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(NumberIn(monster, "_tid")));
    if (!species) return;
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    const int least = int(rules.GetMinimumGradeForRarity(species->Rarity)),
              most = int(rules.GetMaximumGradeForRatity(species->Rarity));
    const int grade = int(NumberIn(monster, "_grd")), level = int(NumberIn(monster, "_lvl"));
    if (grade > most) {
        // Grades below 2 aren't paid for: going from 4 down to a limit of 1 gives 200, and from 2
        // down to 1 gives nothing but still counts as a loss.
        refund += std::max(0, grade - std::max(most, 2)) * kPerGrade;
        has_lost_grade = true;
    }
    // std::clamp needs its bounds in order; if the table's limits cross, the minimum wins.
    const int new_grade = std::clamp(grade, least, std::max(least, most));
    if (new_grade != grade) monster["_grd"] = new_grade;
    // The level table is asked only for grades within this range; otherwise the level stays,
    // though the grade is already written.
    if (new_grade < 0 || new_grade > int(MonsterGrade::S_Plus)) return;
    // Level 5 becomes 12 and level 2 becomes 5 (4.8 rounded), before the limit of the new grade
    // applies.
    const int new_level = level < 2 ? 1 : engine::RoundToInt(float(level) * kLevelScale);
    monster["_lvl"] = std::min(new_level, rules.GetMaxLevelForGrade(MonsterGrade(new_grade)));
}

void SaveUpgrade_19_20(StoredSave& save) {
    Json& user = save.Of<UserData>();
    // Beginners start over: while the first tutorial is incomplete, the server resets their records at each start.
    if (user.contains("_csb") && NumberIn(user, "_csb") <= 7) {
        if (user.contains("_tutorialProgressData"))
            save.Change<UserData>([](UserData& record) { record.SetTutorialIncomplete(0); });
        return;
    }
    if (user.contains("_monsterTokensProgression"))
        for (auto& [key, tokens] : user["_monsterTokensProgression"].items()) tokens = "";

    // Paid only if a grade was lost: two paid grades give 250, and ten would give 1050, which is
    // cut to 1000.
    int refund = kBaseRefund;
    bool has_lost_grade = false;
    for (const auto& [key, monster] : save.Rows<MonsterInitData>()) LimitMonster(monster, refund, has_lost_grade);
    if (!has_lost_grade) return;

    refund = std::min(refund, kMostRefund);
    // `pid` is the key of the row in the stash, so repeating the step writes the same rows again
    // instead of adding more.
    const auto give = [&](const char* pid, int type, unsigned object, int quantity) {
        save.AddToStash(
            pid, "LOC_SAVE_19_20_GRADE_REWARD_MESSAGE",
            {.RewardType = type, .Quantity = quantity, .ObjectId = object, .TrackingSource = RewardSourceType::System});
    };
    give("Upg1920DailyTickets", ZXObjectType::NewGachaTicket, kDailyTicket, kDailyTickets);
    give("Upg1920PremiumTickets", ZXObjectType::NewGachaTicket, kPremiumTicket, kPremiumTickets);
    give("Upg1920HC", ZXObjectType::HardCurrency, 0, refund);
    UpgradeMessage news{"LOC_SAVE_19_20_GRADE_REWARD_MESSAGE"};
    news.AddMessage("LOC_SAVE_19_20_GRADE_LOSS_MESSAGE", kDailyTickets, kPremiumTickets, refund);
    save.Tell(std::move(news));
}

}  // namespace game
