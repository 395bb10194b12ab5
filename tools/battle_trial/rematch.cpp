/*
 * Replays recorded fights with the same teams against enemies of varying strength, to show how the
 * share of victories changes. PlayAgain() groups the records by tier and battle, and for each step
 * changes the battle's entry in the shared table through StrongerEnemies while Repeat() plays the
 * fights. The results go into one row per battle and step, and into sums by kind of battle. Fights
 * with unchanged enemies are also sorted by the ratio of strengths.
 */
#include "rematch.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <map>
#include <memory>
#include <vector>

#include "bare_hand.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/util/extension_methods.h"
#include "devtools/fight_record.h"
#include "devtools/standalone_battle.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/core/loop.h"
#include "fight_watch.h"

using game::FightRecord;
using game::Hand;
using game::StandaloneBattle;

namespace {

// Coarser than in main.cpp, where a frame lasts 1/30 s: a minute of play takes 600 steps.
constexpr double kFrame = 1.0 / 10;        // seconds
constexpr double kMaxFightSeconds = 1800;  // of play; a longer fight counts as lost

// An unreadable file gives an empty list, and lines that aren't records are skipped. Later
// attempts are left out, so each player counts once per battle.
std::vector<FightRecord> ReadFirstTries(const std::string& path) {
    std::vector<FightRecord> tries;
    FILE* file = std::fopen(path.c_str(), "r");
    if (!file) return tries;
    for (char line[400]; std::fgets(line, sizeof line, file);)
        if (const auto fight = FightRecord::Read(line); fight && fight->number == 1) tries.push_back(*fight);
    std::fclose(file);
    return tries;
}

// While an instance exists, all enemies of the battle are stronger: by one level or by 5 % for each step.
class StrongerEnemies {
public:
    // Changes the table entry itself, since battles read their enemies from there; hence the cast
    // from const. `battle_` must stay the first member, because the copies of the original values
    // are initialised through it.
    StrongerEnemies(int battle, int steps, bool are_levels)
        : battle_(std::const_pointer_cast<game::BattleTableEntry>(
              std::shared_ptr<const game::BattleTableEntry>(game::BattlesDataTable::Instance()->GetEntry(battle)))),
          rounds_(battle_->Rounds),
          strength_(battle_->EnemyStrength) {
        if (are_levels) {
            for (game::BattleTableRoundEntry& round : battle_->Rounds)
                for (auto& enemies : round.MonstersInternal)
                    for (auto& enemy : enemies) enemy.Level = std::max(1, enemy.Level + steps);
        } else {
            // Fills in the factor 1 for tiers without one, so that there is something to multiply.
            // Then 3 steps give 1.15 times the strength, and -2 steps give 0.9 times.
            battle_->EnemyStrength.resize(3, 1);
            for (float& share : battle_->EnemyStrength) share *= 1 + float(steps) / 20;
        }
    }
    // Puts the original values back, so each step starts from the same enemies instead of building
    // upon the previous one.
    ~StrongerEnemies() {
        battle_->Rounds = rounds_;
        battle_->EnemyStrength = strength_;
    }
    StrongerEnemies(const StrongerEnemies&) = delete;

private:
    std::shared_ptr<game::BattleTableEntry> battle_;
    std::vector<game::BattleTableRoundEntry> rounds_;
    std::vector<float> strength_;
};

// Returns another species with each call.
unsigned NextHelper() {
    static size_t last = 0;
    std::vector<unsigned> species;
    for (const auto& [pid, monster] : game::ContentLayer::GetTableContents<game::ContentMonsterData>())
        species.push_back(pid);
    // The counter is kept between calls and starts at index 1. With 50 species, the 49th call
    // gives index 49 and the 50th index 0.
    return species[++last % species.size()];
}

struct Sum {
    int fights = 0, won = 0, moves = 0;
    int close = 0;  // victories in which the player was in danger
    FightWatch::Tally means;
};

// Repeats a fight, and adds it to `sum`. Returns whether the player wins.
bool Repeat(const FightRecord& fight, const Rematch& rematch, Sum& sum) {
    const Hand hand = rematch.hand;
    std::vector<StandaloneBattle::Monster> team;
    // Records can contain empty places, marked by an unset grade; they must not enter the team.
    std::ranges::copy_if(fight.team, std::back_inserter(team),
                         [](const auto& monster) { return monster.grade != game::MonsterGrade::Unset; });
    StandaloneBattle battle({.pid = fight.battle,
                             .tier = game::BattleTier(fight.tier),
                             .monsters = team,
                             .has_leader = rematch.without != LeftOut::Leader,
                             .helper = rematch.has_helper ? std::optional(NextHelper()) : std::nullopt,
                             .plays_itself = hand == Hand::Auto});
    BareHand player(hand);
    player.KnowsSpecials = rematch.without != LeftOut::Special;
    // Leaving out the change takes precedence over --changes and over the habit of thinking
    // players to switch.
    player.SendsBestSuited = rematch.without != LeftOut::Change && (player.SendsBestSuited || rematch.changes_places);
    FightWatch watch;
    // If the time runs out, the battle has no victory as its result, so it is counted as lost.
    for (double seconds = 0; battle.Advance() && seconds < kMaxFightSeconds; seconds += kFrame) {
        if (hand != Hand::Auto) player.Play();
        engine::Loop::Step(kFrame);
        watch.Look();
    }
    const bool is_won = battle.Result() == StandaloneBattle::Outcome::Won;
    ++sum.fights;
    sum.won += is_won;
    sum.moves += battle.Turns();
    // Only victories count here, as a lost fight says nothing about how narrowly it was won.
    sum.close += is_won && watch.Counts().dangers > 0;
    sum.means.Add(watch.Counts());
    return is_won;
}

// At normal difficulty, the battles up to chapter 2 are easy on purpose. So they have rows of their own, and
// PrintByStrength() leaves them out.
bool IsGentle(int tier, const game::BattleTableEntry& battle) {
    return tier == 0 && battle.Chapter < 3;
}

// Returns the name of the row in which this battle is counted.
std::string KindOf(int tier, const game::BattleTableEntry& battle) {
    // Indexed by the tier, which must be from 0 to 2. The ending for easy battles goes first: a
    // normal battle of chapter 2 at tier 0 becomes "Battles, to chapter 2", a boss at tier 2
    // "Bosses, extreme".
    constexpr const char* kRoads[] = {"", ", hard", ", extreme"};
    const bool is_main = game::ExtensionMethods::IsMainNode(battle.BattleType);
    return (!is_main                                        ? "Side battles"
            : battle.BattleType == game::BattleType::Normal ? "Battles"
                                                            : "Bosses") +
           std::string(IsGentle(tier, battle) ? ", to chapter 2" : kRoads[tier]);
}

// Shows whether the strength on a battle's page can be trusted: the stronger the enemies, the fewer fights should be
// won.
void PrintByStrength(const std::map<int, Sum>& sums) {
    for (const auto& [tenths, sum] : sums)
        std::printf("Enemies %.1f times as strong: %d of %d won\n", tenths / 10.0, sum.won, sum.fights);
}

}  // namespace

