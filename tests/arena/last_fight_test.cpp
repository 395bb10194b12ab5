// Battles in the arena when the game ends before their result has arrived.

#include "arena/arena_game_test.h"
#include "data/layer/kept_fight.h"
#include "engine/platform/http.h"
#include "ui/popups/information_pop_up.h"

namespace game {

class LastFightTest : public ArenaGameTest {
protected:
    void BeginFight() {
        EnterArena(450);
        FindOpponent();
        BeginBattle();
    }
    // Restarts without leaving the battle first.
    static void StartAgain() {
        engine::SetNetworkReachable(true);
        Restart();
    }
    static bool IsMessageShown(const std::string& title) {
        const engine::Object* banner = InformationPopUp::Instance()->GetObject();
        return RunUntil([&] { return banner->Part<engine::Text>("Group/Root/Title").Content() == title; });
    }
};

TEST_F(LastFightTest, AVictoryWithoutAConnectionStillCounts) {
    BeginFight();
    const int trophies = Profile().Trophies, coins = Purse().SoftCurrency;
    engine::SetNetworkReachable(false);
    for (const auto& enemy : Fight().RightTeam()->Combatants) enemy->SetCurrentHealth(0);
    Fight().ForceProcess();
    ASSERT_TRUE(RunUntil([] { return Fight().BattleResult.IsPlayerWon(); }));
    engine::Loop::RunFrames(200);
    for (int start = 0; start < 2; ++start) {  // the second start must not count the victory again
        StartAgain();
        ASSERT_TRUE(RunUntil([&] { return Profile().Trophies > trophies; }));
        if (start == 0) EXPECT_TRUE(IsMessageShown("It counts after all"));
        engine::Loop::RunFrames(30);
        TakePicture("counts_" + std::to_string(start));
        EXPECT_LE(Profile().Trophies, trophies + 50);
        EXPECT_EQ(Profile().TotalBattlePlayedToday, 1);
        EXPECT_GT(Purse().SoftCurrency, coins);
        ExpectServerInSync("after start " + std::to_string(start));
    }
}

// The game can also end after the server has stored the result, but before its reply has arrived.
TEST_F(LastFightTest, AResultThatTheServerHasStoredNeverCountsAgain) {
    EnterArena(450);
    MPvPBattleResult::CMsg report;
    report.UserID = OrvaneAccounts::UserID();
    KeptFight::Keep(report);
    EXPECT_TRUE(KeptFight::Find(Profile()));
    Profile().Trophies = 475;
    EXPECT_FALSE(KeptFight::Find(Profile()));
    Profile().Trophies = 450;
    EXPECT_FALSE(KeptFight::Find(Profile()))
        << "the stored report must be deleted, because a later defeat can lead back to the same trophies";
}

TEST_F(LastFightTest, APlayerWhoLeftABattleIsToldWhatItCost) {
    BeginFight();
    const int trophies = Profile().Trophies, at_stake = -Profile().TrophyToLoseIfClose;
    ASSERT_GT(at_stake, 0);
    StartAgain();
    EXPECT_EQ(Profile().Trophies, trophies - at_stake);
    EXPECT_TRUE(IsMessageShown("You got up early"));
    engine::Loop::RunFrames(30);
    TakePicture("got_up");
    ExpectServerInSync("after leaving");
}

}  // namespace game
