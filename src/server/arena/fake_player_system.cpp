/*
 * Makes up arena opponents from content tables and random numbers. FindEligibleFakePlayers selects
 * the rows nearest to a number of trophies, from which GetFakePlayer and GetFakePlayers draw.
 * GetFakeTeams then turns the team texts of such a row into creatures: CreateTeam calls
 * GetMonstersInTeam, which parses the lines, collects species with FightersOf and builds a
 * creature with RandomMonster. Names, regions and avatars are drawn independently of the row. The
 * class keeps no state between calls, so the same arguments can give different results.
 */
#include "server/arena/fake_player_system.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/reward_strings.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

namespace game {
namespace {

using Species = const ContentMonsterData*;

// Collects pointers to the rows of a content table. The rows themselves aren't copied.
template <class T>
std::vector<const T*> AllRows() {
    std::vector<const T*> rows;
    for (const auto& [pid, row] : ContentLayer::GetTableContents<T>()) rows.push_back(row);
    return rows;
}

// Picks up to `count` different rows in random order. With no rows the range is 0 to -1, which
// yields no index and so an empty result.
template <class T>
std::vector<const T*> Draw(const std::vector<const T*>& rows, int count) {
    std::vector<const T*> drawn;
    for (const int index : FakePlayerSystem::GenerateUniqueRandomNumber(0, int(rows.size()) - 1, count))
        drawn.push_back(rows[size_t(index)]);
    return drawn;
}

// Without an element, species of every element qualify. Bosses and the species excluded from the
// arena are left out.
std::vector<Species> FightersOf(ContentRarity rarity, std::optional<ElementType> element) {
    std::vector<Species> fighters;
    for (const Species species : AllRows<ContentMonsterData>())
        if (species->Rarity == rarity && species->Class != MonsterClass::Boss &&
            FakePlayerSystem::CanMonsterFightInArena(species->PID) && (!element || species->Element == *element))
            fighters.push_back(species);
    return fighters;
}

// Needs at least one candidate, so callers check for an empty list first. The grade follows from
// the species' rarity and the level.
std::shared_ptr<MonsterInitData> RandomMonster(const std::vector<Species>& candidates, int level) {
    const ContentMonsterData& species = *candidates[size_t(engine::RandomInt(0, int(candidates.size())))];
    const MonsterGrade grade = MonsterUpgradeDataTable::Instance()->GetGradeForRarityLevel(species.Rarity, level);
    return UtilityMethods::GenerateMonsterInitialistionData(species, level, int(grade), false);
}

template <class E>
std::string AnyOf() {
    const auto& names = engine::EnumOf<E>();
    // Casts a random index to the enum, which relies on its values running from 0 without gaps.
    return std::string(engine::EnumName(E(engine::RandomInt(0, int(names.Names().size())))));
}

}  // namespace

std::vector<const ContentFakePlayerPvPData*> FakePlayerSystem::FindEligibleFakePlayers(int trophies) {
    std::vector<const ContentFakePlayerPvPData*> nearest;
    // Distances use 64 bits because the difference of two ints can overflow an int. The start
    // value is at least as large as the distance between any two trophy counts that aren't
    // negative.
    std::int64_t least = std::int64_t(1) << 31;
    for (const auto* player : AllRows<ContentFakePlayerPvPData>()) {
        const std::int64_t distance = std::abs(std::int64_t(player->Trophies) - trophies);
        if (distance > least) continue;
        // A closer row discards those found so far, and an equally close one joins them. For 1000
        // trophies and rows with 900, 1050 and 950, the first is dropped for the second, and the
        // result is 1050 and 950.
        if (distance < least) nearest.clear();
        least = distance;
        nearest.push_back(player);
    }
    return nearest;
}

std::vector<const ContentFakePlayerPvPData*> FakePlayerSystem::GetFakePlayers(int trophies, int count) {
    const auto eligible = FindEligibleFakePlayers(trophies);
    // If there are no more eligible rows than wanted, they are returned in table order, without a
    // draw.
    return count >= int(eligible.size()) ? eligible : Draw(eligible, count);
}

const ContentFakePlayerPvPData* FakePlayerSystem::GetFakePlayer(int trophies) {
    const auto eligible = FindEligibleFakePlayers(trophies);
    return eligible.empty() ? nullptr : eligible[size_t(engine::RandomInt(0, int(eligible.size())))];
}

// Each draw excludes the last value of the pool, unless no other is left. That value then replaces the drawn one, so
// later draws can return it.
std::vector<int> FakePlayerSystem::GenerateUniqueRandomNumber(int minValue, int maxValue, int n) {
    const int values = maxValue - minValue + 1;
    // Slot 0 is filler, so the values sit in slots 1 to `values`. For 0 to 3 the pool is -1, 0, 1,
    // 2, 3. An empty range leaves just the filler, and the loop below doesn't run.
    std::vector<int> pool(size_t(std::max(values, 0) + 1)), drawn;
    for (size_t slot = 0; slot < pool.size(); ++slot) pool[slot] = minValue - 1 + int(slot);
    engine::Random chance(engine::RandomSeed());
    for (int last = values; last > 0 && int(drawn.size()) < std::min(n, values); --last) {
        const auto slot = size_t(chance.Next(1, last));
        drawn.push_back(pool[slot]);
        // With that pool, drawing slot 2 returns 1 and moves the 3 there. The next draw has slots
        // 1 and 2 to choose from, which now hold 0 and 3.
        pool[slot] = pool[size_t(last)];
    }
    return drawn;
}

// ---- Their profiles ----

std::vector<const ContentFakePlayerProfileData*> FakePlayerSystem::GetFakeProfilesData(int count) {
    return Draw(AllRows<ContentFakePlayerProfileData>(), count);
}
const ContentFakePlayerProfileData* FakePlayerSystem::GetFakeProfileData() {
    const auto profiles = GetFakeProfilesData(1);
    return profiles.empty() ? nullptr : profiles.front();
}
std::string FakePlayerSystem::GetFakeName() {
    const ContentFakePlayerProfileData* profile = GetFakeProfileData();
    // The number lies between 10 and 99. Without a profile, it is the whole name.
    return (profile ? profile->Name + " " : "") + engine::ToText(engine::RandomInt(10, 100));
}
std::string FakePlayerSystem::GetFakeRegion() {
    return AnyOf<Region>();
}
std::string FakePlayerSystem::GetFakeAvatar() {
    return AnyOf<Avatar>();
}

// ---- Their teams ----

bool FakePlayerSystem::CanMonsterFightInArena(unsigned pid) {
    return std::ranges::none_of(Global::GConfig->ArenaExludedMonsters,
                                [&](const auto& excluded) { return excluded.PID == pid; });
}

std::vector<Team> FakePlayerSystem::GetFakeTeams(const ContentFakePlayerPvPData& fakePlayer,
                                                 const std::vector<int>& playerTeamLevels, int rounds) {
    std::vector<Team> teams;
    const auto add = [&](const std::string& team, size_t round) {
        // A round without a team text is skipped, so the result can have fewer teams than rounds.
        // Later teams still use the level of their own round.
        if (team.empty()) return;
        // A round for which the player has no level passes 0, which makes GetMonstersInTeam use
        // the levels in the text.
        teams.push_back(CreateTeam(team, round < playerTeamLevels.size() ? playerTeamLevels[round] : 0));
    };
    add(fakePlayer.TeamA, 0);
    if (rounds > 1) add(fakePlayer.TeamB, 1);
    if (rounds >= 3) add(fakePlayer.TeamC, 2);
    return teams;
}

Team FakePlayerSystem::CreateTeam(const std::string& teamInString, int levelAverage) {
    return {GetMonstersInTeam(teamInString, levelAverage)};
}

std::vector<std::shared_ptr<MonsterInitData>> FakePlayerSystem::GetMonstersInTeam(const std::string& team,
                                                                                  int levelAverage) {
    std::vector<std::shared_ptr<MonsterInitData>> monsters;
    for (const std::string_view line : engine::Split(team, '\n')) {
        const auto parts = engine::Split(line, ',');
        if (parts.size() < 2) continue;
        // An unknown rarity is read as Common, and an unknown element as Earth. The word "Any"
        // leaves the element open.
        const auto rarity = engine::ParseEnum(parts[0], ContentRarity::Common);
        const bool any = parts[1] == "Any";
        const auto candidates =
            FightersOf(rarity, any ? std::nullopt : std::optional(engine::ParseEnum(parts[1], ElementType::Earth)));
        const int chance = engine::RandomInt(1, 101);
        const int bonus = engine::ToInt(std::ceil(engine::RandomFloat(1, 5) * float(levelAverage)));
        // If no species fits the line, the team gets one creature fewer. RandomMonster can't
        // choose from an empty list.
        if (candidates.empty()) continue;
        // Half of the values of `chance`, 1 to 50, give the average level. The others add the
        // bonus: with an average of 10 and a factor of 2.34, it is 23.4 rounded up to 24, so the
        // level is 34.
        int level = chance < 51 ? levelAverage : levelAverage + bonus;
        // Without an average, "Rare,Fire,12" gives level 12. A missing or unreadable level becomes
        // 1.
        if (levelAverage == 0) level = parts.size() > 2 ? engine::ParseNumber<int>(parts[2]).value_or(1) : 1;
        monsters.push_back(RandomMonster(candidates, level));
    }
    return monsters;
}

std::vector<Team> FakePlayerSystem::GetTutorialFakeTeams() {
    return {{GetTutorialMonsters()}};
}

// Returns three Common creatures of level 1, which may share a species, or none if there are no
// candidates.
std::vector<std::shared_ptr<MonsterInitData>> FakePlayerSystem::GetTutorialMonsters() {
    const auto beginners = FightersOf(ContentRarity::Common, std::nullopt);
    std::vector<std::shared_ptr<MonsterInitData>> monsters;
    while (!beginners.empty() && monsters.size() < 3) monsters.push_back(RandomMonster(beginners, 1));
    return monsters;
}

}  // namespace game
