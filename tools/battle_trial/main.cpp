// Plays whole battles, most of them without pictures. Without options it takes random battles at random difficulties,
// with random creatures of about the enemies' level, and the game plays both sides. Every battle must end, and the
// health of each creature must stay between 0 and its maximum. --help lists the options.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "../arguments.h"
#include "bare_hand.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/build_settings.h"
#include "content/tables/battles_data_table.h"
#include "data/monsters/monster_data.h"
#include "data/rules/arena_rules.h"
#include "devtools/background_work.h"
#include "devtools/hand.h"
#include "devtools/standalone_battle.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/view/view.h"
#include "fight_watch.h"
#include "rematch.h"
#include "road.h"
#include "server/cloud/rivals.h"
#include "turns.h"

using game::StandaloneBattle;

namespace {

// Play time, not real time: at 30 frames a second, a battle is given up after about 108,000
// frames.
constexpr double kLongestBattle = 3600;  // seconds of play
constexpr double kFrame = 1.0 / 30;      // seconds

// A temporary folder for player data, which is removed at the end.
class Folder {
public:
    // mkdtemp() replaces the six X in `path_` itself, so afterwards the member holds the real
    // name, which the destructor needs. If it fails, OpenPlayerData() isn't called, and the object
    // converts to false.
    Folder() : path_((std::filesystem::temp_directory_path() / "battles-XXXXXX").string()) {
        is_open_ = mkdtemp(path_.data()) && engine::OpenPlayerData(path_);
    }
    // Closes the player data before its folder disappears. The error code keeps remove_all() from
    // throwing inside a destructor.
    ~Folder() {
        engine::ClosePlayerData();
        std::error_code ignored;
        std::filesystem::remove_all(path_, ignored);
    }
    // A copy would delete the folder while the other object still uses it.
    Folder(const Folder&) = delete;
    explicit operator bool() const { return is_open_; }

private:
    std::string path_;
    bool is_open_ = false;
};

// Sums of one or more battles. A battle with a fault raises both `battles` and `faults`, so the
// losses are what remains after subtracting victories and faults.
struct Tally {
    int battles = 0, won = 0, turns = 0, faults = 0;
    double played = 0;  // seconds
    // Starts with no fights, unlike the tally inside a FightWatch, which starts with one; so after
    // adding, its `fights` is the number of watched battles.
    FightWatch::Tally means;

    void Add(const Tally& other) {
        battles += other.battles;
        won += other.won;
        turns += other.turns;
        faults += other.faults;
        played += other.played;
        means.Add(other.means);
    }
};

// Measures how much processor time it takes to draw a frame without a graphics card.
class Pictures {
public:
    // Until this is called there is no painter, so Draw() does nothing and Report() stays silent.
    // That is why Step() can call Draw() in every mode.
    void Open() {
        engine::SetScreen({540, 960}, 200);
        painter_ = engine::Painter::Offscreen(540, 960);
    }
    void Draw() {
        if (!painter_) return;
        const double begin = Now();
        painter_->Begin();
        engine::View::Draw(*painter_);
        painter_->End();
        costs_.push_back(float(Now() - begin));
    }
    void Report() {
        if (costs_.empty()) return;
        // Sorting turns the costs into a list from which percentiles can be read by position; the
        // order of the frames is lost.
        std::ranges::sort(costs_);
        // Picks the cost that the given percentage of frames doesn't exceed, rounding the position
        // down. With 1000 frames, 50 gives index 499, 99 gives 989, and 100 gives 999, the slowest
        // frame.
        const auto cost = [&](size_t percent) { return costs_[(costs_.size() - 1) * percent / 100]; };
        std::printf(
            "A picture of 540 x 960 takes %.1f ms, one in ten over %.1f, one in a hundred over %.1f, at most "
            "%.1f\n",
            cost(50), cost(90), cost(99), cost(100));
    }

private:
    // Milliseconds of processor time of the whole process, all its threads included. Time spent
    // waiting, or taken by other programs, doesn't count, so a busy computer distorts the result
    // less.
    static double Now() {
        timespec now;
        clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &now);
        return double(now.tv_sec) * 1e3 + double(now.tv_nsec) * 1e-6;
    }
    std::unique_ptr<engine::Painter> painter_;
    std::vector<float> costs_;
} pictures;

