#include "road.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "battle/battle_loader.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/config/build_settings.h"
#include "content/tables/battle_table_entry.h"
#include "core/state/state_manager.h"
#include "core/text/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "devtools/beginner.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "start/kernel.h"

using game::Beginner;

namespace {

constexpr double kPatience = 2400;  // seconds of play in which a battle must be won
constexpr const char* kCompanions[] = {"Thistlewig", "Tindersnap", "Puddlewink"};

size_t CompanionOf(int seed) {
    return size_t(seed) % std::size(kCompanions);
}

// One fight for a battle that wasn't won before.
struct Fight {
    int battle = 0, chapter = 0;
    bool is_main = true, is_boss = false;
    bool is_won = false, was_won_before = false;
    double seconds = 0;
    int moves = 0, blows = 0;               // a special is none
    float blow_sum = 0, greatest_blow = 0;  // in shares of the attack
    // What he has after it.
    int level = 0, coins = 0, gems = 0, keys = 0, creatures = 0, strength = 0;
};

bool IsFighting() {
    if (!game::StateManager::IsState<game::State::Battle>() || game::StateManager::IsChangingState()) return false;
    const auto* battle = game::TagTeamCombatSystem::TypedInstance();
    return game::BattleLoader::Instance()->IsPostBattleInitialized && battle && battle->TypedCombatFlow &&
           !battle->TypedCombatFlow->IsOver;
}

// Once a move, when the board has given all to the blow that follows.
void NoteMove(Fight& fight, bool& is_awaited) {
    const game::TagTeamCombatFlow& flow = *game::TagTeamCombatSystem::TypedInstance()->TypedCombatFlow;
    const bool was_awaited = std::exchange(is_awaited, flow.WaitForPlayerCollectionProcess);
    const game::CombatantBase* fighter = flow.PlayerTeam ? flow.PlayerTeam->CurrentCombatant.Get() : nullptr;
    if (!was_awaited || is_awaited || !fighter) return;
    ++fight.moves;
    if (fighter->SpecialActivated || fighter->Attack < 1) return;
    const float blow = fighter->CalculateFinalAttack() / float(fighter->Attack);
    ++fight.blows;
    fight.blow_sum += blow;
    fight.greatest_blow = std::max(fight.greatest_blow, blow);
}

// Writes each of his fights down. False when he doesn't get on.
bool Play(const Road& road, int seed, const std::string& folder, FILE* notes) {
    engine::SetLogLevel(engine::LogLevel::Error);
    if (!engine::OpenPlayerData(folder) || !game::Kernel::Boot()) return false;
    engine::SeedSharedRandom(unsigned(seed));
    Beginner player(road.hand);
    player.Companion = kCompanions[CompanionOf(seed)];
    Fight fight;
    bool is_awaited = false;  // his move
    double last_victory = 0;
    const auto end = [&] {
        const game::DataLayer& records = *game::DataLayer::Instance();
        fight.level = records.UserGameData->lvl;
        fight.coins = records.UserCurrencyData->SoftCurrency;
        fight.gems = records.UserCurrencyData->HardCurrency;
        fight.keys = records.UserKeyData->keys;
        fight.creatures = records.PlayerMonsters.Count();
        fight.strength = records.UserGameData->UserTeamData.GetCurrentTeamRating();
        fight.is_won =
            records.UserGameData->GetBattleProgressBit(fight.battle, game::BattleTier::Normal, fight.is_main);
        if (!fight.was_won_before) fwrite(&fight, sizeof fight, 1, notes);
        if (fight.is_won && !fight.was_won_before) last_victory = engine::Clock::RealNow();
        fight = {};
    };
    while (!Beginner::HasWon(road.battles - 1) || fight.seconds > 0) {
        if (engine::Clock::RealNow() > last_victory + kPatience) {
            std::printf("Player %d is stuck on %s, battle %d: %s %s\n", seed,
                        game::StateManager::CurrentState().Name().data(), fight.battle, Beginner::Talk().c_str(),
                        Beginner::Lesson().c_str());
            return false;
        }
        player.Play();
        engine::Loop::Step();
        while (engine::HttpIsBusy()) std::this_thread::sleep_for(std::chrono::microseconds(20));
        if (IsFighting()) {
            const game::BattleTableEntry& battle = *game::BattleLoader::Instance()->BattleEntry;
            fight.battle = battle.PID;
            fight.chapter = battle.Chapter;
            fight.is_main = game::ExtensionMethods::IsMainNode(battle.BattleType);
            if (fight.seconds == 0)
                fight.was_won_before = game::DataLayer::Instance()->UserGameData->GetBattleProgressBit(
                    fight.battle, game::BattleTier::Normal, fight.is_main);
            fight.is_boss = fight.is_main && battle.BattleType != game::BattleType::Normal;
            fight.seconds += engine::Clock::Delta();
            NoteMove(fight, is_awaited);
        } else if (fight.seconds > 0 && !game::StateManager::IsState<game::State::Battle>()) {
            end();
        }
    }
    return true;
}

struct Child {
    pid_t process;
    std::string folder;
    size_t companion = 0;
};

Child Send(const Road& road, int seed) {
    Child child = {0, (std::filesystem::temp_directory_path() / "road-XXXXXX").string(), CompanionOf(seed)};
    if (!mkdtemp(child.folder.data())) return child;
    std::fflush(stdout);
    child.process = fork();
    if (child.process != 0) return child;
    FILE* notes = std::fopen((child.folder + "/fights").c_str(), "w");
    const bool has_arrived = Play(road, seed, child.folder + "/data", notes);
    std::fclose(notes);
    std::fflush(stdout);
    _exit(has_arrived ? 0 : 1);
}

std::vector<Fight> Await(const Child& child, const std::string& keep, int& stuck) {
    int status = 0;
    waitpid(child.process, &status, 0);
    stuck += status != 0;
    std::vector<Fight> fights(1000);
    FILE* notes = std::fopen((child.folder + "/fights").c_str(), "r");
    fights.resize(notes ? std::fread(fights.data(), sizeof(Fight), fights.size(), notes) : 0);
    if (notes) std::fclose(notes);
    std::error_code ignored;
    if (!keep.empty()) {
        const std::string kept = keep + "/" + kCompanions[child.companion];
        std::filesystem::remove_all(kept, ignored);
        std::filesystem::create_directories(keep, ignored);
        std::filesystem::copy(child.folder + "/data", kept, std::filesystem::copy_options::recursive, ignored);
    }
    std::filesystem::remove_all(child.folder, ignored);
    return fights;
}

// The fights of a chapter, without or with bosses.
struct Summary {
    int fights = 0, moves = 0, players = 0, won = 0, at_once = 0, by_third = 0, by_fifth = 0, blows = 0;
    double blow_sum = 0, greatest_blows = 0;  // of first tries

