// How long players wait for their next move, against enemies with different ways of fighting.

#include <thread>

#include "battle/battle_loader.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "devtools/standalone_battle.h"
#include "devtools/turn_watch.h"
#include "engine/anim/animated.h"
#include "engine/base/random.h"
#include "engine/draw/paint_queue.h"
#include "engine/platform/http.h"
#include "game_test.h"

namespace game {
namespace {

class TurnLengthTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        const engine::TaskHandle loading =
            BattleLoader::Instance()->Start(StandaloneBattle::LoadContent(StandaloneBattle::Look::Full));
        ASSERT_TRUE(RunUntil([&] { return !loading; }));
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    }

    // Adds the turns of a battle's first minute to `turns`. The player's creatures have the highest level of the first
    // round's enemies.
    static void Watch(int pid, std::vector<TurnWatch::Turn>& turns) {
        int level = 0;
        for (const auto& enemy : BattlesDataTable::Instance()->GetEntry(pid)->Rounds.front().MonstersInternal[0])
            level = std::max(level, enemy.Level);
        engine::SeedSharedRandom(unsigned(pid));
        StandaloneBattle battle({.pid = pid, .monsters = {{1, level}, {9, level}, {5, level}}});
        TurnWatch watch;
        const double end = engine::Clock::RealNow() + 60;
        while (battle.Advance() && engine::Clock::RealNow() < end) {
            engine::Loop::Step(1 / 60.0);  // as in the game, because some things take a fixed number of frames
            while (engine::HttpIsBusy() || engine::PaintQueue::Unfinished() > 0) std::this_thread::yield();
            watch.Look();
        }
        turns.insert(turns.end(), watch.Turns().begin(), watch.Turns().end());
    }
};

}  // namespace

TEST_F(TurnLengthTest, PlayersDontWaitLongForTheirNextMove) {
    constexpr int kBattles = 3;  // for each way of fighting, with consecutive ids
    for (const auto& [habit, first] : {std::pair("hurt enemies are replaced", 9),
                                       {"rocks lie on the board", 20},
                                       {"enemies play on the board", 30},
                                       {"enemies tag by element", 45},
                                       {"enemies play for healing blocks", 58},
                                       {"enemies play on the board and tag", 73}}) {
        SCOPED_TRACE(habit);
        std::vector<TurnWatch::Turn> turns;
        for (int pid = first; pid < first + kBattles; ++pid) Watch(pid, turns);
        int enemy_turns = 0;
        for (const TurnWatch::Turn& turn : turns) {
            enemy_turns += turn.is_enemys;
            const bool is_plain = !turn.has_special && !turn.has_change && turn.cascade < 2;
            const double round_change = turn.has_new_round ? 5 : 0;  // the enemy then begins the round
            EXPECT_LT(turn.seconds, round_change + (is_plain ? 5.5 : 6.5)) << turn.Timeline();
        }
        EXPECT_GT(enemy_turns, 3);
    }
}

}  // namespace game
