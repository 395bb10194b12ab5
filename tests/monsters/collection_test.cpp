// The screen of the player's creatures, with the content that ships.
#include "content/catalogue/drafts.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/filter_bits.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "engine/ui/toggle.h"
#include "game_test.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/tokens/token.h"
#include "teams/team_tabs.h"
#include "ui/monster_tile.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;
using engine::Object;

// Handles the creature list and the team panel with the finger, and checks the stored teams,
// filters and locks behind them. SetUp() starts an experienced player on the collection screen.
// Tile() and Monster() look up a place in FilteredList at the moment of the call, so tests note a
// creature's MUID before the list can change. Team() reads the stored members of the current team
// and not the panel: -1 is an empty place, and 0 is the MUID of the creature that starts in the
// first place. The panel's buttons count from 1, the members from 0.
class CollectionTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        Open<State::MonsterCollection>();
        RunUntilCalm();
    }
    static MonsterCollectionSystem& Screen() { return *MonsterCollectionSystem::Instance(); }
    static std::vector<int> Team() { return UtilityMethods::User()->UserTeamData.GetCurrentTeamData()->Members; }
    // The name comes from the MUID, so it stays with the creature, while a place can show another
    // one after sorting. at() throws if the list is too short.
    static std::string Tile(int place) {  // by its index in the list
        return "Monster" + std::to_string(*Screen().FilteredList.at(size_t(place))->MUID) + "Button";
    }
    static int Monster(int place) { return Screen().FilteredList.at(size_t(place))->MUID; }
    // Drags one object onto another with the finger.
    static void Carry(const std::string& from, const std::string& to, int frames = 12) {
        const auto middle = [](const std::string& name) {
            const auto* rect = engine::RectTransform::Of(Object::Find(name));
            return rect ? rect->ScreenPoint(rect->Area().Center()) : engine::Vec2();
        };
        // Drag() takes a distance, so this is the difference of the two middles on the screen.
        ASSERT_TRUE(engine::Finger::Drag(from, middle(to) - middle(from), frames)) << from;
    }
};

TEST_F(CollectionTest, UseButtonPutsACreatureIntoTheTeam) {
    const int strongest = Monster(0), second = Monster(1), third = Monster(2);
    Press(Tile(0));
    TakePicture("choices");
    Press("Use");
    RunUntilCalm();
    EXPECT_EQ(Team(), (std::vector{0, strongest, -1}));
    Press(Tile(1));
    Press("Use");
    EXPECT_EQ(Team(), (std::vector{0, strongest, second}));
    RunUntilCalm();

    // The team is full, so the player taps the member to replace.
    Press(Tile(2));
    Press("Use");
    RunUntilCalm();
    TakePicture("who_goes");
    // Replaces the creature 0 in the first place. Until this tap, the third creature is only
    // picked up and the team unchanged.
    Press("TeamPanelButton1");
    EXPECT_EQ(Team(), (std::vector{third, strongest, second}));
    RunUntilCalm();
    TakePicture("swapped");

    // The player can also go back instead of choosing the member to replace.
    Press(Tile(3));
    Press("Use");
    RunUntilCalm();
    Press("Back");
    EXPECT_EQ(Team(), (std::vector{third, strongest, second}));
    RunUntilCalm();
    EXPECT_FALSE(SelectedToken::Selected);
    Press(Tile(3));
}

// Letters open on top of these lists. A present that brings no creature changes none of the lists.
TEST_F(CollectionTest, ListsKeepTheirScrollPositionWhenAPresentIsClaimed) {
    const std::pair<State::Type, const char*> lists[] = {{State::MonsterCollection(), "Creatures/Content/List"},
                                                         {State::Conversion(), "Creatures/Houses/Moving/Friends"},
                                                         {State::Upgrade(), "Creatures/Apothecary/Everybody/Lists"}};
    for (const auto& [screen, name] : lists) {
        Open(screen);
        RunUntilCalm();
        auto& list = Screen().GetObject()->Part<engine::ScrollView>(name);
        list.SetNormalizedPosition({0, 0.5f});
        engine::Loop::RunFrames(3);
        // An empty record is added and taken out again, as if a present without a creature were
        // claimed. Both steps change the stash, and neither may send the list back to the top.
        DataLayer::Instance()->PendingRewards.Add("present", std::make_shared<PendingRewardsData>());
        RemoveFromStash({"present"});
        engine::Loop::RunFrames(3);
        EXPECT_NEAR(list.NormalizedPosition().y, 0.5f, 0.01f) << name;
    }
}