void Step() {
    // The step has a fixed length, however long the computer needs for it. So battles run as fast
    // as they can be computed, and a seed doesn't depend on the speed of the machine.
    engine::Loop::Step(kFrame);
    pictures.Draw();
    // Holds back the next frame until no request is pending. Otherwise the number of frames before
    // an answer arrives would depend on real time.
    while (engine::HttpIsBusy()) {
    }
}

template <class T>
const T& AnyOf(const std::vector<T>& all) {
    // The upper bound is exclusive, so each index fits. `all` must not be empty, and the result
    // refers into it, so the vector must outlive the reference.
    return all[size_t(engine::RandomInt(0, int(all.size())))];
}

// Returns a random battle at a random difficulty; or, if `number` isn't negative, the battle with this index at normal
// difficulty. Side battles count, too. The player gets random creatures of about the enemies' level.
StandaloneBattle::Setting PickBattle(int number) {
    std::vector<std::shared_ptr<game::BattleTableEntry>> battles;
    for (const auto& [name, battle] : game::BattlesDataTable::Instance()->Entries) battles.push_back(battle);
    // The index follows the order of the table. at() throws if `number` is beyond its end.
    const auto& battle = number < 0 ? *AnyOf(battles) : *battles.at(size_t(number));
    // Random battles get one of the tiers 0 to 2, battles chosen by number get tier 0.
    StandaloneBattle::Setting setting = {.pid = battle.PID,
                                         .tier = game::BattleTier(number < 0 ? engine::RandomInt(0, 3) : 0)};
    // Finds the highest enemy level of all rounds at the chosen tier. The team is measured by the
    // strongest enemy, not by the average.
    int level = 1;
    for (const auto& round : battle.Rounds)
        for (const auto& enemy : round.MonstersInternal[size_t(setting.tier)]) level = std::max(level, enemy.Level);
    std::vector<unsigned> species;
    for (const auto& [pid, monster] : game::ContentLayer::GetTableContents<game::ContentMonsterData>())
        species.push_back(pid);
    // Levels lie between 2 below and 3 above the strongest enemy, but never under 1: level 10
    // gives 8 to 13, level 1 gives 1 to 4. The draws are independent, so a species can appear
    // twice.
    for (int i = 0; i < 3; ++i)
        setting.monsters.push_back({AnyOf(species), std::max(1, level + engine::RandomInt(-2, 4))});
    return setting;
}

// Returns a fight against this invented player of the arena. The player's creatures are those of an invented player
// with a similar rank, at the level that is usual there.
StandaloneBattle::Setting PickRival(int number) {
    constexpr int kMaxRankDifference = 4;
    // Moves up to 4 ranks up or down and stays inside the list: from rank 2, a draw of -4 gives 0,
    // not -2.
    const int near = std::clamp(number + engine::RandomInt(-kMaxRankDifference, kMaxRankDifference + 1), 0,
                                game::cloud::kRivals - 1);
    // The level comes from the opponent's own rank, not from `near`, so both sides are measured by
    // the same rank even if the creatures are those of a neighbour.
    const int level = game::cloud::UsualLevel(game::cloud::RivalTrophies(number));
    StandaloneBattle::Setting setting = {.rival = number};
    const game::RealPlayerTeam teams = game::cloud::MakeRival(near).Teams;
    // The creatures of all three teams go into one list, in the order A, B, C, each raised to the
    // common level but with its own species.
    for (const auto* team : {&teams.TeamA, &teams.TeamB, &teams.TeamC})
        for (const auto& monster : *team) {
            const auto usual = game::cloud::Raise(*monster->Content(), level);
            setting.monsters.push_back(
                {usual->tid, usual->lvl, game::MonsterGrade(int(usual->grd)), usual->BoostAttack});
        }
    return setting;
}

