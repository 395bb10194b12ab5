// Editing the teams of the story and of the arena: places, comparison, and drag and drop.

#include "content/localisation/localise.h"
#include "core/input_gate.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "engine/ui/rect_transform.h"
#include "frame/nav_bar_view.h"
#include "game_test.h"
#include "monsters/collection/monster_collection_system.h"
#include "teams/stat_comparison.h"
#include "teams/team_panels.h"
#include "teams/team_slots.h"
#include "ui/popups/tool_tip.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

using Members = std::vector<int>;

// Changes the story's and the arena's teams through their screens, then compares the stored data
// or the visible objects with what the player should get. The fixture starts the game with an
// experienced player and waits for the creatures, on which the tests rely from their first line.
// Story() and Arena() return references to the live data, so a test that compares before and after
// has to copy the members first. The last test uses the plain fixture instead, because it needs a
// player with little progress.
class TeamEditingTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        // A fatal failure here makes GoogleTest skip the test's body, so no test runs with a
        // half-loaded collection.
        ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    }
    static const Members& Story() { return UtilityMethods::User()->UserTeamData.Teams.at(0).Members; }
    static TeamData& Arena() { return DataLayer::Instance()->PvPData->PvPTeamData; }
    // A name that isn't found counts as not seen. A misspelt name would therefore satisfy
    // EXPECT_FALSE, so it helps to expect the same name to be seen elsewhere in the test, as with
    // "Raise" and "TeamPanelButton1".
    static bool IsSeen(std::string_view name) {
        const engine::Object* found = engine::Object::Find(name);
        return found && found->ActiveInHierarchy();
    }
};

TEST_F(TeamEditingTest, ButtonsForComparisonWorkWhileAMemberIsBeingPlaced) {
    Open<State::MonsterCollection>();
    RunUntilCalm();
    MonsterCollectionSystem::Instance()->TeamsPanelComponent->TeamPanel->TeamMemberPanels.front()->UseMonster();
    RunUntilCalm();
    // While a member is being placed, the input gate decides by name which objects react. These
    // three have to pass it, or the player could neither compare creatures nor go back.
    for (const char* name : {"Matched", "Maxed", "Back"}) EXPECT_TRUE(EventSystemSingleton::PermitInput(name)) << name;
    Press("Back");
    RunUntilCalm();
    // Going back has to end the placing as well, not just close something on the screen.
    EXPECT_FALSE(SelectedToken::Selected);
}

// The sheet shows abilities as 5% or 5.1%.
TEST_F(TeamEditingTest, ComparisonMarksOnlyVisibleDifferences) {
    auto* sheet = engine::Copy(engine::Template::Load("teams/stats"))->Get<StatComparison>();
    const auto all = MonsterCollection::Instance()->GetMonstersList();
    // Compares the first creature with the second and returns the colour of the first one's luck.
    // Each call also checks that the arrow is shown exactly when the colour isn't the neutral one.
    const auto color = [&](float ability, float of_other) {
        all[0]->Ability = ability;
        all[1]->Ability = of_other;
        sheet->ShowComparedStats(*all[0], *all[1]);
        EXPECT_EQ(sheet->ArrowLuck->GetObject()->ActiveSelf(), sheet->Luck->Color() != sheet->NeutralColor);
        return sheet->Luck->Color();
    };
    // 5.02% and 5.07% count as equal here, although rounding to one decimal would give 5.0 and
    // 5.1. With 5.12% the first decimal differs, so the colour changes. It describes the first
    // creature: 5.02 against 5.12 is a decrease, and the reverse an increase.
    EXPECT_EQ(color(0.0502f, 0.0507f), sheet->NeutralColor);
    EXPECT_EQ(color(0.0502f, 0.0512f), sheet->DecreaseColor);
    EXPECT_EQ(color(0.0512f, 0.0502f), sheet->IncreaseColor);
}

