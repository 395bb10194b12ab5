// Tutorials in the middle of a battle start when they help, and end by themselves.

#include "battle/battle_loader.h"
#include "battle/select/battle_select_view.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/player_tag_team.h"
#include "content/util/extension_methods.h"
#include "core/input_gate.h"
#include "devtools/beginner_bot.h"
#include "engine/core/clock.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "tutorial/tutorial_system.h"
#include "ui/controls/small_controls.h"

namespace game {
namespace {

// Indices of tutorials.
constexpr int kThreeOfYou = 10, kYourTurn = 11, kOnlyLyingDown = 12, kOldHistory = 13, kOldBlocks = 71;

// Fight prepares the player with ComeTo, chooses the battle and waits until it is set up. Tests
// that begin before a battle call ComeTo alone. Hurt and Move act on the running fight, so they
// need Fight first.
class BattleLessonsTest : public GameTest {
protected:
    // Starts the game for a player who has reached this battle, and has completed all tutorials but this one.
    void ComeTo(int battle, int monsters, int tutorial) {
        // Battles count from 0: for battle 4 the player has won 0 to 3, and for battle 0 none.
        for (int won = 0; won < battle; ++won)
            player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Gold);
        player.user->SetTutorialIncomplete(tutorial);
        // The water creature comes first: in these tests, only battle 4 has an enemy that is strong against it.
        const unsigned kinds[] = {1, 0, 2};
        // A place without a creature is -1. Two creatures with the ids 7 and 8 give
        // "7,8,-1|-1,-1,-1|-1,-1,-1", so only the first of the three groups is filled. There can
        // be at most 3 monsters, the size of both lists. All this has to be in the user data
        // before StartGame.
        std::vector<std::string> team(3, "-1");
        for (int i = 0; i < monsters; ++i) team[size_t(i)] = std::to_string(*player.AddMonster(kinds[i], 5).mid);
        player.user->FromTeamString(team[0] + "," + team[1] + "," + team[2] + "|-1,-1,-1|-1,-1,-1");
        StartGame();
    }
    void Fight(int battle, int monsters, int tutorial) {
        ComeTo(battle, monsters, tutorial);
        BattleSelectView::Instance()->QuickBattleSelect(battle);
        // The tests use the combat system right after Fight, so it waits until the loader reports
        // that the battle is set up.
        ASSERT_TRUE(RunUntil([] { return BattleLoader::Instance()->IsPostBattleInitialized; }));
    }
    // part is a share of the full health, not of what is left: for a creature with 200, 0.5 deals
    // 100 and 1 deals 200, which is how the tests defeat one.
    static void Hurt(int combatant, float part) {
        TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
        const CombatantBase& victim = *fight.PlayerTeam->Combatants.at(size_t(combatant));
        fight.ForceDamageAmount(part * float(victim.HealthMax()), {combatant});
    }
    static void Move() {
        for (const char* column : {"Column1", "Column2", "Column1"}) {
            // Each tap is tried again until it goes through, and the game comes to rest before the
            // next one.
            ASSERT_TRUE(RunUntil([column] { return engine::Finger::Tap(column); }));
            RunUntilCalm();
        }
    }
    // within is a point in the object's own coordinates, by default its origin; {1, 0} lies one
    // unit along its x axis. The result is a place on the screen, so objects with different
    // parents can be compared.
    static engine::Vec2 Place(const std::string& name, engine::Vec2 within = {}) {
        return engine::Object::Find(name)->Get<engine::RectTransform>()->OnScreen() * within;
    }
    static bool Hears(const std::string& dialogue) {
        // The dialogue gets 90 frames to open before the only look at it. The current dialogue and
        // statement are read only if one is running, so the order of the conditions matters. Since
        // each call lets time pass, tests can also repeat it with RunUntil.
        engine::Loop::RunFrames(90);
        TakePicture(dialogue);
        const DialogueSystem& dialogues = *DialogueSystem::Instance();
        return dialogues.IsRunning() && dialogues.CurrentDialogue()->ID == dialogue &&
               dialogues.CurrentStatement()->StatementBox;
    }
};

}  // namespace

