/*
 * Plays the story many times over, each player in a process of its own, and sums up the fights.
 * PlayRoad() starts the children with Send() and collects them with Await(). In a child, Play()
 * boots the game and a Journey steps it frame by frame: the bot acts, Watch() follows the current
 * fight, and End() writes it to a file in the child's temporary folder unless the battle was won
 * before. The parent reads that file once the child has ended, numbers each player's attempts, and
 * adds them to the tallies per battle and per chapter.
 */
#include "road.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "battle/battle_loader.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/config/build_settings.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "content/util/extension_methods.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/messages/cheats.h"
#include "data/messages/player.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "devtools/background_work.h"
#include "devtools/beginner_bot.h"
#include "devtools/developer_mode.h"
#include "devtools/fight_record.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
#include "engine/ui/control.h"
#include "engine/ui/finger.h"
#include "fight_watch.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "start/kernel.h"

using game::BeginnerBot;

namespace {

constexpr double kEveningTimeout = 3600;  // seconds; then the player counts as stuck
constexpr int kFightsAnEvening = 8;       // about half an hour
constexpr int kMinCoinsToSpend = 2000;    // with fewer, the player saves: see BeginnerBot::Saves
constexpr int kMostDefeats = 20;     // a player who loses a battle of the story more often than this counts as stuck
constexpr double kFrame = 1.0 / 10;  // seconds; long frames are no problem, since no event of an animation gets lost
constexpr const char* kCompanions[] = {"Thistlewig", "Tindersnap", "Puddlewink"};

// Seeds begin at 1, so the players take turns: seed 1 gets index 1, seed 2 index 2, seed 3 index
// 0. The parent and the child both derive the companion from the seed.
size_t CompanionOf(int seed) {
    return size_t(seed) % std::size(kCompanions);
}

// One fight. It is only written down if the battle wasn't won before.
struct Fight : game::FightRecord {
    int chapter = 0;
    bool is_main = true, is_boss = false;
    bool was_won_before = false;
    double seconds = 0;
    int moves = 0, blows = 0;               // `blows` doesn't count the specials of creatures
    float blow_sum = 0, greatest_blow = 0;  // in multiples of the creature's attack
    int enemies = 0;                        // average rating of the enemies
    FightWatch::Tally means;
    // What the player has after the fight.
    int level = 0, coins = 0, gems = 0, keys = 0, monsters = 0;
};

// Watch() and NoteMove() dereference the combat system and its flow unchecked, so they may only
// run in a frame for which this returned true.
bool IsFighting() {
    if (!game::StateManager::IsState<game::State::Battle>() || game::StateManager::IsChangingState()) return false;
    const auto* battle = game::TagTeamCombatSystem::TypedInstance();
    return game::BattleLoader::Instance()->IsPostBattleInitialized && battle && battle->TypedCombatFlow &&
           !battle->TypedCombatFlow->IsOver;
}

// Counts a move once, when everything from the board has been added to the attack that follows.
void NoteMove(Fight& fight, bool& is_awaited) {
    const game::TagTeamCombatFlow& flow = *game::TagTeamCombatSystem::TypedInstance()->TypedCombatFlow;
    // A move is over in the frame in which the flag falls from true to false. `is_awaited` carries
    // the flag from one frame to the next, so it is updated before any return.
    const bool was_awaited = std::exchange(is_awaited, flow.WaitForPlayerCollectionProcess);
    const game::CombatantBase* fighter = flow.PlayerTeam ? flow.PlayerTeam->CurrentCombatant.Get() : nullptr;
    if (!was_awaited || is_awaited || !fighter) return;
    ++fight.moves;
    // A special counts as a move but not as a blow. The check of Attack also keeps the division
    // below from dividing by 0.
    if (fighter->SpecialActivated || fighter->Attack < 1) return;
    // With an attack of 50, a final attack of 175 is a blow of 3.5.
    const float blow = fighter->CalculateFinalAttack() / float(fighter->Attack);
    ++fight.blows;
    fight.blow_sum += blow;
    fight.greatest_blow = std::max(fight.greatest_blow, blow);
}

// Starts the game at seven in the evening, on a day counted from 0. What is renewed daily is available again each time.
bool BeginEvening(int evening) {
    if (evening > 0) engine::Loop::Restart();  // also sets engine::Clock back to 0
    // Comes after the restart, which would otherwise undo the new time, and before Boot(), so that
    // the game starts with the right date.
    game::SetClockByFrames(game::kTestStartTime.AddDays(evening));
    return game::Kernel::Boot();
}

// The story has three roads, each with the same battles. Their numbers continue: 0 to 84, 85 to 169, 170 to 254.
constexpr int kBattlesOfARoad = 85;

// Battle 100, for example, is battle 15 of the second road: 100 % 85 and 100 / 85.
bool HasWon(int battle) {
    return BeginnerBot::HasWon(battle % kBattlesOfARoad, game::BattleTier(battle / kBattlesOfARoad));
}

// One player on the road. Writes down their fights for new battles.
class Journey {
public:
    Journey(const Road& road, int seed, FILE* notes) : road_(road), seed_(seed), notes_(notes), player_(road.hand) {
        player_.Companion = kCompanions[CompanionOf(seed)];
    }
    // Returns false if the player gets stuck.
    bool Go() {
        // The last battle can count as won while its fight is still open, so the loop goes on
        // until End() has written it down. With 10 battles to win, the last one is number 9.
        while (!HasWon(road_.battles - 1) || fight_.seconds > 0) {
            if (engine::Clock::RealNow() > deadline_ || defeats_ > kMostDefeats) return TellTrouble(), false;
            if (player_.IsIdle() && IsTired()) {
                // The first tired frame of an evening only sends the player to collect rewards.
                // The evening ends in a later idle frame or this one, as soon as HasFetched() is
                // true. If the next evening fails to boot, the player counts as stuck.
                if (!std::exchange(has_looked_back_, true)) player_.FetchAgain();
                if (player_.HasFetched() && !GoToBed()) return false;
            }
            // The currency is read only once the user data is initialised; until then, the player
            // doesn't save.
            player_.Saves =
                game::DataLayer::UserDataInitialised && Records().UserCurrencyData->SoftCurrency < kMinCoinsToSpend;
            player_.Play();
            engine::Loop::Step(kFrame);
            game::WaitForBackgroundWork();
            // While the combat is over but the Battle state hasn't been left, neither branch runs.
            // End() therefore reads level, coins and victory after the player has left the battle.
            if (IsFighting())
                Watch();
            else if (fight_.seconds > 0 && !game::StateManager::IsState<game::State::Battle>())
                End();
        }
        return true;
    }

private:
    static game::DataLayer& Records() { return *game::DataLayer::Instance(); }
    static game::UserData& User() { return *Records().UserGameData; }