// Returns what is wrong after a frame; empty if nothing is.
std::string FindFault() {
    const auto* battle = game::CombatSystemBase::Existing();
    // Before the battle is initialised there is nothing to check yet, which counts as no fault.
    if (!battle || !battle->Initialised) return "";
    // Stops at the first creature with impossible health, looking through the left team first.
    // Empty places in a team are skipped.
    for (const game::TagTeam* team : {battle->LeftTeam(), battle->RightTeam()})
        for (const auto& combatant : team->Combatants)
            if (combatant && (combatant->CurrentHealth() < 0 || combatant->CurrentHealth() > combatant->HealthMax()))
                return "a creature has " + std::to_string(combatant->CurrentHealth()) + " of " +
                       std::to_string(combatant->HealthMax()) + " health";
    return "";
}

void Describe(const StandaloneBattle& trial) {
    const auto* battle = game::CombatSystemBase::Existing();
    // Also called after a fault, when the battle may have no combat flow; then it prints nothing.
    if (!battle || !battle->TypedCombatFlow) return;
    const auto team = [](const game::TagTeam* side) {
        std::string text;
        for (const auto& combatant : side->Combatants) {
            if (!combatant) continue;
            // The star marks the creature on the field, as in " *name 40/100".
            text += (combatant == side->CurrentCombatant ? " *" : " ") +
                    std::string(combatant->MonsterData->BaseData->MonsterID) + " " +
                    std::to_string(combatant->CurrentHealth()) + "/" + std::to_string(combatant->HealthMax());
        }
        return text;
    };
    // The round index starts at 0, but the output counts from 1.
    std::printf("turn %d, round %d:%s  against%s\n", trial.Turns(), battle->CurrentRoundIndex + 1,
                team(battle->LeftTeam()).c_str(), team(battle->RightTeam()).c_str());
}

// Plays a battle, and adds it to `tally`. `pick` chooses the battle, depending on `number`.
void Play(int seed, bool tells, Tally& tally, int number = -1, StandaloneBattle::Setting (*pick)(int) = PickBattle,
          game::Hand hand = game::Hand::Auto) {
    // A tap about every third of a second of play, as 10 frames last 10/30 s.
    constexpr int kFramesBetweenTaps = 10;
    // Must come before pick(), which already draws random numbers. That way the seed decides the
    // choice of the battle as well as its course, and --seed can repeat both.
    engine::SeedSharedRandom(unsigned(seed));
    StandaloneBattle::Setting setting = pick(number);
    // Either the game plays the player's side or `player` does, never both: for Hand::Auto, the
    // calls of player.Play() below have no effect.
    setting.plays_itself = hand == game::Hand::Auto;
    BareHand player(hand);
    int frames = 0;
    StandaloneBattle battle(setting);
    double seconds = 0;
    // No turn has this number, so the first state is described, too.
    int turn = -1;
    std::string fault;
    FightWatch watch;
    while (battle.Advance() && fault.empty()) {
        Step();
        // Has to follow each step, since the watch compares successive frames.
        watch.Look();
        if (++frames % kFramesBetweenTaps == 0) player.Play();
        seconds += kFrame;
        if (tells && battle.Turns() != turn) {
            turn = battle.Turns();
            Describe(battle);
        }
        // Checked after each frame, so a fault is reported close to the moment it arises. Going
        // over the time limit replaces the text of any other fault.
        fault = FindFault();
        if (seconds > kLongestBattle) fault = "it never ends";
    }
    ++tally.battles;
    tally.won += battle.Result() == StandaloneBattle::Outcome::Won;
    tally.turns += battle.Turns();
    tally.played += seconds;
    tally.means.Add(watch.Counts());
    // Faults are printed even without -v, together with the seed, so that the battle can be
    // repeated.
    if (!fault.empty()) {
        ++tally.faults;
        Describe(battle);
        std::printf("Seed %d, battle %d, difficulty %d, opponent %d: %s, after %d turns\n", seed, setting.pid,
                    int(setting.tier), setting.rival, fault.c_str(), battle.Turns());
    } else if (tells) {
        std::printf("Seed %d, battle %d: %s after %d turns and %.0f s\n", seed, setting.pid,
                    battle.Result() == StandaloneBattle::Outcome::Won ? "won" : "lost", battle.Turns(), seconds);
    }
}

