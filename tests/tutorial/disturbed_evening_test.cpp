// The first evening, disturbed at every sentence and in every step of every lesson: the player goes on where he was,
// and hears all that he has not heard yet.

#include <set>

#include "battle/battle_loader.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/ai_tag_team.h"
#include "combat/team/player_tag_team.h"
#include "core/input_gate.h"
#include "devtools/beginner.h"
#include "engine/platform/http.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "start/kernel.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "tutorial/tutorial_system.h"

namespace game {
namespace {

#if __has_feature(address_sanitizer)
constexpr int kMomentsToAKill = 5;  // minutes faster, as each start takes long then
#else
constexpr int kMomentsToAKill = 1;
#endif

// What is being said, and what the player is to do.
std::string Moment() {
    const std::string talk = Beginner::Talk();
    const Statement* sentence = talk.empty() ? nullptr : DialogueSystem::Instance()->CurrentStatement();
    const TutorialPhaseData* step = TutorialSystem::IsNull() ? nullptr : TutorialSystem::Instance()->CurrentPhase;
    return talk + " " + (sentence ? sentence->StringID : "") + " " + (step ? step->ID : "") +
           (step && step->Complete ? " done" : "");
}

int Wins() {
    int wins = 0;
    while (Beginner::HasWon(wins)) ++wins;
    return wins;
}

class DisturbedEveningTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        ASSERT_TRUE(Kernel::Boot());
    }

    // Who has lost practises for a while.
    bool PlayUntil(const std::function<bool()>& is_reached) {
        const auto plays = [&] {
            beginner_.Play();
            return is_reached();
        };
        return Run(plays) || Run(plays) || Run(plays);
    }

    // Up to the next victory, or to a moment that is new.
    void PlayOn() {
        const bool goes_on = PlayUntil([&] { return Wins() > wins_ || !seen_.contains(Moment()); });
        if (!goes_on) TakePicture("disturbed_stuck");
        ASSERT_TRUE(goes_on) << "after \"" << Moment() << "\" on " << StateManager::CurrentState().Name();
        ASSERT_GE(Wins(), wins_) << Moment();
        wins_ = Wins();
    }

    void PlayDisturbedBy(const std::function<void()>& disturb) {
        while (wins_ < 9) {
            PlayOn();
            if (HasFatalFailure()) return;
            if (!seen_.insert(Moment()).second) continue;
            disturb();
            if (HasFatalFailure()) return;
        }
    }

    static void StartAgain() {
        const int wins = Wins();
        engine::Loop::Restart();
        ASSERT_TRUE(Kernel::Boot());
        ASSERT_TRUE(Run([] { return DataLayer::UserDataInitialised; }));
        EXPECT_EQ(Wins(), wins);
    }

    static void ExpectAllIsLearned() {
        if (HasFatalFailure()) return;
        const UserData& user = *DataLayer::Instance()->UserGameData;
        for (const char* lesson : {"greeting", "first_argument", "who_are_you", "company", "packed", "first_special",
                                   "choose_house", "welcome_home", "three_of_you", "keys", "to_town"})
            EXPECT_TRUE(user.IsTutorialComplete(TutorialSystem::Instance()->Tutorials.at(lesson).Index)) << lesson;
    }

private:
    Beginner beginner_;
    std::set<std::string> seen_ = {"  "};
    int wins_ = 0;
};

}  // namespace

TEST_F(DisturbedEveningTest, WhoIsKilledGoesOnWhereHeWas) {
    int moment = 0;
    PlayDisturbedBy([&] {
        if (++moment % kMomentsToAKill == 0) StartAgain();
    });
    ExpectAllIsLearned();
}

// At the next start the map has something to say, too, and both wait until the picture of the start has gone.
TEST_F(DisturbedEveningTest, WhoLeavesBeforeHeHasAHouseIsAskedAgainAtOnce) {
    ASSERT_TRUE(PlayUntil([] { return Beginner::Talk() == "choose_house"; }));
    const int wins = Wins();
    StartAgain();
    DialogueSystem::Instance()->StartDialogue("shallows");
    const auto has_house = [] { return DataLayer::Instance()->UserGameData->faction != 0u; };
    EXPECT_TRUE(PlayUntil([&] { return has_house() || Wins() > wins; }));
    EXPECT_TRUE(has_house());
}

TEST_F(DisturbedEveningTest, WhoLeavesBeforeHeHasFedAnybodyIsToldAgain) {
    const auto is_to_feed = [] { return Beginner::Lesson() == "grown"; };
    ASSERT_TRUE(PlayUntil(is_to_feed));
    const int wins = Wins();
    StartAgain();
    EXPECT_TRUE(PlayUntil([&] { return is_to_feed() || Wins() > wins; }));
    EXPECT_TRUE(is_to_feed());
}

TEST_F(DisturbedEveningTest, WhoLeavesTheScreenIsToldAgain) {
    PlayDisturbedBy([] {
        const bool can_leave = !StateManager::IsState<State::Battle>() && EventSystemSingleton::PermitInput("Back");
        if (can_leave && !StateManager::IsChangingState()) StateManager::ChangeState<State::Map>();
    });
    ExpectAllIsLearned();
}