TEST_F(CollectionTest, ATabSaysThatItsFullTeamFightsNext) {
    const auto says = [](int team) {
        ToolTipManager& tips = *ToolTipManager::Instance();
        tips.Close();
        // Without this wait, a tip from the call before could be read as the answer of this one.
        RunUntil([&] { return !tips.IsShowing && !tips.IsTransitioning(); });
        auto* tab = engine::Copy(engine::Template::Load("teams/tab"), Object::Find("Team"))->Get<TeamPanelButton>();
        tab->TeamIndex = team;
        tab->TryShowQuickplayTooltip();
        RunUntilCalm();
        return tips.IsShowing ? tips.CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content() : "";
    };
    TeamData& teams = UtilityMethods::User()->UserTeamData;
    // Fills team 1 while team 0 stays current, and team 2 stays empty. That covers the three cases
    // below.
    for (int slot = 0; slot < 3; ++slot) teams.AddTeamMember(Monster(slot), 1, slot, false);
    EXPECT_EQ(says(0), "") << "this is the current team";
    EXPECT_EQ(says(1), "B fights next.");
    EXPECT_EQ(says(2), "") << "this team is empty";
}

TEST_F(CollectionTest, TeamsChangedByDraggingAreSaved) {
    const int strongest = Monster(0), second = Monster(1);
    Carry(Tile(0), "TeamPanelButton2");
    engine::Loop::RunFrames(9);
    TakePicture("carried");
    RunUntilCalm();
    EXPECT_EQ(Team(), (std::vector{0, strongest, -1}));
    Carry(Tile(1), "TeamPanelButton1");  // replaces the first member
    RunUntilCalm();
    EXPECT_EQ(Team(), (std::vector{second, strongest, -1}));
    Carry("TeamPanelButton1", "TeamPanelButton3");
    RunUntilCalm();
    EXPECT_EQ(Team(), (std::vector{-1, strongest, second}));
    Carry(Tile(4), "Sort");  // not a place of the team
    RunUntilCalm();
    EXPECT_EQ(Team(), (std::vector{-1, strongest, second}));
    // The last change must have reached the server before the restart, since the team is then
    // loaded again.
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));

    Restart();
    EXPECT_EQ(Team(), (std::vector{-1, strongest, second}));
}