// Needs at least one battle in `tally`, because it divides by their number. Percentages are
// rounded down: 2 of 3 are shown as 66. The line stays open until Print() ends it.
void Report(const char* kind, const std::string& name, const Tally& tally) {
    std::printf("%s %-10s %4d fights, %3d of 100 won, %4.1f turns, %3.0f s; ", kind, name.c_str(), tally.battles,
                tally.won * 100 / tally.battles, double(tally.turns) / tally.battles, tally.played / tally.battles);
    tally.means.Print();
}

// The higher a player's rank, the more likely they think about their moves: at the top, every second one does.
game::Hand UsualHand(int number) {
    // The chance is `number` / (2 * kRivals): zero for the lowest rank, a quarter in the middle,
    // and just below one half for the highest.
    return engine::RandomInt(0, 2 * game::cloud::kRivals) < number ? game::Hand::Thinking : game::Hand::Auto;
}

// Goes through the arena from the lowest rank to the highest, again and again. Prints how often players win in each
// league. Also prints how often each invented opponent wins ("Hedwig"), and how often their three cousins do, at higher
// ranks ("Hedwig II" to "Hedwig IV").
Tally PlayArena(int first, int fights, std::optional<game::Hand> hand, bool tells) {
    engine::OrderedMap<std::string, Tally> leagues;
    engine::OrderedMap<std::string, std::vector<Tally>> keepers;
    Tally all;
    for (int seed = first; seed < first + fights; ++seed) {
        // Seed 1 meets the lowest opponent, seed kRivals the highest, and seed kRivals + 1 the
        // lowest again. So the opponent depends on the seed alone, and a single fight can be
        // repeated.
        const int number = (seed - 1) % game::cloud::kRivals;
        Tally fight;
        // Makes the draw in UsualHand() depend on the seed. Play() then seeds again, so the fight
        // draws the same numbers whether or not --hand is given.
        engine::SeedSharedRandom(unsigned(seed));
        Play(seed, tells, fight, number, PickRival, hand ? *hand : UsualHand(number));
        all.Add(fight);
        leagues[game::UtilityMethods::GetLeagueAt(game::cloud::RivalTrophies(number))->LeagueCategory].Add(fight);
        // Has to come after the sums for the player above. A single battle is in `fight`, so this
        // turns 1 into 0 and 0 into 1; a fight with a fault that wasn't won goes to the opponent.
        fight.won = fight.battles - fight.won;  // from now on from the invented player's view
        const std::string name = game::cloud::RivalName(number);
        // Cuts the name at its first space, so "Hedwig II" is filed under "Hedwig". A name without
        // a space is kept whole.
        auto& cousins = keepers[name.substr(0, name.find(' '))];
        // Creates four empty tallies at the first meeting, and changes nothing later.
        cousins.resize(4);
        // The column is the quarter of the ranking in which the opponent stands, from 0 to 3; the
        // numeral in the name isn't read.
        cousins[size_t(number) * 4 / game::cloud::kRivals].Add(fight);
    }
    for (const auto& [name, tally] : leagues) Report("League", name, tally);
    for (const auto& [name, cousins] : keepers) {
        std::printf("Keeper %-10s", name.c_str());
        // In a short run some cousins are never met; they show 0 instead of a division by zero.
        for (const Tally& cousin : cousins) std::printf(" %3d", cousin.won * 100 / std::max(cousin.battles, 1));
        std::puts(" of 100 won, by this Keeper and by the three cousins");
    }
    return all;
}

}  // namespace

