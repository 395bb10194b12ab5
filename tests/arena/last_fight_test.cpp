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
    // Waits for the message with this title, and returns what it says.
    static std::string WaitForMessage(const std::string& title) {
        const engine::Object* banner = InformationPopUp::Instance()->GetObject();
        EXPECT_TRUE(RunUntil([&] { return banner->Part<engine::Text>("Group/Root/Title").Content() == title; }));
        return banner->Part<engine::Text>("Group/Root/Message").Content();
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
        if (start == 0) {
            const std::string words = WaitForMessage("It counts after all");
            EXPECT_TRUE(words.ends_with(" +" + std::to_string(Profile().Trophies - trophies))) << words;
        }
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
    const std::string words = WaitForMessage("You got up early");
    EXPECT_TRUE(words.starts_with(std::to_string(at_stake) + " ")) << words;
    RunUntilCalm();
    TakePicture("got_up");
    ExpectServerInSync("after leaving");
}

}  // namespace game