    // NextRoad() ends the evening as soon as a road is finished, because only GoToBed() moves the
    // player to the next one.
    bool IsTired() const {
        return fights_ >= kFightsAnEvening || Records().UserKeyData->keys == 0 || NextRoad() || player_.HasEnough();
    }
    // Returns the first road that isn't won yet; empty if the player is on it already.
    std::optional<game::BattleTier> NextRoad() const {
        int tier = 0;
        while (HasWon((tier + 1) * kBattlesOfARoad - 1)) ++tier;
        return User().CurrentBattleTier() == game::BattleTier(tier) ? std::nullopt
                                                                    : std::optional(game::BattleTier(tier));
    }
    bool GoToBed() {
        // The change of road and the coins from the arena are sent while this evening's game still
        // runs. Each waits for the server to finish, so that the restart doesn't cut it off.
        if (const auto next = NextRoad()) {
            game::Dispatcher::Send(
                game::MUserBattleTier::CMsg{.UserID = game::OrvaneAccounts::UserID(), .BattleTier = int(*next)});
            engine::Loop::RunUntil([] { return !game::Dispatcher::Instance()->IsServerBusy(); });
        }
        VisitArena();
        fights_ = 0;
        has_looked_back_ = false;
        player_.BeginEvening();
        const bool has_begun = BeginEvening(++evening_);
        // Taken after BeginEvening(), since the restart sets the clock back.
        deadline_ = engine::Clock::RealNow() + kEveningTimeout;
        return has_begun;
    }

    // Grants about as many coins as two victories in the arena would bring at this point of the story.
    void VisitArena() {
        // The furthest milestone counts: a player who has won battle 28 but not 56 gets 300 coins.
        // All three numbers lie on the first road.
        const int coins = HasWon(56) ? 800 : HasWon(28) ? 300 : HasWon(14) ? 120 : 0;
        if (coins == 0) return;
        game::Dispatcher::Send(game::MCheatCurrency::CMsg{
            .UserID = game::OrvaneAccounts::UserID(), .Currency = game::ZXObjectType::SoftCurrency, .Amount = coins});
        engine::Loop::RunUntil([] { return !game::Dispatcher::Instance()->IsServerBusy(); });
    }