// One blow completes two phases: the first waits until the enemy has little health left, the second for its defeat.
TEST_F(BattleLessonsTest, TheDefeatOfTheEnemyEndsTheFirstTutorial) {
    Fight(0, 1, 0);
    TutorialSystem& tutorials = *TutorialSystem::Instance();
    for (const char* phase : {"first_lift", "second_lift", "first_drop", "second_move"}) {
        ASSERT_TRUE(RunUntil([&] { return tutorials.CurrentPhaseID() == phase; })) << phase;
        // Completes the phases by hand to get to the one before the blow. The tutorial may move on
        // during the call, so CurrentPhase is looked at only while the ID is still the same.
        while (tutorials.CurrentPhaseID() == phase && !tutorials.CurrentPhase->Complete)
            tutorials.CompleteTutorialPhase(phase);
    }
    ASSERT_TRUE(RunUntil([&] { return tutorials.CurrentPhaseID() == "last_quarter"; }));
    std::string heard;
    // Added only now, so the phases completed above don't show up in the text.
    tutorials.PhaseCompletedEvent.Add(&tutorials, [&](const std::string& phase) { heard += phase + " "; });
    CombatantBase& enemy = *TagTeamCombatSystem::TypedInstance()->OpponentTeam->CurrentCombatant;
    // Nine times the full health is more than the enemy can have left, so a single blow defeats
    // it. No frame runs before the next check: both phases must be completed within this call, and
    // in this order.
    enemy.TakeDamage(float(enemy.HealthMax()) * 9, 1, FlyingNumberType::Basic, true, ElementType::None);
    EXPECT_EQ(heard, "last_quarter last_word ");
    engine::Loop::RunFrames(2);
    EXPECT_FALSE(tutorials.TutorialRunning());
    EXPECT_FALSE(DialogueSystem::Instance()->IsRunning());
}

TEST_F(BattleLessonsTest, OnlyTheHighlightedColumnCanBeTapped) {
    Fight(0, 1, 0);
    ASSERT_TRUE(RunUntil([] { return TutorialSystem::Instance()->CurrentPhaseID() == "first_lift"; }));
    RunUntilCalm();
    // The result of the tap is ignored, because some of these taps are meant to be refused.
    const auto tap = [](const char* column) {
        engine::Finger::Tap(column);
        engine::Loop::RunFrames(20);  // after a longer pause, wrong moves could end like the right ones
    };
    // In the test above, first_lift and second_lift come before first_drop. So these four taps
    // must complete those two phases and no more.
    for (const char* column : {"Column1", "Column3", "Column6", "Column3"}) tap(column);
    EXPECT_TRUE(RunUntil([] { return TutorialSystem::Instance()->CurrentPhaseID() == "first_drop"; }));
    EXPECT_FALSE(engine::Object::Find("Bucket")->Child("Tray/Cancel")->ActiveSelf())
        << "the blocks can't be put back in this phase";
}