static constexpr char kHelp[] = R"(Plays whole battles, most of them without pictures. The game plays both sides.

  build/battle_trial 1000            plays a thousand random battles; the last line sums them up
  build/battle_trial --seed 17 -v    repeats the 17th of them, and prints each turn
  build/battle_trial --story 10 40   plays each of the first ten battles 40 times. Side battles count, too

  build/battle_trial --road 10 20    sends 20 new players through the first ten battles, with what they win on the way
    --hand Simple                    they play the board themselves: Careless, Simple, Hinted or Thinking
    --table FILE                     writes a line for each attempt at a battle that the player hadn't won before
    --keep FOLDER                    keeps the data of the last player with each companion, so that you can continue:
                                     ./play --data FOLDER/Thistlewig
    --at-a-time 4                    runs only four players at the same time

  build/battle_trial --again FILE --hand Simple
                                     repeats the first attempts from such a table, with the same teams, and prints how
                                     many are won
    --levels -2 3                    with enemies that have 2 levels less, 1 less ... 3 more
    --strength -2 3                  with enemies that are 10 % weaker, 5 % weaker ... 15 % stronger
    --table FILE                     writes a line for each battle and step: difficulty, battle, step, fights won, fights,
                                     total moves, strength on the battle's page, average strength of the teams, victories
                                     in which a creature was defeated, or the first one nearly
    --content FOLDER                 uses the content that build/build_content has written there
    --without Leader                 plays without this, to show what it decides: Special, Change (switching), Leader or
                                     Elements
    --helper                         each team gets a helper
    --changes                        simple players also switch to the most suitable creature, as thinking ones do

  build/battle_trial --arena 2000    fights in the arena, from the lowest league to the highest, between equal ranks.
                                     The higher the rank, the more players think; with --hand, all play alike
  build/battle_trial --turns 10      prints how long turns take, in ten battles of each chapter and in ten of the
                                     arena; -v prints what happens in them
  build/battle_trial --pictures 20   plays 20 battles with pictures and animations: how long a battle takes a player,
                                     and how long it takes to draw a picture

Change nothing in assets/ meanwhile, not even with git: the players of --road would get stuck in the middle of a fight.
)";