TEST_F(TeamEditingTest, TipOnAnEmptyPlaceSaysWhetherACreatureIsFree) {
    Open<State::MonsterCollection>();
    UtilityMethods::User()->UserTeamData.RemoveTeamMember(-1, 0, 2);
    RunUntilCalm();
    // Returns the text of the tip that the last place shows. It closes the tip before returning,
    // so that the second call reads a new tip and not the one left over.
    const auto tap = [] {
        MonsterCollectionSystem::Instance()->TeamsPanelComponent->TeamPanel->TeamMemberPanels.back()->Tap();
        RunUntilCalm();
        const std::string said =
            ToolTipManager::Instance()->CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content();
        ToolTipManager::Instance()->CloseIfShowing();
        RunUntilCalm();
        return said;
    };
    ExpectServerInSync("with an empty place");
    EXPECT_EQ(tap(), Localise("TOOLTIP_TEAM_FREE_PLACE"));
    // Leaves only the creatures that are in the story's first team already, so nobody is left who
    // could fill the empty place.
    for (const auto& monster : MonsterCollection::Instance()->GetMonstersList())
        if (std::ranges::count(Story(), *monster->MUID) == 0)
            MonsterCollection::Instance()->RemoveMonsterData(monster->MUID);
    RunUntilCalm();
    EXPECT_EQ(tap(), Localise("TOOLTIP_TEAM_NOBODY_FREE"));
}

TEST_F(TeamEditingTest, ArenaTeamsDoNotTakeCreaturesFromOtherRounds) {
    Open<State::TeamBuildingPvP>();
    RunUntilCalm();
    const auto all = Arena().GetAllTeamMembers();
    // The first three members belong to the first round, so the rest are those of the other
    // rounds. The members of the first team are copied, because Arena() refers to live data.
    const Members others(all.begin() + 3, all.end()), before = Arena().Teams[0].Members;
    // Tries all nine pairs of a round and a team's first member. The first member of team 1, for
    // example, may join round 1, but not round 0 or 2.
    for (int round = 0; round < 3; ++round)
        for (int other = 0; other < 3; ++other)
            EXPECT_EQ(TeamSlots::MayJoin(Arena().Teams[size_t(other)].Members[0], round), other == round);

    // The player can't add a creature from another round by dragging or tapping it, either.
    const auto tile = [](int muid) { return "Monster" + std::to_string(muid) + "Button"; };
    // The list may not show each tile, so this takes a creature of another round whose tile can be
    // touched right now.
    const auto other = std::ranges::find_if(
        others, [&](int muid) { return engine::Finger::CanTap(engine::Object::Find(tile(muid))); });
    ASSERT_NE(other, others.end());
    const auto middle = [](const std::string& name) {
        const auto* rect = engine::RectTransform::Of(engine::Object::Find(name));
        return rect ? rect->ScreenPoint(rect->Area().Center()) : engine::Vec2();
    };
    // The drag takes a distance and not a destination, hence the difference between the two
    // middles.
    engine::Finger::Drag(tile(*other), middle("TeamPanelButton1") - middle(tile(*other)), 12);
    RunUntilCalm();
    MonsterCollectionSystem::Instance()->ScrollToTop();  // the drag has only scrolled the list
    engine::Loop::RunFrames(2);
    Press(tile(*other));
    RunUntilCalm();
    // The tap still opens the creature's menu, but without the button that would put it into the
    // team.
    EXPECT_TRUE(IsSeen("MonSelecter"));
    EXPECT_FALSE(IsSeen("Use"));
    EXPECT_EQ(Arena().Teams[0].Members, before);
}

TEST_F(TeamEditingTest, OpeningTheRegisterHidesTheArenaTeam) {
    Open<State::TeamBuildingPvP>();
    RunUntilCalm();
    TakePicture("arena_team");
    MonsterCollectionSystem& screen = *MonsterCollectionSystem::Instance();
    screen.SetState(CollectionState::MonsterDex, true);
    RunUntilCalm();
    TakePicture("arena_register");
    EXPECT_FALSE(IsSeen("TeamPanelButton1") || IsSeen("Filter"));
    screen.SetState(CollectionState::OwnedMonsters, true);
    RunUntilCalm();
    EXPECT_TRUE(IsSeen("TeamPanelButton1"));

    // Even if the player leaves this screen with the register open, the collection opens with their own creatures.
    screen.SetState(CollectionState::MonsterDex, true);
    Open<State::PvPArena>();
    Open<State::MonsterCollection>();
    RunUntilCalm();
    EXPECT_TRUE(IsSeen("TeamPanelButton1"));
}