    void Add(const Fight& fight, int number) {
        ++fights;
        moves += fight.moves;
        won += fight.is_won;
        by_third += fight.is_won && number <= 3;
        by_fifth += fight.is_won && number <= 5;
        if (number > 1) return;
        ++players;
        at_once += fight.is_won;
        blows += fight.blows;
        blow_sum += fight.blow_sum;
        greatest_blows += fight.greatest_blow;
    }
    void Print(const char* what) const {
        if (players == 0) return;
        std::printf(
            "%s %3d%% at once, %3d%% by the third try, %3d%% by the fifth; %.1f moves, blows of %.1f, the "
            "greatest %.1f\n",
            what, 100 * at_once / players, 100 * by_third / players, 100 * by_fifth / players, double(moves) / fights,
            blow_sum / std::max(blows, 1), greatest_blows / players);
    }
};

}  // namespace

bool PlayRoad(const Road& road) {
    struct Tally {
        int fights = 0, players = 0, at_once = 0;
        double seconds = 0;
        int fights_with[std::size(kCompanions)] = {}, won_with[std::size(kCompanions)] = {};
        Fight has;  // of all who have won, added up
    };
    std::map<int, Tally> battles;
    std::map<int, std::array<Summary, 2>> chapters;
    int stuck = 0;
    const int at_a_time = std::max(1, int(std::thread::hardware_concurrency()));
    for (int first = 1; first <= road.players; first += at_a_time) {
        std::vector<Child> children;
        for (int seed = first; seed < std::min(first + at_a_time, road.players + 1); ++seed)
            children.push_back(Send(road, seed));
        for (const Child& child : children) {
            std::map<int, int> tries;
            for (const Fight& fight : Await(child, road.keep, stuck)) {
                Tally& tally = battles[fight.battle];
                ++tally.fights;
                ++tally.fights_with[child.companion];
                tally.won_with[child.companion] += fight.is_won;
                tally.seconds += fight.seconds;
                tally.players += fight.is_won;
                const int number = ++tries[fight.battle];
                tally.at_once += number == 1 && fight.is_won;
                if (fight.is_main) chapters[fight.chapter][fight.is_boss].Add(fight, number);
                if (!fight.is_won) continue;
                for (const auto member :
                     {&Fight::level, &Fight::coins, &Fight::gems, &Fight::keys, &Fight::creatures, &Fight::strength})
                    tally.has.*member += fight.*member;
            }
        }
    }
    for (const auto& [battle, tally] : battles) {
        std::printf("Battle %d, %.0f s: %d players win at once", battle, tally.seconds / tally.fights, tally.at_once);
        const int later = tally.players - tally.at_once;
        if (later > 0) std::printf(", %d after %.1f defeats", later, double(tally.fights - tally.players) / later);
        std::printf("; fights won with each companion");
        for (size_t i = 0; i < std::size(kCompanions); ++i)
            std::printf(" %d%%", 100 * tally.won_with[i] / std::max(tally.fights_with[i], 1));
        if (const int all = tally.players; all > 0)
            std::printf(" (level %d, %d creatures, strength %d, %d coins, %d gems, %d keys)", tally.has.level / all,
                        tally.has.creatures / all, tally.has.strength / all, tally.has.coins / all,
                        tally.has.gems / all, tally.has.keys / all);
        std::puts("");
    }
    for (const auto& [chapter, summaries] : chapters) {
        std::printf("Chapter %d:\n", chapter);
        summaries[0].Print("  battles");
        summaries[1].Print("  bosses ");
    }
    std::printf("%d players went to battle %d: %d got stuck\n", road.players, road.battles - 1, stuck);
    return stuck == 0;
}
