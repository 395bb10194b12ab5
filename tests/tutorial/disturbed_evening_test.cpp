// The first evening of a new player, disturbed at every statement and in every phase of every tutorial: the player must
// be able to continue where they were, and must still get all tutorials that they haven't completed yet.

#include <set>

#include "battle/battle_loader.h"
#include "combat/system/tag_team_combat_system.h"
#include "core/input_gate.h"
#include "devtools/beginner_bot.h"
#include "engine/platform/http.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "start/kernel.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/tutorial_system.h"

namespace game {
namespace {

#if __has_feature(address_sanitizer)
constexpr int kMomentsPerKill = 5;  // saves minutes, because each start of the game takes long with this sanitizer
#else
constexpr int kMomentsPerKill = 1;
#endif

// Describes what is being said, and what the player is asked to do.
std::string Moment() {
    const std::string dialogue = BeginnerBot::Dialogue();
    const Statement* sentence = dialogue.empty() ? nullptr : DialogueSystem::Instance()->CurrentStatement();
    const TutorialPhaseData* step = TutorialSystem::IsNull() ? nullptr : TutorialSystem::Instance()->CurrentPhase;
    return dialogue + " " + (sentence ? sentence->StringID : "") + " " + (step ? step->ID : "") +
           (step && step->Complete ? " done" : "");
}

int Wins() {
    int wins = 0;
    while (BeginnerBot::HasWon(wins)) ++wins;
    return wins;
}

class DisturbedEveningTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        ASSERT_TRUE(Kernel::Boot());
    }

    // After a defeat, the player practises first, which can take longer than one RunUntil().
    bool PlayUntil(const std::function<bool()>& is_reached) {
        const auto plays = [&] {
            beginner_.Play();
            return is_reached();
        };
        return RunUntil(plays) || RunUntil(plays) || RunUntil(plays);
    }

    // Plays until the next victory, or until a moment that hasn't been disturbed yet.
    void PlayOn() {
        const bool makes_progress = PlayUntil([&] { return Wins() > wins_ || !seen_.contains(Moment()); });
        if (!makes_progress) TakePicture("disturbed_stuck");
        ASSERT_TRUE(makes_progress) << "the game makes no progress after \"" << Moment() << "\" on "
                                    << StateManager::CurrentState().Name();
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
        ASSERT_TRUE(RunUntil([] { return DataLayer::UserDataInitialised; }));
        EXPECT_EQ(Wins(), wins);
    }

    static void ExpectAllIsLearned() {
        if (HasFatalFailure()) return;
        const UserData& user = *DataLayer::Instance()->UserGameData;
        for (const char* tutorial : {"greeting", "first_argument", "who_are_you", "company", "packed", "first_special",
                                     "choose_house", "welcome_home", "three_of_you", "keys", "to_town"})
            EXPECT_TRUE(user.IsTutorialComplete(TutorialSystem::Instance()->Tutorials.at(tutorial).Index)) << tutorial;
    }

private:
    BeginnerBot beginner_;
    std::set<std::string> seen_ = {"  "};  // "  ": no dialogue and no phase, so there is nothing to disturb
    int wins_ = 0;
};

}  // namespace

TEST_F(DisturbedEveningTest, AKilledGameContinuesWhereThePlayerWas) {
    int moment = 0;
    PlayDisturbedBy([&] {
        if (++moment % kMomentsPerKill == 0) StartAgain();
    });
    ExpectAllIsLearned();
}

// At the next start, this choice and a dialogue of the map are both due, and wait until the splash screen has closed.
TEST_F(DisturbedEveningTest, ARestartBeforeTheChoiceOfAHouseAsksForItAgainAtOnce) {
    ASSERT_TRUE(PlayUntil([] { return BeginnerBot::Dialogue() == "choose_house"; }));
    const int wins = Wins();
    StartAgain();
    DialogueSystem::Instance()->StartDialogue("shallows");
    const auto has_faction = [] { return DataLayer::Instance()->UserGameData->faction != 0u; };
    EXPECT_TRUE(PlayUntil([&] { return has_faction() || Wins() > wins; }));
    EXPECT_TRUE(has_faction());
}

TEST_F(DisturbedEveningTest, ARestartBeforeTheFirstLevelUpRepeatsItsTutorial) {
    const auto must_level_up = [] { return BeginnerBot::Tutorial() == "grown"; };
    ASSERT_TRUE(PlayUntil(must_level_up));
    const int wins = Wins();
    StartAgain();
    EXPECT_TRUE(PlayUntil([&] { return must_level_up() || Wins() > wins; }));
    EXPECT_TRUE(must_level_up());
}

