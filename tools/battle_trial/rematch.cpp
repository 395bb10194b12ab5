#include "rematch.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <memory>
#include <vector>

#include "bare_hand.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/util/extension_methods.h"
#include "devtools/bare_battle.h"
#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "fight_watch.h"

using game::BareBattle;
using game::Hand;

namespace {

constexpr double kFrame = 1.0 / 10;
constexpr double kLongest = 1800;  // seconds of play

struct Try {
    int tier = 0, battle = 0;
    std::vector<BareBattle::Creature> team;
};

std::vector<Try> ReadTries(const std::string& path) {
    std::vector<Try> tries;
    FILE* file = std::fopen(path.c_str(), "r");
    if (!file) return tries;
    for (char line[400]; std::fgets(line, sizeof line, file);) {
        Try one;
        int number = 0;
        std::array<int, 9> who = {};
        if (std::sscanf(line, "%d %d %*d %*d %*d %d %*d %*d %*d %*d %*d %*f %*f %*f %d %d %d %d %d %d %d %d %d",
                        &one.tier, &one.battle, &number, &who[0], &who[1], &who[2], &who[3], &who[4], &who[5], &who[6],
                        &who[7], &who[8]) != 12 ||
            number != 1)
            continue;
        for (size_t i = 0; i < who.size(); i += 3)
            if (who[i + 1] > 0) one.team.push_back({unsigned(who[i]), who[i + 1], game::MonsterGrade(who[i + 2])});
        tries.push_back(std::move(one));
    }
    std::fclose(file);
    return tries;
}

// While it lives, all enemies of the battle have so many levels more.
class StrongerEnemies {
public:
    StrongerEnemies(int battle, int levels)
        : battle_(std::const_pointer_cast<game::BattleTableEntry>(
              std::shared_ptr<const game::BattleTableEntry>(game::BattlesDataTable::Instance()->GetEntry(battle)))),
          before_(battle_->Rounds) {
        for (game::BattleTableRoundEntry& round : battle_->Rounds)
            for (auto& enemies : round.MonstersInternal)
                for (auto& enemy : enemies) enemy.Level = std::max(1, enemy.Level + levels);
    }
    ~StrongerEnemies() { battle_->Rounds = before_; }
    StrongerEnemies(const StrongerEnemies&) = delete;

private:
    std::shared_ptr<game::BattleTableEntry> battle_;
    std::vector<game::BattleTableRoundEntry> before_;
};

// Another species each time.
unsigned NextHelper() {
    static size_t last = 0;
    std::vector<unsigned> species;
    for (const auto& [pid, creature] : game::ContentLayer::GetTableContents<game::ContentMonsterData>())
        species.push_back(pid);
    return species[++last % species.size()];
}

struct Sum {
    int fights = 0, won = 0, moves = 0;
    FightWatch::Tally means;
};

bool IsWon(const Try& one, const Rematch& rematch, Sum& sum) {
    const Hand hand = rematch.hand;
    BareBattle battle({.pid = one.battle,
                       .tier = game::BattleTier(one.tier),
                       .creatures = one.team,
                       .has_leader = rematch.without != "Leader",
                       .helper = rematch.has_helper ? NextHelper() : 0,
                       .plays_itself = hand == Hand::Auto});
    BareHand player(hand, rematch.without != "Special", rematch.without != "Change");
    FightWatch watch;
    for (double seconds = 0; battle.Goes() && seconds < kLongest; seconds += kFrame) {
        if (hand != Hand::Auto) player.Play();
        engine::Loop::Step(kFrame);
        watch.Look();
    }
    const bool is_won = battle.Result() == BareBattle::Outcome::Won;
    ++sum.fights;
    sum.won += is_won;
    sum.moves += battle.Turns();
    sum.means.Add(watch.Counts());
    return is_won;
}

// The row of the sums that the battle belongs to.
std::string KindOf(int tier, int battle) {
    constexpr const char* kRoads[] = {"", ", hard", ", extreme"};
    const auto type = game::BattlesDataTable::Instance()->GetEntry(battle)->BattleType;
    const bool is_main = game::ExtensionMethods::IsMainNode(type);
    return (!is_main                           ? "Beside the way"
            : type == game::BattleType::Normal ? "Battles"
                                               : "Bosses") +
           std::string(kRoads[tier]);
}

}  // namespace

void PlayAgain(const Rematch& rematch) {
    std::map<std::pair<int, int>, std::vector<Try>> battles;
    for (Try& one : ReadTries(rematch.table)) battles[{one.tier, one.battle}].push_back(std::move(one));
    engine::SetLogLevel(engine::LogLevel::Error);
    if (rematch.without == "Elements")
        for (auto& factors : game::Global::CConfig->ElementRelationshipModifers) factors.fill(1);
    FILE* result = rematch.result.empty() ? stdout : std::fopen(rematch.result.c_str(), "w");
    if (!result) return;
    std::map<std::string, std::map<int, Sum>> sums;
    for (const auto& [place, tries] : battles) {
        for (int levels = rematch.lowest; levels <= rematch.highest; ++levels) {
            const StrongerEnemies stronger(place.second, levels);
            Sum& sum = sums[KindOf(place.first, place.second)][levels];
            const int moves = sum.moves;
            const auto won = std::ranges::count_if(tries, [&](const Try& one) { return IsWon(one, rematch, sum); });
            std::fprintf(result, "%d %d %+d %d %zu %d\n", place.first, place.second, levels, int(won), tries.size(),
                         sum.moves - moves);
        }
        std::fflush(result);
    }
    if (result != stdout) std::fclose(result);
    for (const auto& [kind, by_levels] : sums)
        for (const auto& [levels, sum] : by_levels) {
            std::printf("%s, %+d levels: %d of %d won, %.1f moves; ", kind.c_str(), levels, sum.won, sum.fights,
                        double(sum.moves) / sum.fights);
            sum.means.Print();
        }
}
