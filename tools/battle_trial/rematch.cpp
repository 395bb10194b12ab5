#include "rematch.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <memory>
#include <vector>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "devtools/bare_battle.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"

using game::BareBattle;
using game::Hand;

namespace {

constexpr double kFrame = 1.0 / 10;
constexpr double kLongest = 1800;  // seconds of play
constexpr float kPoorMove = 2;     // a special does more

// Plays the board as a Beginner does, without buttons.
class Player {
public:
    explicit Player(Hand hand) : hand_(hand) {}

    void Play() {
        const game::CombatSystemBase* fight = game::CombatSystemBase::Existing();
        game::TagTeamCombatFlow* flow = fight ? fight->TypedCombatFlow.Get() : nullptr;
        const game::DropCollectionSystem* board = game::DropCollectionSystem::TypedInstance();
        if (!flow || flow->IsOver || !board || !flow->PlayerTeam || !flow->PlayerTeam->CurrentCombatant) return;
        if (flow->PlayerTeam->CurrentCombatant->IsKnockedOut()) {
            if (!flow->PlayerTeam->IsSwitching()) SendAnother(*flow->PlayerTeam);
        } else if (board->Controller()->IsEnabled() && flow->WaitForPlayerCollectionProcess && board->IsAtRest() &&
                   !board->GameBoardInstance->IsPickingUp() && !board->GameBoardInstance->IsInTransition()) {
            Move(*flow->PlayerTeam, *board);
        }
    }

private:
    void SendAnother(game::TagTeam& team) {
        game::CombatantBase* next = hand_ == Hand::Thinking ? game::FindBetterFighter() : nullptr;
        const auto stands = std::ranges::find_if(
            team.Combatants, [](const auto& one) { return one && !one->IsKnockedOut() && !one->IsGoingKO; });
        if (!next && stands != team.Combatants.end()) next = stands->Get();
        if (next) team.TagMember(next, false);
    }

    void Move(game::TagTeam& team, const game::DropCollectionSystem& board) {
        const int held = board.Controller()->BankedItems;
        if (held == 0) {
            move_ = {};
            if (hand_ == Hand::Thinking && !has_changed_) {
                if (game::CombatantBase* better = game::FindBetterFighter()) {
                    has_changed_ = true;
                    return team.TagMember(better, false);
                }
            }
            if (hand_ == Hand::Simple) move_ = game::FindFirstMatch();
            if (hand_ == Hand::Thinking) move_ = game::FindBestMove();
            game::CombatSystemBase& fight = *game::CombatSystemBase::Instance();
            const bool is_ready =
                fight.TypedCombatFlow->ProtagonistSpecialActivated || team.CurrentCombatant->SpecialIsReady();
            if (is_ready && (hand_ != Hand::Thinking || move_.worth < kPoorMove)) {
                has_changed_ = false;
                return fight.SpecialActivated();
            }
        }
        const game::DropGameBoard& columns = *board.GameBoardInstance;
        int column = move_.columns[size_t(std::min(held, 2))];
        if (column < 0 || (held == 2 && !columns.Columns[size_t(column)]->CanReceiveItems()))
            column = engine::RandomInt(0, int(columns.Columns.size()));
        if (held == 2) has_changed_ = false;
        game::DropColumnContainer* target = columns.Columns[size_t(column)];
        board.Controller()->OnContainerTapped(target, {target});
    }

    Hand hand_;
    game::BoardMove move_;
    bool has_changed_ = false;  // in this turn
};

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

bool IsWon(const Try& one, Hand hand) {
    BareBattle battle({.pid = one.battle,
                       .tier = game::BattleTier(one.tier),
                       .creatures = one.team,
                       .plays_itself = hand == Hand::Auto});
    Player player(hand);
    for (double seconds = 0; battle.Goes() && seconds < kLongest; seconds += kFrame) {
        if (hand != Hand::Auto) player.Play();
        engine::Loop::Step(kFrame);
    }
    return battle.Result() == BareBattle::Outcome::Won;
}

}  // namespace

void PlayAgain(const Rematch& rematch) {
    std::map<std::pair<int, int>, std::vector<Try>> battles;
    for (Try& one : ReadTries(rematch.table)) battles[{one.tier, one.battle}].push_back(std::move(one));
    engine::SetLogLevel(engine::LogLevel::Error);
    FILE* result = rematch.result.empty() ? stdout : std::fopen(rematch.result.c_str(), "w");
    if (!result) return;
    for (const auto& [place, tries] : battles) {
        for (int levels = rematch.lowest; levels <= rematch.highest; ++levels) {
            const StrongerEnemies stronger(place.second, levels);
            const auto won = std::ranges::count_if(tries, [&](const Try& one) { return IsWon(one, rematch.hand); });
            std::fprintf(result, "%d %d %+d %d %zu\n", place.first, place.second, levels, int(won), tries.size());
        }
        std::fflush(result);
    }
    if (result != stdout) std::fclose(result);
}