    // Uses battle, tier and is_main of the current fight, so these must be set before the call.
    bool IsWon() const {
        return User().GetBattleProgressBit(fight_.battle, game::BattleTier(fight_.tier), fight_.is_main);
    }
    void Watch() {
        const game::BattleTableEntry& battle = *game::BattleLoader::Instance()->BattleEntry;
        // No time has been counted yet, so this is the first frame of a new fight, which needs a
        // new FightWatch as well.
        if (fight_.seconds == 0) {
            watch_.emplace();
            fight_ = {game::FightRecord::Begin()};
            fight_.chapter = battle.Chapter;
            fight_.is_main = game::ExtensionMethods::IsMainNode(battle.BattleType);
            fight_.is_boss = fight_.is_main && battle.BattleType != game::BattleType::Normal;
            // Must follow the line that sets is_main, and must be read now, since a victory sets
            // the same progress bit.
            fight_.was_won_before = IsWon();
            fight_.enemies = battle.GetRating(game::BattleTier(fight_.tier));
            fight_.evening = evening_;
        }
        fight_.seconds += engine::Clock::Delta();
        NoteMove(fight_, is_awaited_);
        watch_->Look();
    }
    void End() {
        fight_.level = User().lvl;
        fight_.coins = Records().UserCurrencyData->SoftCurrency;
        fight_.gems = Records().UserCurrencyData->HardCurrency;
        fight_.keys = Records().UserKeyData->keys;
        fight_.monsters = Records().PlayerMonsters.Count();
        // The bit only tells the result if it wasn't set at the start. That is why fights for
        // battles won before are neither written down nor counted as defeats.
        fight_.is_won = IsWon();
        fight_.means = watch_->Counts();
        // Stores the bytes of the struct, which Await() reads back in another process. A member
        // that owns memory, such as a string, wouldn't survive this.
        if (!fight_.was_won_before) fwrite(&fight_, sizeof fight_, 1, notes_);
        // Counts defeats in a row in the main battles, across evenings; side battles change
        // nothing.
        if (!fight_.was_won_before && fight_.is_main) defeats_ = fight_.is_won ? 0 : defeats_ + 1;
        // Repeated battles tire the player, too, so they count here.
        ++fights_;
        fight_ = {};
    }
    void TellTrouble() const {
        std::string choices;
        for (const engine::Object* button : engine::Finger::Choices()) choices += " " + button->Name();
        std::printf("Player %d is stuck on evening %d, on %s, battle %d, after %d defeats: %s %s; they could tap%s\n",
                    seed_, evening_ + 1, game::StateManager::CurrentState().Name().data(), fight_.battle, defeats_,
                    BeginnerBot::Dialogue().c_str(), BeginnerBot::Tutorial().c_str(), choices.c_str());
    }