TEST_F(CollectionTest, SixHundredCreaturesAreFilteredAndSorted) {
    const auto shown = [] { return Screen().FilteredList; };
    const auto sorted = [&](auto... key) {
        // Ties in the first key are settled by the next one, and greater means falling order: (5,
        // 2) comes before (5, 1), and that before (4, 9).
        const auto keys = [&](const auto& monster) { return std::tuple(key(*monster)...); };
        return std::ranges::is_sorted(shown(), std::greater(), keys);
    };
    MonsterCollection& owned = *MonsterCollection::Instance();
    for (int i = 0; i < 600; ++i) {
        auto record = std::make_shared<MonsterInitData>();
        record->mid = 1000 + i;
        // The species repeats after 30 creatures and the level after 10. So 60 of the 600 share a
        // level, and they come from three species: 0, 10 and 20 for level 1. Ties like these put
        // the second sort key to work.
        record->tid = unsigned(i) % 30;
        record->lvl = 1 + i % 10;
        record->grd = i % 3;
        ASSERT_TRUE(owned.AddMonsterData(record)) << "there is no species " << *record->tid;
    }
    Screen().UpdateFilteredList();
    EXPECT_EQ(shown().size(), owned.GetMonstersList().size());
    const auto rating = [](const MonsterData& m) { return *m.Rating; };
    const auto grade = [](const MonsterData& m) { return int(*m.Grade); };
    const auto level = [](const MonsterData& m) { return *m.Level; };
    const auto rarity = [](const MonsterData& m) { return int(*m.Rarity); };
    EXPECT_TRUE(sorted(rating, grade));

    Press("Fire");
    EXPECT_GT(shown().size(), 20u);
    EXPECT_LT(shown().size(), 300u);
    // Inert creatures pass the filter for Fire as well.
    for (const auto& monster : shown())
        EXPECT_TRUE(*monster->Element == ElementType::Fire || *monster->Element == ElementType::Inert);
    Press("Sort");
    Press("Item3");  // by level
    EXPECT_TRUE(sorted(level, rarity));
    Press("Sort");
    Press("Item4");  // by level, ascending; among creatures of one level, the rarest still come first
    // Levels are negated, because sorted() expects falling keys. Level 1 becomes -1 and so comes
    // before -2, while the rarity falls as before.
    EXPECT_TRUE(sorted([&](const MonsterData& m) { return -level(m); }, rarity));
    Press("All");
    EXPECT_EQ(shown().size(), owned.GetMonstersList().size());

    // The last row can be reached. The list stays there while its order doesn't change.
    engine::ScrollView& list = *Screen().ContentComponent->ScrollView;
    // A normalized position of 0 is the lower end. The frames after it let the tiles follow the
    // scrolling, before the last one is looked up.
    list.SetNormalizedPosition({0, 0});
    engine::Loop::RunFrames(3);
    const Object* last = Object::Find(Tile(int(shown().size()) - 1));
    ASSERT_TRUE(last);
    const auto stars = last->GetInChildren<MonsterTile>()->GetObject()->Child("Stars")->Children();
    EXPECT_EQ(std::ranges::count_if(stars, &Object::ActiveSelf), 1 + int(*shown().back()->Rarity))
        << "one star for a common creature, five for a mythical one";
    TakePicture("end_of_list");
    const auto tiles = [&] {
        return std::ranges::count_if(Screen().ContentComponent->ConveyorGrid->GetObject()->Children(),
                                     [](const Object* tile) { return tile->ActiveSelf(); });
    };
    const auto before = tiles();
    // Neither another team nor the same order chosen again changes the list, so the number of
    // tiles and the scroll position have to stay.
    UtilityMethods::User()->active_team = 1;
    EXPECT_EQ(tiles(), before);
    Press("Sort");
    Press("Item4");
    EXPECT_LT(list.NormalizedPosition().y, 0.01f);
}

TEST_F(CollectionTest, ArenaTeamsAreSeparateAndTheFilterForDonationsLeavesOutAllTeams) {
    const TeamData& arena = DataLayer::Instance()->PvPData->PvPTeamData;
    const int strongest = Monster(0);
    Carry(Tile(0), "TeamPanelButton2");
    RunUntilCalm();

    Open<State::TeamBuildingPvP>();
    RunUntilCalm();
    TakePicture("arena_team");
    // Starts at 1, because place 0 holds the strongest one, and second has to be a different
    // creature for the checks below.
    int next = 1;  // the first creature that fights in no other round
    while (arena.MonsterInAnyTeam(Monster(next))) ++next;
    const int second = Monster(next);
    Carry(Tile(next), "TeamPanelButton1");
    RunUntilCalm();
    EXPECT_EQ(arena.GetTeamMember(0, 0), second);
    EXPECT_EQ(Team(), (std::vector{0, strongest, -1}));
    TakePicture("arena_team_one");

    // While the screen for donations is open, FilteredList has no members of teams.
    Open<State::Conversion>();
    // Each of the three is left out for its own reason: strongest was put into the normal team,
    // second into an arena team, and 0 was in the normal team from the start.
    for (const auto& monster : Screen().FilteredList)
        EXPECT_TRUE(*monster->MUID != strongest && *monster->MUID != second && *monster->MUID != 0);
    TakePicture("donations");
    Open<State::MonsterCollection>();
    EXPECT_EQ(Monster(0), strongest);
}

// In a league with one round, the other two teams are hidden, and their members are free.
TEST_F(CollectionTest, MembersOfHiddenArenaTeamsCanJoinTheVisibleOne) {
    UserPvPData& arena = *DataLayer::Instance()->PvPData;
    arena.CurrentLeaugePID = UtilityMethods::GetLeagueAt(0)->PID;
    arena.PvPTeamData.ResetTeamData(0);
    // Team 1 is one of the hidden teams here. Its member has to be offered for team 0 all the
    // same.
    arena.PvPTeamData.AddTeamMember(Monster(0), 1, 0, false);
    Open<State::TeamBuildingPvP>();
    RunUntilCalm();
    const int strongest = Monster(0);
    Press(Tile(0));
    Press("Use");
    EXPECT_EQ(arena.PvPTeamData.GetTeamMember(0, 0), strongest);
}

