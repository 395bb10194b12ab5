/*
 * Carries a save from version 4 to 11: it rewrites battle medals, hands out gifts and pays for
 * surplus creatures. Medal steps work on a parsed UserData inside Change, while creature steps
 * edit the stored rows in place. Two steps share the walk over battles without medals: the first
 * raises them to gold and the later one marks them as CompletedStarless, so their order matters.
 * What the player should learn is collected in an UpgradeMessage and handed to the save at the
 * end.
 */
#include <algorithm>
#include <set>

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/config/server_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/upgrade/steps.h"

namespace game {
namespace {

// The medals of one difficulty on one path. On side paths, bit 0 belongs to the battle `first_battle`.
struct Medals {
    // Refers into the UserData passed to AllMedals, so it must not be kept beyond the call inside
    // Change.
    TierProgressArray& medals;
    int first_battle;
};

std::vector<Medals> AllMedals(UserData& user) {
    const int side = Global::GConfig->StartingSidePathID;
    return {{user.BattleProgressT1, 0},      {user.BattleProgressT2, 0},      {user.BattleProgressT3, 0},
            {user.SidePathProgressT1, side}, {user.SidePathProgressT2, side}, {user.SidePathProgressT3, side}};
}

// Calls `call` for each battle that gives no medals, up to the last one that the player has completed.
template <class Call>
void ForEachSingleCompleteBattle(UserData& user, Call call) {
    // The table knows battles by their full number, but `call` gets the number within the path:
    // with a `first_battle` of 200, it gets 4 for battle 204.
    for (const auto& [medals, first_battle] : AllMedals(user))
        for (int battle = 0; battle <= medals.GetHighestSetBit(); ++battle)
            if (BattlesDataTable::Instance()->IsSingleCompleteBattle(first_battle + battle)) call(medals, battle);
}

}  // namespace

// ---- Medals after changes of the battles ----

void SaveUpgrade_4_5(StoredSave& save) {
    save.Change<UserData>([](UserData& user) {
        for (const auto& [medals, first_battle] : AllMedals(user)) medals.UpgradeAllToGold();
    });
}

void SaveUpgrade_5_6(StoredSave& save) {
    save.Change<UserData>([](UserData& user) {
        // Battles 0 to 6 keep their completion only at the first difficulty, where it becomes
        // gold; at the other two, even completed ones are reset.
        for (int battle = 0; battle < 7; ++battle) {
            if (user.BattleProgressT1.IsBattleComplete(battle))
                user.BattleProgressT1.SetBattleMedal(battle, MedalQuality::Gold);
            user.BattleProgressT2.SetBattleMedal(battle, MedalQuality::Incomplete);
            user.BattleProgressT3.SetBattleMedal(battle, MedalQuality::Incomplete);
        }
    });
}

// ---- Gifts, and the first shiny creatures ----

void SaveUpgrade_6_7(StoredSave& save) {
    save.Change<UserData>([](UserData& user) {
        TierProgressArray& medals = user.BattleProgressT1;
        // Fills gaps before the furthest battle: if that is 9, battles 0 to 8 are checked, and
        // incomplete ones get gold.
        for (int battle = medals.GetHighestSetBit() - 1; battle >= 0; --battle)
            if (medals.GetHighestMedalQuality(battle) == MedalQuality::Incomplete)
                medals.SetBattleMedal(battle, MedalQuality::Gold);
    });
    // A missing or empty purse gets no gift; Change would otherwise create one.
    if (save.Has<UserCurrencyData>())
        save.Change<UserCurrencyData>([](UserCurrencyData& purse) {
            purse.HardCurrency += 800;
            for (const unsigned gift : {2933146561u, 1765343616u, 848792476u})
                purse.AddSubCurrency<ContentConsumableData>(gift, 1);
        });

    const auto monsters = save.Rows<MonsterInitData>();
    int shiny = 0;
    for (const auto& [key, monster] : monsters) {
        // Unknown species are skipped without a roll. Known ones use one roll each, in stored
        // order, so a repeated step makes the same creatures shiny.
        if (!ContentLayer::GetDataObject<ContentMonsterData>(unsigned(NumberIn(monster, "_tid")))) continue;
        if (save.Chance.NextFloat(0, 1) < Global::SConfig->MonsterRewardBattlePlusChance) {
            monster["_plus"] = true;
            ++shiny;
        }
        // A missing `_mid` also reads as 0, so such creatures are locked, too.
        if (NumberIn(monster, "_mid") == 0) monster["_locked"] = true;
        if (NumberIn(monster, "_eft") != 0) monster["_eft"] = 0;
    }
    // `shiny` counts only the rolls made here; the pick is made from all rows, including those
    // skipped above.
    if (shiny == 0 && !monsters.empty())
        monsters[size_t(save.Chance.Next(int(monsters.size())))].second["_plus"] = true;
}

// ---- Battles that give no medals, and battles that changed ----

void SaveUpgrade_7_8(StoredSave& save) {
    save.Clear<PlayerQuestData>();
    int gained = 0;
    save.Change<UserData>([&](UserData& user) {
        ForEachSingleCompleteBattle(user, [&](TierProgressArray& medals, int battle) {
            const MedalQuality medal = medals.GetHighestMedalQuality(battle);
            if (medal == MedalQuality::Incomplete || medal == MedalQuality::Gold) return;
            // Counts steps between medals, not battles: a medal two steps below gold adds 2.
            gained += int(MedalQuality::Gold) - int(medal);
            medals.SetBattleMedal(battle, MedalQuality::Gold);
        });
    });
    UpgradeMessage message{"LOC_UP_7_8_HEADER"};
    // Without a gain the player still gets a message, with the `_C` texts and no line for medals;
    // a gain of 1 has its own text.
    message.AddMessage(gained != 0 ? "LOC_UP_7_8_UPGRADE_MESSAGE" : "LOC_UP_7_8_UPGRADE_MESSAGE_C");
    if (gained > 0) message.AddMessage(gained > 1 ? "LOC_UP_7_8_MEDALS_B" : "LOC_UP_7_8_MEDALS_C", gained);
    message.AddMessage(gained != 0 ? "LOC_UP_7_8_REWARD_B" : "LOC_UP_7_8_REWARD_C");
    save.Tell(std::move(message));
}

// Battles 6 and 7 of the story have changed, so their medals at normal difficulty are removed. Players who were at one
// of them return to battle 5. For players who had reached battle 204, a cavern is counted for their achievements.
void SaveUpgrade_8_9(StoredSave& save) {
    bool has_cleared_cavern = false;
    save.Change<UserData>([&](UserData& user) {
        if (user.ccb == 6 || user.ccb == 7) {
            user.ccb = 5;
            user.BattleProgressT1.SetBattleMedal(5, MedalQuality::Incomplete);
            user.SetTutorialIncomplete(19);
        }
        for (const int battle : {6, 7}) user.BattleProgressT1.SetBattleMedal(battle, MedalQuality::Incomplete);
        has_cleared_cavern = user.ccb >= 204;
    });
    if (!has_cleared_cavern) return;

    const Stats::SubchapterPID cavern(5);
    for (const auto& [pid, achievement] : ContentLayer::GetTableContents<ContentAchievementData>()) {
        // all_of is true for an empty list, so an achievement of this type without parameters
        // counts as well.
        const bool counts = achievement->_StatType == StatType::ClearCavern &&
                            std::ranges::all_of(achievement->_Parameters,
                                                [&](const Stats::ParamBase& goal) { return cavern.Compare(goal); });
        if (!counts) continue;
        // The row may not exist yet and is then created, so its PID has to be set here. Progress
        // with collected rewards stays as it is.
        save.ChangeRow<PlayerAchievementData>(std::to_string(pid), [pid](PlayerAchievementData& progress) {
            progress.PID = pid;
            if (!progress.RewardsCollected) progress.Progress += 1;
        });
    }
}

void SaveUpgrade_9_10(StoredSave& save) {
    save.Clear<PlayerQuestData>();
    save.Change<UserData>([](UserData& user) {
        ForEachSingleCompleteBattle(user, [](TierProgressArray& medals, int battle) {
            if (medals.IsBattleComplete(battle)) medals.SetBattleMedal(battle, MedalQuality::CompletedStarless);
        });
    });
}

// ---- The collection has a limit now: players with too many creatures are paid for duplicates ----

void SaveUpgrade_10_11(StoredSave& save) {
    struct Monster {
        // Points into the stored record, so that writing null through it removes the creature. No
        // row may be added to that record meanwhile.
        engine::Json* row;
        std::int64_t id, level;
        std::pair<std::int64_t, bool> look;  // species, and whether it is shiny
    };
    std::vector<Monster> hatched;
    for (const auto& [key, row] : save.Rows<MonsterInitData>())
        if (IsSet(row, "_hh"))
            hatched.push_back(
                {&row, NumberIn(row, "_mid"), NumberIn(row, "_lvl"), {NumberIn(row, "_tid"), IsSet(row, "_plus")}});
    // The lowest levels come first, with ties in stored order. This order decides which creature
    // counts as the first of its look and which are converted first.
    std::ranges::stable_sort(hatched, {}, &Monster::level);

    const auto user = save.Read<UserData>();
    TeamData arena;
    if (const engine::Json& record = save.Of<UserPvPData>(); record.contains("_teams"))
        arena.AddTeams(record["_teams"].get<std::string>());
    std::set<std::pair<std::int64_t, bool>> seen;
    std::vector<engine::Json*> low, middle;
    for (const Monster& monster : hatched) {
        // The look is noted before the other tests, so a locked creature or one in a team can be
        // the one that makes later ones duplicates.
        const bool is_first = seen.insert(monster.look).second;
        if (is_first || IsSet(*monster.row, "_locked") || monster.id == 0) continue;
        if (user->UserTeamData.MonsterInAnyTeam(int(monster.id)) || arena.MonsterInAnyTeam(int(monster.id))) continue;
        if (monster.level <= 4)
            low.push_back(monster.row);
        else if (monster.level <= 7)
            middle.push_back(monster.row);
    }

    UpgradeMessage message{"LOC_UP_7_8_HEADER"};
    message.AddMessage("LOC_UP_9_10_MONSTER_LIMIT_TITLE");
    // With 120 hatched, a limit of 100 and 12 in `low`, `excess` is 20: 12 give 24 crystals, then
    // 8 from `middle` give 32, 56 in all. Creatures above level 7 are never converted, so some
    // excess can remain.
    int excess = std::max(0, int(hatched.size()) - Global::GConfig->MonsterStorageLimit), crystals = 0;
    const auto convert = [&](const std::vector<engine::Json*>& monsters, int price, const char* text) {
        const int count = std::min(excess, int(monsters.size()));
        for (int i = 0; i < count; ++i) *monsters[size_t(i)] = nullptr;
        if (count > 0) message.AddMessage(text, count, count * price);
        excess -= count;
        crystals += count * price;
    };
    convert(low, 2, "LOC_UP_9_10_MON_COMMON_CONV");
    convert(middle, 4, "LOC_UP_9_10_MON_UNCOMMON_CONV");
    if (crystals == 0) return;

    save.AddToStash(
        "Update10Gift", "LOC_UP_9_10_GIFT",
        {.RewardType = ZXObjectType::HardCurrency, .Quantity = crystals, .TrackingSource = RewardSourceType::System});
    message.AddMessage("LOC_UP_9_10_MONSTER_LIMIT_END");
    save.Tell(std::move(message));
}

}  // namespace game