// The player looks at the collection, goes back, and accepts the suggested team.
TEST_F(BattleLessonsTest, NothingIsHighlightedOnceTheTeamIsComplete) {
    // Added besides the one creature that ComeTo puts in the team, so there is something to fill
    // the two free places with.
    for (const unsigned kind : {8, 13}) player.AddMonster(kind);
    ComeTo(3, 1, kThreeOfYou);
    BeginnerBot beginner;
    const auto shines = [] { return engine::Object::FindFirst<HighlightComponent>() != nullptr; };
    // The bot stops playing as soon as "team_opened" is reached, or it could complete the team
    // itself. The wait then goes on until the highlight is there.
    ASSERT_TRUE(RunUntil([&] {
        if (BeginnerBot::Tutorial() != "team_opened") beginner.Play();
        return BeginnerBot::Tutorial() == "team_opened" && shines();
    }));
    // A screen counts as reached only when the change to it is over as well. Then the game comes
    // to rest, so the next press meets a screen that stands still.
    const auto comes_to = [](State::Type screen) {
        const bool is_there =
            RunUntil([=] { return StateManager::CurrentState() == screen && !StateManager::IsChangingState(); });
        RunUntilCalm();
        return is_there;
    };
    Press("ChooseTeam");
    ASSERT_TRUE(comes_to(State::MonsterCollection()));
    engine::Input::KeyDown(engine::Input::Key::Escape);
    ASSERT_TRUE(comes_to(State::BattleSelect()));
    EXPECT_TRUE(shines()) << "the team isn't complete yet";
    Press("Use");
    EXPECT_TRUE(TutorialSystem::Instance()->TutorialRunning()) << "the tutorial still has something to say";
    EXPECT_FALSE(shines());
}

TEST_F(BattleLessonsTest, ACompleteTeamCompletesTheTutorialAboutTeams) {
    // All three places are filled before the game starts, so the bot has no creature to add.
    ComeTo(3, 3, kThreeOfYou);
    BeginnerBot beginner;
    EXPECT_TRUE(RunUntil([&beginner] {
        beginner.Play();
        return DataLayer::Instance()->UserGameData->IsTutorialComplete(kThreeOfYou);
    }));
}

TEST_F(BattleLessonsTest, RocksAreExplainedBeforeTheFirstBattleThatHasThem) {
    constexpr int kRocksAndIce = 73;
    DialogueSystem::AutoContinueDelay = -1;
    Fight(13, 3, kRocksAndIce);
    EXPECT_TRUE(Hears("rocks_and_ice"));
    // Taps in each round of the wait, so the test doesn't depend on the number of statements.
    EXPECT_TRUE(RunUntil([] {
        engine::Finger::Tap("StatementButton");
        return DataLayer::Instance()->UserGameData->IsTutorialComplete(kRocksAndIce);
    }));
    // A completed tutorial isn't enough: the board must also take the player's taps again, for
    // which some more frames are allowed.
    EXPECT_TRUE(RunUntil([] { return EventSystemSingleton::PermitInput("Column1"); }));
}

TEST_F(BattleLessonsTest, TheTutorialAboutSwitchingLeavesTheBoardOpen) {
    Fight(3, 3, kYourTurn);
    ASSERT_TRUE(RunUntil([] { return Hears("your_turn"); }));
    const TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("LeftTabButton0"); }));
    ASSERT_TRUE(RunUntil([&] { return fight.PlayerTeam->CurrentCombatant == fight.PlayerTeam->Combatants[1]; }));
    // CanPause shows whether the tutorial still holds the fight: false after the switch alone,
    // true some time after the move.
    EXPECT_FALSE(fight.CanPause()) << "the text stays until the player moves";
    Move();
    EXPECT_TRUE(RunUntil([&] { return fight.CanPause(); }));
}

// The arguments of Fight, in the same order, so that one test can run for several battles.
struct ShortLesson {
    int battle, creatures, tutorial;
};
// Keeps the helpers of the battle tests and adds the parameter. Each TEST_P of this class runs
// once for every ShortLesson in the list below.
class ShortLessonsTest : public BattleLessonsTest, public ::testing::WithParamInterface<ShortLesson> {};
// The player's first move completes these tutorials.
INSTANTIATE_TEST_SUITE_P(All, ShortLessonsTest,
                         ::testing::Values(ShortLesson{1, 1, kOldBlocks}, ShortLesson{3, 3, kYourTurn}));