    const Road& road_;
    const int seed_;
    FILE* const notes_;
    BeginnerBot player_;
    // The current fight; `seconds` above 0 means that one is open. End() resets it.
    Fight fight_;
    std::optional<FightWatch> watch_;
    bool is_awaited_ = false;       // the board waits for the player's move
    bool has_looked_back_ = false;  // the player collects, or has collected, what was earned this evening
    int evening_ = 0, fights_ = 0, defeats_ = 0;
    // Play() creates the Journey after the first boot, so the first evening has its full time,
    // too.
    double deadline_ = engine::Clock::RealNow() + kEveningTimeout;  // the evening must have ended by then
};

bool Play(const Road& road, int seed, const std::string& folder, FILE* notes) {
    engine::SetLogLevel(engine::LogLevel::Error);
    game::DeveloperMode::IsOn = true;  // otherwise the server refuses the coins of VisitArena()
    if (!engine::OpenPlayerData(folder) || !BeginEvening(0)) return false;
    // Seeded after the boot, so the journey's random numbers don't depend on how many the first
    // boot has drawn.
    engine::SeedSharedRandom(unsigned(seed));
    return Journey(road, seed, notes).Go();
}

// Adds its columns to those of FightRecord::Write(). The average blow divides by at least 1, since
// a fight can end without any blow.
void Write(FILE* table, const Fight& fight) {
    fight.Write(table);
    std::fprintf(table, "  %d %d %d %d %d %.1f %.1f %.0f", fight.chapter, fight.is_main, fight.is_boss, fight.level,
                 fight.moves, fight.blow_sum / std::max(fight.blows, 1), fight.greatest_blow, fight.seconds);
    const FightWatch::Tally& means = fight.means;
    for (const int count : {means.theirs.fallen, means.theirs.felled, means.ours.fallen, means.ours.felled,
                            means.specials, means.changes, means.items, means.greatest_blow})
        std::fprintf(table, " %d", count);
    std::fputs("\n", table);
}

struct Child {
    pid_t process;
    std::string folder;
    size_t companion = 0;
};

Child Send(const Road& road, int seed) {
    Child child = {0, (std::filesystem::temp_directory_path() / "road-XXXXXX").string(), CompanionOf(seed)};
    // Replaces the X's in the string itself, so `folder` then holds the real path.
    if (!mkdtemp(child.folder.data())) return child;
    // Text still in the buffer would be copied by fork() and printed by both processes.
    std::fflush(stdout);
    child.process = fork();
    if (child.process != 0) return child;
    // Opened before the game boots, so that the parent finds a file, if an empty one, even when
    // the boot fails.
    FILE* notes = std::fopen((child.folder + "/fights").c_str(), "w");
    const bool has_arrived = Play(road, seed, child.folder + "/data", notes);
    std::fclose(notes);
    std::fflush(stdout);
    // Ends the child without running the parent's exit handlers or flushing stdio, hence the
    // explicit fclose() and fflush() before it.
    _exit(has_arrived ? 0 : 1);
}

std::vector<Fight> Await(const Child& child, const std::string& keep, int& stuck) {
    int status = 0;
    // The child must have ended before its file is read, or the last fights could be missing.
    waitpid(child.process, &status, 0);
    // A child that crashes has a status other than 0, too, and counts as stuck.
    stuck += status != 0;
    std::vector<Fight> fights(5000);
    FILE* notes = std::fopen((child.folder + "/fights").c_str(), "r");
    // fread() counts whole records only, so the vector shrinks to the complete fights; without a
    // file it becomes empty.
    fights.resize(notes ? std::fread(fights.data(), sizeof(Fight), fights.size(), notes) : 0);
    if (notes) std::fclose(notes);
    std::error_code ignored;
    if (!keep.empty()) {
        const std::string kept = keep + "/" + kCompanions[child.companion];
        // Clears the folder first, so that files of two players don't mix. Children are awaited in
        // the order of their seeds, so the highest seed with this companion remains.
        std::filesystem::remove_all(kept, ignored);
        std::filesystem::create_directories(keep, ignored);
        std::error_code error;
        std::filesystem::copy(child.folder + "/data", kept, std::filesystem::copy_options::recursive, error);
        if (error) std::fprintf(stderr, "The player can't be saved in %s: %s\n", kept.c_str(), error.message().c_str());
    }
    std::filesystem::remove_all(child.folder, ignored);
    return fights;
}

// Sums up a chapter's fights for normal battles, for bosses, or for side battles.
struct Summary {
    int fights = 0, moves = 0, players = 0, won = 0, at_once = 0, by_third = 0, most_tries = 0, blows = 0;
    double blow_sum = 0, greatest_blows = 0;  // of first attempts
    FightWatch::Tally means;

    void Add(const Fight& fight) {
        ++fights;
        moves += fight.moves;
        means.Add(fight.means);
        won += fight.is_won;
        by_third += fight.is_won && fight.number <= 3;
        most_tries = std::max(most_tries, fight.number);
        // What follows counts first attempts only, so that players who need many tries don't weigh
        // more in the blows. Moves and means above cover all attempts.
        if (fight.number > 1) return;
        // Counts a player once for each battle: 20 players who each try 5 battles make 100. The
        // percentages refer to this number.
        ++players;
        at_once += fight.is_won;
        blows += fight.blows;
        blow_sum += fight.blow_sum;
        greatest_blows += fight.greatest_blow;
    }
    void Print(const char* title) const {
        // Also protects the divisions by `players` and `fights`, as each first attempt is a fight.
        if (players == 0) return;
        std::printf(
            "%s %3d%% won at once, %3d%% by the third try, %3d%% in the end, after %d tries at most; %.1f moves, "
            "attacks of %.1f, the greatest %.1f; ",
            title, 100 * at_once / players, 100 * by_third / players, 100 * won / players, most_tries,
            double(moves) / fights, blow_sum / std::max(blows, 1), greatest_blows / players);
        means.Print();
    }
};

}  // namespace