TEST_F(CollectionTest, APickedUpCreatureReturnsWhenThePlayerLeaves) {
    Press(Tile(0));
    Press("Use");
    Press(Tile(1));
    Press("Use");
    // The team already has the creature 0, so two more fill it. The third Use finds no room and
    // leaves the creature picked up.
    Press(Tile(2));
    Press("Use");
    ASSERT_TRUE(SelectedToken::Selected);
    const std::vector team = Team();
    Open<State::Map>();
    EXPECT_FALSE(SelectedToken::Selected);
    EXPECT_EQ(Team(), team);
    Open<State::MonsterCollection>();
    RunUntilCalm();
    Press(Tile(2));
    EXPECT_TRUE(Object::Find("Use"));
}

TEST_F(CollectionTest, ATapBesideTheTeamClosesTheCreatureMenuButKeepsAPickedUpCreature) {
    const auto tap_beside = [] {
        const auto* rating = engine::RectTransform::Of(Screen().ContentComponent->GetObject()->Child("Team/Strength"));
        engine::Input::Press(rating->ScreenPoint(rating->Area().Center()));
        engine::Input::Release(rating->ScreenPoint(rating->Area().Center()));
        RunUntilCalm();
    };
    Press(Tile(0));
    ASSERT_TRUE(Object::Find("Use"));
    tap_beside();
    EXPECT_FALSE(Object::Find("Use"));
    for (const int place : {0, 1, 2}) {
        Press(Tile(place));
        Press("Use");
    }
    ASSERT_TRUE(SelectedToken::Selected);
    tap_beside();
    EXPECT_TRUE(SelectedToken::Selected);
}

TEST_F(CollectionTest, LocksAreSaved) {
    const int locked = Monster(2), unsure = Monster(3);
    const auto lock = [](int place, int times) {
        Press(Tile(place));
        Press("Info");
        // The button toggles: one press locks, two lock and unlock again.
        for (int i = 0; i < times; ++i) Press("Lock");
        ASSERT_TRUE(RunUntil([] { return !InformationPopUp::Instance()->IsShown(); }));
        // Tap() is followed by a single frame, so the panel is still closing when Lock is tapped.
        // The tap must hit the button, yet leave the lock as it was.
        ASSERT_TRUE(engine::Finger::Tap("Close"));
        engine::Loop::RunFrames(1);
        EXPECT_TRUE(engine::Finger::Tap("Lock"));  // has no effect, since the panel is closing
        RunUntilCalm();
    };
    lock(2, 1);
    lock(3, 2);
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    ExpectServerInSync();
    Restart();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    EXPECT_TRUE(*MonsterCollection::Instance()->GetMonsterInitData(locked)->IsLocked);
    EXPECT_FALSE(*MonsterCollection::Instance()->GetMonsterInitData(unsure)->IsLocked);
}

// The info panel can also be opened from the team, while the creature's tile is in the list above.
TEST_F(CollectionTest, ALockSetFromTheTeamShowsInTheList) {
    // Without the ending Button this names the item itself, which holds the lock sign, and not the
    // part that Tile() names for tapping.
    const std::string tile = "Monster" + std::to_string(Monster(0));
    Press(Tile(0));
    Press("Use");
    RunUntilCalm();
    Press("TeamPanelButton2");
    Press("Info");
    Press("Lock");
    ASSERT_TRUE(RunUntil([] { return !InformationPopUp::Instance()->IsShown(); }));
    Press("Close");
    EXPECT_TRUE(Object::Find(tile)->Get<MonsterCollectionItem>()->LockNotification->ActiveSelf());
}

TEST_F(CollectionTest, ADoubleClickLocksOnce) {
    const int monster = Monster(2);
    Press(Tile(2));
    Press("Info");
    RunUntilCalm();
    // Both taps are meant to fall into this span and count as a double click. The setting outlives
    // the test, so it has to go back to 0 below.
    engine::Input::double_tap_time = 0.4;
    for (int half = 0; half < 2; ++half) {
        EXPECT_TRUE(engine::Finger::Tap("Lock"));
        engine::Loop::RunFrames(10);
    }
    engine::Input::double_tap_time = 0;
    // Two separate taps would lock and unlock. Staying locked shows that they counted as one.
    EXPECT_TRUE(*MonsterCollection::Instance()->GetMonsterInitData(monster)->IsLocked);
}