TEST_P(ShortLessonsTest, PlayersWhoMoveAtOnceCanStillReadIt) {
    Fight(GetParam().battle, GetParam().creatures, GetParam().tutorial);
    ASSERT_TRUE(RunUntil([] { return DialogueSystem::Instance()->IsRunning(); }));
    const double begun = engine::Clock::Now();
    // Taps again and again without a pause, like a player in a hurry. Even so, the dialogue must
    // stay for more than 3 seconds.
    ASSERT_TRUE(RunUntil([] {
        engine::Finger::Tap("Column1");
        return !DialogueSystem::Instance()->IsRunning();
    }));
    EXPECT_GT(engine::Clock::Now() - begun, 3) << "seconds";
}

TEST_F(BattleLessonsTest, TheDialogueEndsWhenTheBattleIsOver) {
    Fight(5, 3, kOnlyLyingDown);
    Hurt(0, 1);
    ASSERT_TRUE(RunUntil([] { return Hears("only_lying_down"); }));
    const TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
    // Sets the flag directly instead of playing to the end, so that nothing but the end of the
    // battle can close the dialogue within the two frames.
    fight.TypedCombatFlow->IsOver = true;
    engine::Loop::RunFrames(2);
    EXPECT_FALSE(DialogueSystem::Instance()->IsRunning());
}

TEST_F(BattleLessonsTest, AHitByAStrongerElementIsExplained) {
    Fight(4, 3, kOldHistory);
    CombatantBase& victim = *TagTeamCombatSystem::TypedInstance()->PlayerTeam->Combatants.at(0);
    // The victim is the water creature that ComeTo puts first. One point of damage will do, as the
    // element of the hit is what matters here.
    victim.TakeDamage(1, 1, FlyingNumberType::Basic, false, ElementType::Earth);
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("ElementGuide"); }));
    RunUntilCalm();
    TakePicture("old_history");
    for (const ElementType strong : {ElementType::Fire, ElementType::Earth, ElementType::Water}) {
        const std::string name(engine::EnumName(strong));
        const std::string weak(engine::EnumName(ExtensionMethods::GetWeakerElement(strong)));
        // way leads from the strong element to the weak one, and arrow is the x axis of the arrow
        // on the screen. The dot product is positive if they are less than 90 degrees apart: (0,
        // -5) and (3, -4) give 20, and the same arrow turned round gives -20.
        const engine::Vec2 way = Place(weak) - Place(name), arrow = Place("From" + name, {1, 0}) - Place("From" + name);
        EXPECT_GT(engine::Dot(way, arrow), 0) << name << " has no arrow to " << weak;
    }
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("Close"); }));
    EXPECT_TRUE(RunUntil([] { return TagTeamCombatSystem::TypedInstance()->CanPause(); }));
    EXPECT_TRUE(DataLayer::Instance()->UserGameData->IsTutorialComplete(kOldHistory));
}

TEST_F(BattleLessonsTest, TheTutorialAfterADefeatDoesntCoverTheQuestionWhoIsNext) {
    Fight(5, 2, kOnlyLyingDown);
    Hurt(0, 1);
    ASSERT_TRUE(Hears("only_lying_down"));
    const auto* question = engine::Object::Find("CallIn")->Child("Words")->Get<engine::RectTransform>();
    const auto* words = DialogueSystem::Instance()->CurrentStatement()->StatementBox->Get<engine::RectTransform>();
    // Takes the lower edge of the text to the screen, and from there into the coordinates of the
    // question, where y grows upwards. If the question starts at y = -20 and is 40 high, that edge
    // must lie above 20.
    const engine::Vec2 below_words = question->LocalPoint(words->OnScreen() * engine::Vec2{0, words->Area().y});
    EXPECT_GT(below_words.y, question->Area().y + question->Area().height) << "the text is above the question";
}

TEST_F(BattleLessonsTest, NoTutorialFollowsTheDefeatOfTheLastCreature) {
    Fight(5, 1, kOnlyLyingDown);
    Hurt(0, 1);
    // A team of one has nobody left to call in. Hears lets its 90 frames pass first, so a dialogue
    // that opens a little later than the blow would still be noticed.
    EXPECT_FALSE(Hears("only_lying_down"));
}

}  // namespace game
