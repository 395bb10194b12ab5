/*
 * Plays the game from its start into the arena, to an opponent, through a battle and to the
 * result. Most steps press a button or change a state and then run frames until the next screen is
 * ready. They build on each other: FindOpponent needs EnterArena, BeginBattle needs an opponent,
 * and Win and GiveUp need a running battle, whereas EndFight reports a result without one. A
 * failed ASSERT_TRUE leaves just the helper that contains it, so the calling test goes on with the
 * failure recorded.
 */
#pragma once
// Fixture for tests of the arena: the whole game, with an experienced player.

#include "arena/arena_view.h"
#include "arena/battle_vs_screen.h"
#include "arena/pvp_arena_system.h"
#include "arena/pvp_post_battle_screen.h"
#include "arena/pvp_team_combat_system.h"
#include "battle/pvp_battle_loader.h"
#include "board/core/collection_system_base.h"
#include "content/types/states.h"
#include "data/layer/pvp_battle_data.h"
#include "data/records/user_pvp_data.h"
#include "data/storage/remote_data_saver.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"

namespace game {

class ArenaGameTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Set after the base's SetUp and before the game starts, so a test can still replace or
        // change the player until it calls EnterArena.
        player = TestPlayer::Experienced();
    }

    // These look up the object on each call, so a test that restarts the game doesn't hold on to
    // old records. They need a started game.
    static UserPvPData& Profile() { return *DataLayer::Instance()->PvPData; }
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static ArenaView& Arena() { return *PvPArenaSystem::Instance()->ArenaView; }
    static BattleVsScreen& Versus() { return *Arena().BattleVsScreen; }
    static bool IsFree() { return !StateManager::IsChangingState() && !ServerWait::Showing(); }
    static bool IsInArena() { return StateManager::IsState<State::PvPArena>() && IsFree(); }

    // The trophies must be set before StartGame. The default day is the third of the first season,
    // which begins on 4 January 2027.
    void EnterArena(int trophies, engine::DateTime day = engine::DateTime::From(2027, 1, 6, 10)) {
        player.trophies = trophies;
        StartGame();
        AdvanceTo(day);
        Open<State::PvPArena>();
        ASSERT_TRUE(RunUntil(&IsInArena));
    }
    static void FindOpponent() {
        Press("Search");
        ASSERT_TRUE(RunUntil([] { return Versus().IsActive() && IsFree(); }));
    }
    static void BeginBattle() {
        Press("Go");
        // IsNull is asked before Instance, because the loader may not exist yet while the state
        // changes.
        ASSERT_TRUE(RunUntil([] {
            return StateManager::IsState<State::BattlePvP>() && IsFree() && !PvPBattleLoader::IsNull() &&
                   PvPBattleLoader::Instance()->IsPostBattleInitialized;
        }));
        engine::Loop::RunFrames(10);
    }
    static PvPTeamCombatSystem& Fight() { return *PvPTeamCombatSystem::TypedInstance(); }
    static bool IsResultShown() { return Fight().PostBattleScreen->Root->ActiveSelf(); }
    static void Win() {
        WinRounds();
        RunUntilCalm();
    }
    // Two victories decide a battle of three rounds. With one round, the result appears after the
    // first and ends the loop.
    static void WinRounds() {
        for (int round = 0; round < 2 && !IsResultShown(); ++round) {
            const int index = Fight().CurrentRoundIndex;
            for (const auto& enemy : Fight().RightTeam()->Combatants) enemy->SetCurrentHealth(0);
            // Setting the health to 0 isn't enough: the fight must process it before the round can
            // end.
            Fight().ForceProcess();
            // If the player's own creature has just been defeated, the fight waits until another one is called in.
            ASSERT_TRUE(RunUntil([&] {
                // The second button is tried only if the first can't be tapped.
                if (Fight().LeftTeam()->CurrentCombatant->IsKnockedOut())
                    engine::Finger::Tap("LeftTabButton0") || engine::Finger::Tap("LeftTabButton1");
                else if (!CollectionSystemBase::IsNull() &&
                         CollectionSystemBase::Instance()->InputController->IsEnabled())
                    Fight().ForceProcess();
                return IsResultShown() || Fight().CurrentRoundIndex > index;
            }));
            // Gives the next round time to set up its teams before their health is changed.
            if (!IsResultShown()) engine::Loop::RunFrames(200);
        }
        ASSERT_TRUE(RunUntil(&IsResultShown));
    }
    // Reports the result of a battle that wasn't fought.
    static void EndFight(bool wins) {
        // A result screen of its own receives the report. It is destroyed afterwards, so it can't
        // react to the next one.
        auto* result = engine::Object::Create("Result", *engine::Scene::Boot())->Add<PvPPostBattleScreen>();
        // The bool becomes a count of rounds: a victory is reported as 1 to 0, a defeat as 0 to 1.
        MPvPBattleResult::CMsg report{.GlobalSeasonDay = DataLayer::Instance()->GlobalSeasonLeaderboardData->Day,
                                      .BattleResult = {.PlayerWinRounds = wins, .OpponentWinRounds = !wins}};
        report.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(report));
        ASSERT_TRUE(RunUntil([&] { return result->MBattleResultReceived; }));
        result->GetObject()->Destroy();
    }
    static void GiveUp() {
        Fight().EndBattle();
        ASSERT_TRUE(RunUntil(&IsResultShown));
        RunUntilCalm();
    }

    // Loads the record from the remote storage instead of the client's memory. A failed wait is
    // recorded with EXPECT_TRUE, because ASSERT_TRUE can't be used in a function that returns a
    // value.
    template <class T>
    static std::shared_ptr<T> InCloud() {
        auto loading = RemoteDataSaver::Instance()->LoadData<T>();
        EXPECT_TRUE(RunUntil([&] { return loading.IsDone(); }));
        return loading.Result();
    }
};

}  // namespace game