int main(int argc, char** argv) {
    int battles = 100, first = 1, story = 0, road = 0, arena = 0, at_a_time = 0, turns = 0;
    bool tells = false, has_pictures = false;
    std::optional<game::Hand> hand;
    std::string keep, table, content = CONTENT_FOLDER;
    Rematch rematch;
    Arguments words(argc, argv, kHelp);
    while (words.Next()) {
        if (words.Is("-v")) tells = true;
        if (words.Is("--pictures")) has_pictures = true;
        if (words.Is("--story N")) story = words.Number();
        // Loads the full look for the turns, but no frames are painted, as TellTurns() returns
        // before pictures.Open() is reached.
        if (words.Is("--turns N")) turns = words.Number(), has_pictures = true;
        if (words.Is("--arena N")) arena = words.Number();
        // Here the plain number means players, 20 by default. It has to follow the option, as in
        // "--road 10 50", or this default would overwrite it.
        if (words.Is("--road N")) road = words.Number(), battles = 20;
        if (words.Is("--at-a-time N")) at_a_time = words.Number();
        if (words.Is("--hand HAND")) hand = words.OneOf<game::Hand>();
        if (words.Is("--keep FOLDER")) keep = words.Text();
        if (words.Is("--content FOLDER")) content = words.Text();
        if (words.Is("--again FILE")) {
            rematch.table = words.Text();
            if (!std::filesystem::exists(rematch.table)) words.Refuse("doesn't exist");
        }
        const bool are_levels = words.Is("--levels LOWEST HIGHEST");
        // Both options fill the same fields, so the last one given decides the unit and the range.
        if (are_levels || words.Is("--strength LOWEST HIGHEST")) {
            rematch.steps_are_levels = are_levels;
            rematch.lowest = words.Number(-100);
            rematch.highest = words.Number(-100);
        }
        if (words.Is("--without PART")) rematch.without = words.OneOf<LeftOut>();
        if (words.Is("--changes")) rematch.changes_places = true;
        if (words.Is("--helper")) rematch.has_helper = true;
        if (words.Is("--table FILE")) table = words.WritableFile();
        // A number after the seed continues from there: "--seed 17 5" plays the seeds 17 to 21.
        if (words.Is("--seed N")) first = words.Number(), battles = 1;
        if (words.IsValue()) battles = words.Number();
    }
    // Lives until main() returns, so each way out below removes the temporary folder.
    const Folder data;
    if (!data || !engine::OpenPackage(ASSETS_FOLDER) || !game::OpenContent(content)) {
        std::puts("There is no content here: build it first, with ./play or ./test");
        // Differs from 1, the result when battles went wrong.
        return 2;
    }
    game::SetClockByFrames();
    const game::Hand usual_hand = hand.value_or(game::Hand::Auto);
    // Returns before the content for single battles is loaded below. The negation turns success
    // into exit code 0.
    if (road > 0)
        return !PlayRoad({.players = battles,
                          .battles = road,
                          .hand = usual_hand,
                          .at_a_time = at_a_time,
                          .table = table,
                          .keep = keep});
    engine::Component* host = game::KernelInstance::Instance();
    const engine::TaskHandle loading = host->Start(
        StandaloneBattle::LoadContent(has_pictures ? StandaloneBattle::Look::Full : StandaloneBattle::Look::Bare));
    while (loading) Step();

    if (!rematch.table.empty()) {
        rematch.hand = usual_hand;
        rematch.result = table;
        return PlayAgain(rematch), 0;
    }
    // Without --hand, the turns are played by Hand::Simple, while the other modes fall back on
    // Hand::Auto.
    if (turns > 0) return TellTurns(turns, hand.value_or(game::Hand::Simple), tells, PickRival), 0;
    // Opened after loading, so the frames of loading don't enter the costs, and before the clock
    // starts.
    if (has_pictures) pictures.Open();
    Tally tally;
    const auto begin = std::chrono::steady_clock::now();
    // Each battle gets the same seeds, which makes the rows comparable: "--story 10 40" plays the
    // indices 0 to 9 with the seeds 1 to 40, 400 fights in total.
    for (int number = 0; number < story; ++number) {
        Tally fights;
        for (int seed = first; seed < first + battles; ++seed) Play(seed, tells, fights, number);
        std::printf("Battle %d: %d of %d won, %.1f turns, %.0f s; ", number + 1, fights.won, fights.battles,
                    double(fights.turns) / fights.battles, fights.played / fights.battles);
        fights.means.Print();
        tally.Add(fights);
    }
    if (arena > 0) tally.Add(PlayArena(first, arena, hand, tells));
    // Random battles are played only if neither --story nor --arena is given; those two can be
    // combined in one run.
    for (int seed = first; story == 0 && arena == 0 && seed < first + battles; ++seed) Play(seed, tells, tally);
    // Real time, in contrast to the seconds of play in the tally; it serves for the number of
    // battles a minute.
    const double minutes = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() / 60;
    std::printf("%d battles: %d won, %d lost, %d turns, %.0f s of play each; %.0f battles a minute; %d went wrong\n",
                tally.battles, tally.won, tally.battles - tally.won - tally.faults, tally.turns,
                tally.played / tally.battles, tally.battles / minutes, tally.faults);
    pictures.Report();
    // The exit code is 1 as soon as one battle had a fault, so scripts can notice it. Lost battles
    // don't matter.
    return tally.faults > 0;
}