TEST_F(DisturbedEveningTest, LeavingTheScreenRepeatsTheTutorial) {
    PlayDisturbedBy([] {
        const bool can_leave = !StateManager::IsState<State::Battle>() && EventSystemSingleton::PermitInput("Back");
        if (can_leave && !StateManager::IsChangingState()) StateManager::ChangeState<State::Map>();
    });
    ExpectAllIsLearned();
}

// After a restart, the tutorial starts again.
TEST_F(DisturbedEveningTest, AMissingButtonEndsTheTutorial) {
    PlayDisturbedBy([] {
        const TutorialPhaseData* step = TutorialSystem::Instance()->CurrentPhase;
        const std::string name = step && !step->Complete ? step->InputAllowedObjectName : "";
        bool is_there = false;  // several pages of a screen can have this button
        for (; engine::Object* button = engine::Object::Find(name); is_there = true) button->SetName("Gone");
        if (!is_there) return;
        EXPECT_TRUE(RunUntil([] { return !TutorialSystem::Instance()->TutorialRunning(); })) << Moment();
        StartAgain();
    });
    ExpectAllIsLearned();
}

TEST_F(DisturbedEveningTest, ADefeatRepeatsTheTutorial) {
    constexpr int kHugeHealth = 1'000'000;
    PlayDisturbedBy([] {
        TagTeamCombatSystem* fight = TagTeamCombatSystem::TypedInstance();
        if (!fight || !BattleLoader::Instance()->IsPostBattleInitialized || fight->TypedCombatFlow->IsOver) return;
        for (const auto& ours : fight->PlayerTeam->Combatants) ours->SetCurrentHealth(1);
        for (const auto& theirs : fight->OpponentTeam->Combatants) {
            theirs->SetHealthMax(kHugeHealth);
            theirs->SetCurrentHealth(kHugeHealth);
        }
    });
    ExpectAllIsLearned();
}

TEST_F(DisturbedEveningTest, APlayerWhoIsFasterThanTheDialogueCanKeepMoving) {
    BeginnerBot beginner;
    const auto comes_to = [&beginner](const char* step) {
        return RunUntil([&beginner, step] {
            beginner.Play();
            return BeginnerBot::Tutorial() == step;
        });
    };
    ASSERT_TRUE(comes_to("first_drop"));
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("Column5"); }));
    ASSERT_TRUE(RunUntil([] { return BeginnerBot::Tutorial() == "second_move"; }));
    for (int tap = 0; BeginnerBot::Tutorial() != "last_quarter" && !HasFailure(); ++tap) {
        engine::Finger::Tap("Column" + std::to_string(1 + tap % 7));
        engine::Loop::RunFrames(3);
        EXPECT_TRUE(EventSystemSingleton::PermitInput("Column1"));
    }
}

// The player taps the chest as soon as it has landed, before the tutorial has said anything about it.
TEST_F(DisturbedEveningTest, OpeningTheChestBeforeItsTutorialSpeaksLeadsToTheMap) {
    BeginnerBot player;
    EXPECT_TRUE(RunUntil([&] {
        engine::Finger::Tap("OpenChestButton");
        player.Play();
        return Wins() == 1 && StateManager::IsState<State::Map>();
    }));
}

// The second tap comes soon or late after the first one, and hits whatever is at this place by then. As in the window,
// a very quick second tap counts at most for the same button.
TEST_F(DisturbedEveningTest, APlayerWhoTapsEverythingTwiceMakesProgress) {
    constexpr int kFramesBetween[] = {2, 7, 15, 30, 50};
    engine::Input::double_tap_time = 0.4;
    BeginnerBot player;
    engine::Vec2 place;
    size_t taps = 0;
    int due = -1;  // frames until the second tap; -1: none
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
    EXPECT_TRUE(RunUntil(plays_on) || RunUntil(plays_on) || RunUntil(plays_on)) << Moment();
    ExpectAllIsLearned();
    engine::Input::double_tap_time = 0;
}

// Escape closes or leaves whatever is open, or asks whether to quit the game.
TEST_F(DisturbedEveningTest, APlayerWhoKeepsPressingEscapeMakesProgress) {
    const auto escape = [] {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        engine::Loop::RunFrames(30);  // the player plays on after one second
    };
    PlayDisturbedBy([&] {
        escape();
        if (engine::Object::Find("Leaving")) escape();
    });
    ExpectAllIsLearned();
}

// The connection is lost for longer than any request waits for its reply.
TEST_F(DisturbedEveningTest, ALostConnectionCostsNoProgress) {
    PlayDisturbedBy([] {
        engine::SetNetworkReachable(false);
        const double back = engine::Clock::RealNow() + 40;
        EXPECT_TRUE(RunUntil([back] { return engine::Clock::RealNow() > back; }));
        engine::SetNetworkReachable(true);
    });
    ExpectAllIsLearned();
}

}  // namespace game
