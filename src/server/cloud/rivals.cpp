#include "server/cloud/rivals.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "content/catalogue/arena.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/rules/arena_rules.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "services/record_store.h"

namespace game::cloud {
namespace {

struct Keeper {
    std::string name, region, avatar;
    std::vector<std::string> team;
    // By how many levels the three creatures of a team together are above the usual level: a number for the Keeper,
    // and one for each of three cousins.
    std::array<int, 4> levels = {};
    DESCRIBE(Keeper, fields(name, region, avatar, team, levels))
};

constexpr int kStepBetweenNames = 7;  // rivals with similar trophies are this far apart in the list of Keepers
constexpr int kTrophiesBetween = 25;
constexpr int kGapsGrowFrom = 80;  // from this rival on, the gaps in trophies grow: it is hard to overtake all rivals
constexpr int kGapGrowth = 8;
constexpr int kUncommonFrom = 600, kRareFrom = 1300;  // rivals with this many trophies may have creatures this rare
constexpr int kRecordVersion = 20;
constexpr float kBoostForLevel = 0.03f;

const std::vector<Keeper>& Keepers() {
    static const std::vector<Keeper> keepers = [] {
        const engine::FileContent file = engine::Package().Read("rivals.json");
        auto list = file ? engine::FromAsset<std::vector<Keeper>>(file.bytes, "rivals.json") : nullptr;
        if (!list || list->empty()) throw std::runtime_error("rivals.json is missing, damaged or empty");
        return std::move(*list);
    }();
    return keepers;
}

size_t KeeperOf(int number) {
    return size_t(number * kStepBetweenNames) % Keepers().size();
}
size_t CousinOf(int number) {
    return size_t(number) / Keepers().size() % 4;
}

ContentRarity HighestRarity(int trophies) {
    if (trophies < kUncommonFrom) return ContentRarity::Common;
    return trophies < kRareFrom ? ContentRarity::Uncommon : ContentRarity::Mythical;
}

using Members = std::vector<const ContentMonsterData*>;

// Returns the Keeper's team. Creatures that are rarer than `highest` are replaced with others that aren't in the team
// yet, of the same element if possible.
Members MembersOf(const Keeper& keeper, ContentRarity highest) {
    Members members;
    const auto is_free = [&](const ContentMonsterData& species) {
        return !engine::Contains(members, &species) && !engine::Contains(keeper.team, species.MonsterID);
    };
    for (const std::string& name : keeper.team) {
        const auto* species = UtilityMethods::FirstRecord<ContentMonsterData>(
            [&](const auto& species) { return species.MonsterID == name; });
        if (species && species->Rarity > highest)
            species = UtilityMethods::FirstRecord<ContentMonsterData>([&](const auto& other) {
                return other.Element == species->Element && other.Rarity <= highest && is_free(other);
            });
        if (!species)
            species = UtilityMethods::FirstRecord<ContentMonsterData>(
                [&](const auto& other) { return other.Rarity <= highest && is_free(other); });
        if (species) members.push_back(species);
    }
    return members;
}

RealPlayerTeam::Members TeamOf(const Members& members, int trophies, int levels_above) {
    RealPlayerTeam::Members team;
    for (const ContentMonsterData* species : members) {
        const float above = std::floor(float(levels_above + int(team.size())) / 3);
        team.push_back(Raise(*species, std::max(UsualLevel(trophies) + int(above), 1)));
    }
    return team;
}

services::RecordStore& Boards() {
    return services::RecordStore::Of("boards");
}
std::string PathOf(Board board) {
    return "added/" + engine::ToText(int(board));
}

}  // namespace

engine::Async<int> RivalsOn(Board board) {
    const auto added = co_await Boards().Get(PathOf(board));
    co_return kRivals + (added ? added->get<int>() : 0);
}

engine::Async<void> AddRivals(Board board, int count) {
    const int now = co_await RivalsOn(board);
    co_await Boards().Set(PathOf(board), now - kRivals + count);
}

std::string RivalName(int number) {
    static constexpr std::array kCousins = {"", " II", " III", " IV"};
    return Keepers()[KeeperOf(number)].name + kCousins[CousinOf(number)];
}

int RivalTrophies(int number) {
    const int above = std::max(number - kGapsGrowFrom, 0);
    return number * kTrophiesBetween + above * above * kGapGrowth;
}

int UsualLevel(int trophies) {
    return 5 + trophies / 55;
}

// Creates a creature in the lowest grade that allows this level. If no grade allows it, the creature gets a boost for
// each missing level.
std::shared_ptr<MonsterInitData> Raise(const ContentMonsterData& species, int level) {
    const MonsterUpgradeDataTable& grades = *MonsterUpgradeDataTable::Instance();
    int grade = int(grades.GetMinimumGradeForRarity(species.Rarity));
    while (grade < int(grades.GetMaximumGradeForRatity(species.Rarity)) &&
           grades.GetMaxLevelForGrade(MonsterGrade(grade)) < level)
        ++grade;
    auto monster = UtilityMethods::GenerateMonsterInitialistionData(species, level, grade, false);
    const float boost = kBoostForLevel * float(std::max(level - *monster->lvl, 0));
    monster->BoostAttack = monster->BoostHealth = monster->BoostAbility = boost;
    return monster;
}

RealPlayerPvPData MakeRival(int number) {
    const size_t first = KeeperOf(number), keepers = Keepers().size();
    const Keeper& keeper = Keepers()[first];
    const int trophies = RivalTrophies(number);
    // In the second and third round, the rival has the teams of the next Keepers. With few trophies some of those are
    // the same, because rare creatures are replaced. These are skipped.
    std::vector<Members> teams;
    for (size_t next = 0; teams.size() < 3; ++next) {
        const Members members = MembersOf(Keepers()[(first + next) % keepers], HighestRarity(trophies));
        const auto is_same = [&](const Members& other) { return std::ranges::is_permutation(other, members); };
        if (next >= keepers || std::ranges::none_of(teams, is_same)) teams.push_back(members);
    }
    const auto team = [&](size_t round) { return TeamOf(teams[round], trophies, keeper.levels[CousinOf(number)]); };
    return {.Name = RivalName(number),
            .Region = keeper.region,
            .Avatar = keeper.avatar,
            .Trophies = trophies,
            .Teams = {.TeamA = team(0), .TeamB = team(1), .TeamC = team(2)},
            .Version = kRecordVersion};
}

int RivalSeasonTrophies(int number, int season, int day) {
    const float each_day = 3 + 1.5f * float(number);
    int won = 0;
    for (int past = 1; past <= day; ++past) {
        engine::Random luck(season * 100'000 + past * 1000 + number);
        won += engine::RoundToInt(each_day * luck.NextFloat(0.8f, 1.2f));
    }
    return won;
}

}  // namespace game::cloud

bool game::UtilityMethods::IsNameTaken(const std::string& name) {
    const std::string_view wanted = engine::Trim(name);
    for (int number = 0; number < cloud::kRivals; ++number)
        if (engine::EqualIgnoringCase(cloud::RivalName(number), wanted)) return true;
    return false;
}