void PlayAgain(const Rematch& rematch) {
    std::map<std::pair<int, int>, std::vector<FightRecord>> battles;
    for (const FightRecord& fight : ReadFirstTries(rematch.table)) battles[{fight.tier, fight.battle}].push_back(fight);
    if (battles.empty()) std::fprintf(stderr, "%s has no battles from --table\n", rematch.table.c_str());
    engine::SetLogLevel(engine::LogLevel::Error);
    // With all factors at 1, no element has an advantage. The change isn't undone, so it holds for
    // the rest of the program.
    if (rematch.without == LeftOut::Elements)
        for (auto& factors : game::Global::CConfig->ElementRelationshipModifers) factors.fill(1);
    FILE* result = rematch.result.empty() ? stdout : std::fopen(rematch.result.c_str(), "w");
    if (!result) return;
    std::map<std::string, std::map<int, Sum>> sums;  // by kind of battle, then by steps
    std::map<int, Sum> by_strength;
    for (const auto& [place, tries] : battles) {
        const game::BattleTableEntry& battle = *game::BattlesDataTable::Instance()->GetEntry(place.second);
        // Read before any StrongerEnemies exists, so it is the unchanged strength in the rows of
        // all steps.
        const int theirs = battle.GetStrength(game::BattleTier(place.first));
        int own = 0;
        for (const FightRecord& fight : tries) own += fight.strength;
        // No group is empty, since each came into being with its first record. The average is
        // rounded down.
        own /= int(tries.size());
        for (int steps = rematch.lowest; steps <= rematch.highest; ++steps) {
            const StrongerEnemies stronger(place.second, steps, rematch.steps_are_levels);
            Sum& sum = sums[KindOf(place.first, battle)][steps];
            // The sum is shared by all battles of this kind, so the row below prints differences:
            // 12 victories before and 17 after mean 5 for this battle.
            const int moves = sum.moves, won = sum.won, close = sum.close;
            for (const FightRecord& fight : tries) {
                const bool is_won = Repeat(fight, rematch, sum);
                // Only unchanged enemies match the strength in `theirs`, so other steps would
                // distort this comparison.
                if (steps != 0 || IsGentle(place.first, battle)) continue;
                // The key is the ratio in tenths: 1200 against 1000 gives 12, printed as 1.2. A
                // recorded strength of 0 is treated as 1.
                Sum& alike = by_strength[engine::RoundToInt(10 * float(theirs) / float(std::max(fight.strength, 1)))];
                ++alike.fights;
                alike.won += is_won;
            }
            std::fprintf(result, "%d %d %+d %d %zu %d %d %d %d\n", place.first, place.second, steps, sum.won - won,
                         tries.size(), sum.moves - moves, theirs, own, sum.close - close);
        }
        // Long runs can be followed, and finished battles are kept if the run is stopped.
        std::fflush(result);
    }
    // The standard output must stay open for the summary below.
    if (result != stdout) std::fclose(result);
    for (const auto& [kind, by_steps] : sums)
        for (const auto& [steps, sum] : by_steps) {
            std::printf("%s, %+d%s: %d of %d won, %.1f moves; ", kind.c_str(),
                        rematch.steps_are_levels ? steps : 5 * steps, rematch.steps_are_levels ? " levels" : "%",
                        sum.won, sum.fights, double(sum.moves) / sum.fights);
            sum.means.Print();
        }
    PrintByStrength(by_strength);
}