TEST_F(CollectionTest, TheCreatureMenuClosesWhenAnotherTeamIsChosen) {
    Press(Tile(0));
    ASSERT_TRUE(Object::Find("Use"));
    UtilityMethods::User()->active_team = 1;
    // No frame runs after the assignment, so the menu must close during it.
    EXPECT_FALSE(Object::Find("Use"));
}

// A letter that is open on top of this screen can bring a new creature. The tapped tile may then show another one.
TEST_F(CollectionTest, TheCreatureMenuClosesWhenTheListChanges) {
    Press(Tile(0));
    ASSERT_TRUE(Object::Find("Use"));
    RewardReceiver::ApplyRewards(
        UtilityMethods::GetRewardsFromString("Monster,12,40:8", RewardSourceType::CalendarLogin));
    EXPECT_FALSE(Object::Find("Use")) << "the menu must close, because its tile shows another creature now";
}

// The menu may have to wait until the list has scrolled.
TEST_F(CollectionTest, ACreatureMenuThatIsCancelledBeforeItOpensStaysClosed) {
    const engine::Object& blocker = *Screen().ContentComponent->FullscreenBlocker;
    ASSERT_TRUE(engine::Finger::Tap(Tile(0)));
    // The blocker shows that the tap was taken and the menu is on its way. Going back now must
    // also cancel the waiting menu, and the frames after it give it time to appear by mistake.
    ASSERT_TRUE(RunUntil([&] { return blocker.ActiveSelf(); }));
    Screen().ContentComponent->Back();
    RunUntilCalm();
    EXPECT_FALSE(Object::Find("Use"));
}

TEST_F(CollectionTest, PopUpsAndFiltersAreResetWhenThePlayerComesBack) {
    Press("Fire");
    Screen().ShowWildTokenSummonPopup(int(ContentRarity::Rare));
    RunUntilCalm();
    ASSERT_TRUE(Object::Find("WildTokens"));
    Open<State::Map>();
    Open<State::MonsterCollection>();
    EXPECT_FALSE(Object::Find("WildTokens"));
    EXPECT_EQ(Screen().FilteredList.size(), MonsterCollection::Instance()->GetMonstersList().size());
    EXPECT_TRUE(Object::Find("Elements")->Part<engine::Toggle>("All").IsOn()) << "the list shows all elements again";
}

TEST_F(CollectionTest, ADraftHidesCreaturesThatItCantUse) {
    struct Draft final : ICollectionGuest {
        ContentTBChallengeData challenge;
        // No creature is needed, because the test reads just the filter bits.
        std::shared_ptr<MonsterData> GetMonster(MonsterCollectionItem::DataSource, int) override { return nullptr; }
        const ContentTBChallengeData* Challenge() const override { return &challenge; }
    } draft;
    Screen().SetGuest(&draft);
    const auto left_out = [&](const char* parameters) {
        draft.challenge.Parameters = parameters;
        // Makes the challenge read the new text, since the same object serves all three cases.
        draft.challenge.ResetParams();
        return Screen().FilterMonstersForTeamBuilding(0);
    };
    using enum ElementType;
    const auto element = UtilityMethods::GetElementAsFilter;
    // Two places must be Fire, and a team has three, so one is free and nothing may be hidden.
    EXPECT_EQ(left_out("Element,Fire,2"), 0u) << "the third creature may have any element";
    // Two Fire and one Water bind all three places, so the other elements can go.
    EXPECT_EQ(left_out("Element,Fire,2\nElement,Water,1"), element(Light) | element(Dark) | element(Earth));
    // An amount of 0 rules a kind out: no Fire, and no creature of rarity 1, which is Common here.
    EXPECT_EQ(left_out("Element,Fire,0\nRarity,1,0"),
              element(Fire) | UtilityMethods::GetRarityAsFilter(ContentRarity::Common));
    // The screen was given a pointer to the local draft, so it must be cleared before the draft
    // goes out of scope.
    Screen().SetGuest(nullptr);
}
