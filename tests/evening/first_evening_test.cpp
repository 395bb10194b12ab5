// A new player's first evening, from the first sentence to the tenth battle, with the content that ships. The player
// taps whatever the game points at, and the game is killed twice on the way. With PICTURES=/tmp, saves a picture of
// every moment.

#include <set>

#include "content/types/states.h"
#include "content/util/time_text.h"
#include "devtools/beginner_bot.h"
#include "game_test.h"
#include "navigation/busy.h"
#include "start/kernel.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "tutorial/tutorial_system.h"

namespace game {
namespace {

// Lets the bot play and records what has been on screen. The record belongs to the fixture, not to
// the game, so it survives KillAndStartAgain: HasHeard also knows what was said before a restart.
class FirstEveningTest : public GameTest {
protected:
    // The condition is checked before the bot acts, so the awaited moment is still on screen,
    // untouched, when this returns, and the next call continues from there. Words and pictures are
    // also taken before the bot's turn, because its tap may end the moment.
    void PlayUntil(const std::string& event, const std::function<bool()>& condition) {
        const bool has_come = RunUntil([&] {
            if (condition()) return true;
            Listen();
            if (IsNewMoment()) TakePicture("evening_" + std::to_string(seen_.size()) + "_" + moment_);
            beginner_.Play();
            return false;
        });
        if (!has_come) TakePicture("evening_stuck");
        // A failed ASSERT leaves only this function. The test that called it goes on with its next
        // line.
        ASSERT_TRUE(has_come) << event << " never comes. Last: " << BeginnerBot::Dialogue() << " "
                              << BeginnerBot::Tutorial() << " on " << StateManager::CurrentState().Name();
    }

    bool HasHeard(const std::string& words) const { return heard_.contains(words); }

private:
    // Collects the words as the player reads them, not their ids. There may be no conversation, no
    // current statement or no box for it yet; such frames are skipped. The set absorbs the
    // repetitions from frame to frame.
    void Listen() {
        const Statement* line =
            BeginnerBot::Dialogue().empty() ? nullptr : DialogueSystem::Instance()->CurrentStatement();
        if (!line || !line->StatementBox) return;
        heard_.insert(line->StatementBox->TextComponent->Content());
    }

    // Returns true once for each moment of a conversation or lesson, after it has been on screen for a while.
    bool IsNewMoment() {
        const double now = engine::Clock::RealNow();
        const std::string moment = BeginnerBot::Dialogue() + "_" + BeginnerBot::Tutorial();
        // The clock starts again when the moment changes, and keeps doing so during a change of
        // screens. A moment that begins at 10.0 yields false at 10.3, true at 10.5 and false from
        // then on. The time must be tested before insert: otherwise the moment would count as seen
        // at once, and no picture would be taken.
        if (moment != moment_ || StateManager::IsChangingState()) since_ = now;
        moment_ = moment;
        return now - since_ > 0.4 && seen_.insert(moment).second;
    }

    BeginnerBot beginner_;
    std::set<std::string> seen_;
    std::set<std::string> heard_;
    std::string moment_;
    double since_ = 0;
};

// Whatever the game still knows after this must have been saved before.
void KillAndStartAgain() {
    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
}

}  // namespace

TEST_F(FirstEveningTest, LessonsLeadANewPlayerToTheTenthBattle) {
    ASSERT_TRUE(Kernel::Boot());
    PlayUntil("the question who the player is", [] { return BeginnerBot::Dialogue() == "who_are_you"; });
    EXPECT_TRUE(BeginnerBot::HasWon(0));
    EXPECT_TRUE(HasHeard("Three of a kind, across or down: that's an argument. Blocks at the very top hit the snail."))
        << "the line is also shown to a fast player";

    KillAndStartAgain();
    // The question was still unanswered when the game was killed, so it must be asked again
    // instead of being skipped.
    PlayUntil("the same question", [] { return BeginnerBot::Dialogue() == "who_are_you"; });
    EXPECT_TRUE(BeginnerBot::HasWon(0)) << "the progress was saved";

    PlayUntil("the first special", [] { return BeginnerBot::Tutorial() == "special_used"; });
    EXPECT_EQ(DataLayer::Instance()->UserGameData->UserTeamData.GetTeamMembers(0).size(), 2) << "the snail has joined";

    PlayUntil("the choice of a house", [] { return BeginnerBot::Tutorial() == "house_chosen"; });
    EXPECT_TRUE(BeginnerBot::HasWon(2));
    PlayUntil("the town", [] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); });
    EXPECT_TRUE(BeginnerBot::HasWon(5));

    KillAndStartAgain();
    // Battles are counted from 0, so the tenth has the number 9. Number 5 was won before the
    // restart.
    for (int battle = 6; battle <= 9; ++battle)
        PlayUntil("victory " + std::to_string(battle), [battle] { return BeginnerBot::HasWon(battle); });
    const UserData& user = *DataLayer::Instance()->UserGameData;
    EXPECT_EQ(user.gender, Gender::Female);
    EXPECT_EQ(user.faction, 1126841000u);
    const std::vector<int>& team = user.UserTeamData.GetCurrentTeamData()->Members;
    EXPECT_EQ(std::ranges::find(team, -1), team.end()) << "the team is complete";
    for (const char* tutorial : {"greeting", "first_argument", "who_are_you", "company", "packed", "first_special",
                                 "choose_house", "welcome_home", "three_of_you", "keys", "presents", "to_town",
                                 "ferry_is_in", "one_ticket", "looking_for_the_hour", "which_hour"})
        EXPECT_TRUE(user.IsTutorialComplete(TutorialSystem::Instance()->Tutorials.at(tutorial).Index)) << tutorial;

    // The screen shows what the player has, and the server agrees.
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    // The purse is captured by reference, so the amount on screen is compared with the current one
    // in every frame. The test goes on only when the display has caught up and no conversation can
    // change anything further.
    PlayUntil("the map, when all has been said and counted", [&purse] {
        return StateManager::IsState<State::Map>() && !StateManager::IsChangingState() &&
               !IsDialogueOrTutorialRunning() &&
               TextOf("Coins") == UtilityMethods::LocaliseNumberSeperators(purse.SoftCurrency);
    });
    ExpectServerInSync();
    EXPECT_EQ(TextOf("Gems"), std::to_string(purse.HardCurrency));
    EXPECT_EQ(TextOf("Level"), std::to_string(user.lvl));
}

TEST_F(FirstEveningTest, FirstVisitToTheHatcheriesGivesACreature) {
    for (int battle = 0; battle <= 8; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    // These lessons are marked as not yet taken, so that they can run when the screen opens. Like
    // the victories, this must be in the records before the game starts.
    for (const int tutorial : {20, 21, 22}) player.user->SetTutorialIncomplete(tutorial);
    player.AddMonster(1);
    StartGame();
    Open<State::Gacha>();
    PlayUntil("the new creature", [] { return DataLayer::Instance()->PlayerMonsterInitData.Count() == 2; });
    PlayUntil("a change of subject", [] { return BeginnerBot::Dialogue() == "which_hour"; });
}

}  // namespace game