bool PlayRoad(const Road& road) {
    struct Tally {
        int fights = 0, players = 0, at_once = 0, defeats = 0;  // `defeats`: of players who won in the end
        double seconds = 0;
        int fights_with[std::size(kCompanions)] = {}, won_with[std::size(kCompanions)] = {};
        Fight has;  // sums over all victories
    };
    using Place = std::pair<int, int>;  // the road, and the battle or chapter
    std::map<Place, Tally> battles;
    std::map<Place, std::array<Summary, 3>> chapters;
    int stuck = 0;
    FILE* table = road.table.empty() ? nullptr : std::fopen(road.table.c_str(), "w");
    // hardware_concurrency() may return 0 if the number is unknown, but at least one child must
    // run.
    const int at_a_time = road.at_a_time > 0 ? road.at_a_time : std::max(1, int(std::thread::hardware_concurrency()));
    std::deque<Child> children;
    // Starts children until the limit is reached, then awaits the oldest to make room. After the
    // last seed, the loop only empties the queue.
    for (int seed = 1; seed <= road.players || !children.empty();) {
        if (seed <= road.players && int(children.size()) < at_a_time) {
            children.push_back(Send(road, seed++));
            continue;
        }
        const Child child = children.front();
        children.pop_front();
        // Belongs to one player, so attempts are counted from 1 for each of them.
        std::map<Place, int> tries;
        for (Fight& fight : Await(child, road.keep, stuck)) {
            const Place place = {fight.tier, fight.battle};
            Tally& tally = battles[place];
            ++tally.fights;
            ++tally.fights_with[child.companion];
            tally.won_with[child.companion] += fight.is_won;
            tally.seconds += fight.seconds;
            // A battle won once isn't written down again, so a player adds at most one victory
            // here, and victories equal winners.
            tally.players += fight.is_won;
            // Must come before Write() and Summary::Add(), as the latter tells first attempts by
            // this number.
            fight.number = ++tries[place];
            if (table) Write(table, fight);
            tally.at_once += fight.number == 1 && fight.is_won;
            // Index 0 holds normal battles, 1 bosses, and 2 side battles.
            chapters[{fight.tier, fight.chapter}][fight.is_main ? fight.is_boss : 2].Add(fight);
            if (!fight.is_won) continue;
            // A victory at the third try adds 2 defeats, one at the first try adds none.
            tally.defeats += fight.number - 1;
            for (int Fight::* const member : std::initializer_list<int Fight::*>{
                     &Fight::level, &Fight::coins, &Fight::gems, &Fight::keys, &Fight::monsters, &Fight::strength,
                     &Fight::enemies, &Fight::evening})
                tally.has.*member += fight.*member;
        }
    }
    if (table) std::fclose(table);
    constexpr const char* kRoads[] = {"", ", hard", ", extreme"};
    for (const auto& [place, tally] : battles) {
        std::printf("Battle %d%s, %.0f s: %d players win at once", place.second, kRoads[place.first],
                    tally.seconds / tally.fights, tally.at_once);
        // If 18 players win, 12 of them at once, 6 won later; 9 defeats between them make an
        // average of 1.5.
        const int later = tally.players - tally.at_once;
        if (later > 0) std::printf(", %d after %.1f defeats", later, double(tally.defeats) / later);
        std::printf("; fights won with each companion");
        for (size_t i = 0; i < std::size(kCompanions); ++i)
            std::printf(" %d%%", 100 * tally.won_with[i] / std::max(tally.fights_with[i], 1));
        // The averages are whole numbers, rounded down. Evenings are counted from 0, hence the 1
        // added for display.
        if (const int all = tally.players; all > 0)
            std::printf(" (evening %d, level %d, %d creatures, strength %d against %d, %d coins, %d gems, %d keys)",
                        tally.has.evening / all + 1, tally.has.level / all, tally.has.monsters / all,
                        tally.has.strength / all, tally.has.enemies / all, tally.has.coins / all, tally.has.gems / all,
                        tally.has.keys / all);
        std::puts("");
    }
    for (const auto& [place, summaries] : chapters) {
        std::printf("Chapter %d%s:\n", place.second, kRoads[place.first]);
        summaries[0].Print("  battles     ");
        summaries[1].Print("  bosses      ");
        summaries[2].Print("  side battles");
    }
    std::printf("%d players went to battle %d: %d got stuck\n", road.players, road.battles - 1, stuck);
    return stuck == 0;
}