// The navigation bars are hidden while a creature is being dragged.
TEST_F(TeamEditingTest, NavigationBarsComeBackAfterADrag) {
    // Drags the first member onto the second place. The assertion inside leaves only this lambda
    // when it fails, so the test goes on after it.
    const auto carry = [] {
        RunUntilCalm();
        const auto middle = [](const char* name) {
            const auto* rect = engine::RectTransform::Of(engine::Object::Find(name));
            return rect ? rect->ScreenPoint(rect->Area().Center()) : engine::Vec2();
        };
        const engine::Vec2 from = middle("TeamPanelButton1");
        ASSERT_TRUE(engine::Finger::Drag("TeamPanelButton1", middle("TeamPanelButton2") - from, 12));
        RunUntilCalm();
    };
    const Members before = Arena().Teams[0].Members;
    Open<State::TeamBuildingPvP>();
    carry();
    EXPECT_NE(Arena().Teams[0].Members, before);
    EXPECT_TRUE(NavBarView::Instance()->NavBackBarActive());

    // Escape closes the member's menu first, although the bar with the back button has just come back.
    Press("TeamPanelButton1");
    RunUntilCalm();
    ASSERT_TRUE(IsSeen("Raise"));
    engine::Input::KeyDown(engine::Input::Key::Escape);
    RunUntilCalm();
    EXPECT_FALSE(IsSeen("Raise"));
    // Still being on this screen shows that Escape was used up by the menu and didn't also lead
    // back.
    EXPECT_TRUE(StateManager::IsState<State::TeamBuildingPvP>() && !StateManager::IsChangingState());
    Open<State::Shop>();  // as with the plus beside the coins
    RunUntilCalm();
    EXPECT_TRUE(IsSeen("Navigation"));

    Open<State::BattleSelect>();
    Open<State::MonsterCollection>();
    carry();
    EXPECT_TRUE(NavBarView::Instance()->NavBackBarActive())
        << "the bar that leads back to the battle must come back, too";
}

// An arrow beside a member says that it can grow, so the arena's team has to offer that, too.
TEST_F(TeamEditingTest, ArenaMembersCanBeRaisedFromTheirTeam) {
    Open<State::TeamBuildingPvP>();
    RunUntilCalm();
    Press("TeamPanelButton1");
    RunUntilCalm();
    TakePicture("arena_member");
    Press("Raise");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    Press("Back");
    // Going back has to lead to the arena's team, from where the player came.
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::TeamBuildingPvP>(); }));
}

TEST_F(GameTest, RaisingIsOfferedOnlyOnceTheStoryHasUnlockedIt) {
    player.AddMonster(0);
    player.user->teams = "0,-1,-1";
    StartGame();
    // Looks through all buttons, because more than one object may be called "Raise", and finding
    // just one by its name could miss the visible one.
    const auto is_offered = [] {
        return std::ranges::any_of(engine::Object::FindAll<engine::Button>(), [](const engine::Button* button) {
            return button->GetObject()->Name() == "Raise" && button->GetObject()->ActiveInHierarchy();
        });
    };
    UserData& user = *UtilityMethods::User();
    // Battles count from 0, so the first pass wins battles 0 to 3 and the second battle 4 as well.
    // Only that fifth victory may bring the button.
    for (const int won : {3, 4}) {
        for (int battle = 0; battle <= won; ++battle)
            user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
        Open<State::MonsterCollection>();
        RunUntilCalm();
        Press("TeamPanelButton1");
        RunUntilCalm();
        EXPECT_EQ(is_offered(), won == 4);
        Press("Info");
        RunUntilCalm();
        EXPECT_EQ(is_offered(), won == 4) << "the creature's details must follow the same rule";
        // Leaves the collection, so that the next pass opens it anew with the new progress.
        Open<State::Map>();
    }
}

}  // namespace game