// And the next time he is told again.
TEST_F(DisturbedEveningTest, AMissingButtonHoldsNobody) {
    PlayDisturbedBy([] {
        const TutorialPhaseData* step = TutorialSystem::Instance()->CurrentPhase;
        const std::string name = step && !step->Complete ? step->InputAllowedObjectName : "";
        bool is_there = false;  // also on the other pages of the screen
        for (; engine::Object* button = engine::Object::Find(name); is_there = true) button->SetName("Gone");
        if (!is_there) return;
        EXPECT_TRUE(Run([] { return !TutorialSystem::Instance()->TutorialRunning(); })) << Moment();
        StartAgain();
    });
    ExpectAllIsLearned();
}

TEST_F(DisturbedEveningTest, WhoLosesIsToldAgain) {
    constexpr int kTough = 1'000'000;
    PlayDisturbedBy([] {
        TagTeamCombatSystem* fight = TagTeamCombatSystem::TypedInstance();
        if (!fight || !BattleLoader::Instance()->IsPostBattleInitialized || fight->TypedCombatFlow->IsOver) return;
        for (const auto& ours : fight->PlayerTeam->Combatants) ours->SetCurrentHealth(1);
        for (const auto& theirs : fight->OpponentTeam->Combatants) {
            theirs->SetHealthMax(kTough);
            theirs->SetCurrentHealth(kTough);
        }
    });
    ExpectAllIsLearned();
}

TEST_F(DisturbedEveningTest, WhoIsQuickerThanTheTalkFightsOn) {
    Beginner beginner;
    const auto comes_to = [&beginner](const char* step) {
        return Run([&beginner, step] {
            beginner.Play();
            return Beginner::Lesson() == step;
        });
    };
    ASSERT_TRUE(comes_to("first_drop"));
    ASSERT_TRUE(Run([] { return engine::Finger::Tap("Column5"); }));
    ASSERT_TRUE(Run([] { return Beginner::Lesson() == "second_lift"; }));
    for (int tap = 0; Beginner::Lesson() != "third_move" && !HasFailure(); ++tap) {
        engine::Finger::Tap("Column" + std::to_string(1 + tap % 7));
        engine::Loop::RunFrames(3);
        EXPECT_TRUE(EventSystemSingleton::PermitInput("Column1"));
    }
}

// He taps the chest in the moment it has landed, before anybody could point at it.
TEST_F(DisturbedEveningTest, WhoIsQuickerThanTheFerrymanGetsToTheMap) {
    Beginner player;
    EXPECT_TRUE(Run([&] {
        engine::Finger::Tap("OpenChestButton");
        player.Play();
        return Wins() == 1 && StateManager::IsState<State::Map>();
    }));
}

// Somebody who reads slowly has it before him for as long as he likes.
TEST_F(DisturbedEveningTest, TheWordOnTheFirstChestStaysUntilThatIsEmpty) {
    ASSERT_TRUE(PlayUntil([] { return Beginner::Talk() == "first_chest"; }));
    const auto reads = [] {
        const Statement* words = DialogueSystem::Instance()->CurrentStatement();
        return words && words->StatementBox && words->StatementBox->IsShown();
    };
    ASSERT_TRUE(Run([&] {
        if (!engine::Object::Find("OpenChestButton")) engine::Finger::Tap("Onwards");
        return reads();
    }));
    engine::Loop::RunFrames(15 * 60);
    EXPECT_TRUE(reads());
    TakePicture("first_chest");
    double emptied = 0;
    ASSERT_TRUE(PlayUntil([&] {
        if (emptied == 0 && TagTeamCombatSystem::TypedInstance()->IsResultSeen) emptied = engine::Clock::RealNow();
        return StateManager::NextState() == State::Map();
    }));
    EXPECT_LT(engine::Clock::RealNow() - emptied, 1) << "nobody is held up by it";
}

// Soon after the first or late, and on whatever lies there by then. As in the window, a very quick one is for the same
// button.
TEST_F(DisturbedEveningTest, WhoTapsEverythingTwiceGetsOnAsWell) {
    constexpr int kFramesBetween[] = {2, 7, 15, 30, 50};
    engine::Input::double_tap_time = 0.4;
    Beginner player;
    engine::Vec2 place;
    size_t taps = 0;
    int due = -1;  // frames until the second one
    bool is_second = false;
    const auto plays_on = [&] {
        player.Play();
        if (engine::Input::IsPointerDown()) {
            place = engine::Input::PointerPosition();
            due = is_second ? -1 : kFramesBetween[++taps % std::size(kFramesBetween)];
            is_second = false;
        } else if (due > 0 && --due == 0) {
            engine::Input::Press(place);
            engine::Input::Release(place);
            is_second = true;
        }
        return Wins() > 8;
    };
    EXPECT_TRUE(Run(plays_on) || Run(plays_on) || Run(plays_on)) << Moment();
    ExpectAllIsLearned();
    engine::Input::double_tap_time = 0;
}

// It closes or leaves what lies there, or asks whether he wants to go home.
TEST_F(DisturbedEveningTest, WhoPressesEscapeAllTheTimeGetsOnAsWell) {
    const auto escape = [] {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        engine::Loop::RunFrames(30);
    };
    PlayDisturbedBy([&] {
        escape();
        if (engine::Object::Find("Leaving")) escape();
    });
    ExpectAllIsLearned();
}

// Longer than anybody waits for an answer.
TEST_F(DisturbedEveningTest, WithoutAConnectionNothingIsLost) {
    PlayDisturbedBy([] {
        engine::SetNetworkReachable(false);
        const double back = engine::Clock::RealNow() + 40;
        EXPECT_TRUE(Run([back] { return engine::Clock::RealNow() > back; }));
        engine::SetNetworkReachable(true);
    });
    ExpectAllIsLearned();
}

}  // namespace game
