// The screen for upgrades, with the server and the content that ship.

#include "monsters/upgrade/upgrade_system.h"

#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/anim/animated.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "map/hub/hub_controller.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/collection/monster_selecter.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/upgrade_confirmation.h"
#include "monsters/upgrade/upgrade_content.h"
#include "monsters/upgrade/upgrade_result.h"
#include "monsters/view/monster_info_panel.h"
#include "notify/ig_notification_system.h"
#include "online/orvane_accounts.h"
#include "server/core/player_records.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

using engine::Object;
using Step = UpgradeSystem::UpgradeState;

// The player has a fox, six other creatures of fire, and a snail, all of the lowest grade. Some can't be spared.
class UpgradeTest : public GameTest {
protected:
    // Each value is both the id that the collection uses and the index into player.monsters. Ids
    // count from 0 in the order in which SetUp adds the creatures, so a new name needs its kind at
    // the same position in that list.
    enum Who { kFox, kHen, kCandle, kInTeam, kInArena, kLocked, kSpareHen, kSnail };

    void SetUp() override {
        GameTest::SetUp();
        constexpr unsigned kHenKind = 3, kCandleKind = 4, kSnailKind = 13;
        // The positions follow Who: the fox is kind 0, positions 1, 3, 4 and 6 are hens, 2 and 5
        // are candles, and the snail comes last. So the locked creature is a second candle.
        for (const unsigned kind : {0u, kHenKind, kCandleKind, kHenKind, kHenKind, kCandleKind, kHenKind, kSnailKind})
            player.AddMonster(kind);
        // Locks, levels and progress go into the player's records before StartGame, so the
        // collection loads them with everything else. The teams below are entered after loading,
        // straight into the client's data.
        player.monsters[kLocked]->IsLocked = true;
        player.monsters[kHen]->lvl = 4;
        player.user->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);  // unlocks upgrades
        StartGame();
        // The tests look up creatures by id, which works only after the collection has loaded. A
        // fatal failure here also keeps the test body from running.
        ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
        UtilityMethods::User()->UserTeamData.AddTeamMember(kInTeam, 0, 1, false);
        DataLayer::Instance()->PvPData->PvPTeamData.AddTeamMember(kInArena, 0, 0, false);
    }

    static UpgradeSystem& Screen() { return *UpgradeSystem::Instance(); }
    static std::shared_ptr<MonsterData> Monster(int id) { return MonsterCollection::Instance()->GetMonsterData(id); }
    // The target must be set before the state opens. The screen then starts with this creature
    // selected, while a plain Open<State::Upgrade>() starts with the list.
    static void OpenWith(int id) {
        Screen().SetTargetMonster(Monster(id));
        Open<State::Upgrade>();
    }
    // Tiles are named after the id, so Tap(kHen) presses "Monster1Button". The collection names
    // its tiles in the same way, so this works on both screens.
    static void Tap(int id) { Press("Monster" + std::to_string(id) + "Button"); }
    // Otherwise the next tap would only close the tool tip.
    static void CloseToolTip() {
        RunUntilCalm();
        ToolTipManager::Instance()->CloseIfShowing();
        RunUntilCalm();
    }
    // An object that doesn't exist counts as unseen. One that exists must have active parents too,
    // so a label in a closed panel isn't seen either.
    static bool IsSeen(std::string_view name) {
        const Object* found = Object::Find(name);
        return found && found->ActiveInHierarchy();
    }

    // Compares the client's records of creatures with the server's.
    static void ExpectSameRecords() {
        // The records are passed by value on purpose. The coroutine keeps its parameter in its own
        // frame, so the temporary in the call below may end while the loading still waits. With a
        // reference, the coroutine would go on with a dead object.
        const auto load = [](PlayerRecords player) -> engine::Async<std::string> {
            std::string all;
            for (const auto& record : (co_await player.LoadData<MonsterInitData>())->DataList)
                all += engine::ToJson(*record) + "\n";
            co_return all;
        };
        const engine::Async<std::string> stored = load(PlayerRecords(OrvaneAccounts::UserID()));
        // A fatal failure here leaves only this function, and the test that called it goes on.
        ASSERT_TRUE(RunUntil([&] { return stored.IsDone(); }));
        auto monsters = DataLayer::Instance()->PlayerMonsterInitData.List();
        // The server's records are joined in the order in which they arrive, so this comparison
        // counts on ascending ids there. The client's list is sorted to match, and each record
        // fills one line, so that a difference points to a single creature.
        std::ranges::sort(monsters, {}, [](const auto& record) { return *record->mid; });
        std::string shown;
        for (const auto& record : monsters) shown += engine::ToJson(*record) + "\n";
        EXPECT_EQ(shown, stored.Result());
    }
};

// After the last level of a grade, the button for upgrades takes the place of the button for levels.
TEST_F(UpgradeTest, QuickTapsForLevelsDontOpenTheScreenForUpgrades) {
    for (int battle = 0; battle < 5; ++battle)
        UtilityMethods::User()->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    DataLayer::Instance()->UserCurrencyData->SoftCurrency = 5000;
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentManaStoneData>(
        ContentManaStoneData::GetManaStonePID(ElementType::Fire), 500);
    // The reply is a copy of the client's record with the level that was asked for. The client's
    // own record thus stays as it was until the game handles the reply.
    ReplyWith<MLevelUp>([](const MLevelUp::CMsg& request) {
        const auto grown = Monster(request.MonsterID)->InitData->Copy();
        grown->lvl = request.DesiredLevel;
        return MLevelUp::SMsg{.NewInitData = engine::ToJson(*grown)};
    });
    Open<State::MonsterCollection>();
    EnhanceSystem::Instance()->SetTargetMonster(Monster(kFox), true);
    Open<State::Enhance>();
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(Object::Find("LevelUp")); }));
    RunUntilCalm();
    // This test is about time, so the animations must take as long as they do for a player.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    engine::Input::double_tap_time = 0.4;
    // The place is looked up once, before the first tap. Later taps hit the same point of the
    // screen even when another button has appeared there, and that is the mistake this test looks
    // for.
    const engine::Vec2 place = *engine::Finger::FindPlace(Object::Find("LevelUp"));
    // There are more taps than the fox has levels to gain, so the last ones of the first round
    // land after the buttons have changed places.
    const auto tap_each = [&](int frames) {
        for (int taps = 0; taps < 12; ++taps) {
            engine::Input::Press(place);
            engine::Input::Release(place);
            engine::Loop::RunFrames(frames);
        }
    };
    // Half a second is longer than the double_tap_time of 0.4, so that limit alone doesn't swallow
    // the surplus taps. The screen has to ignore them because they follow each other without a
    // real pause.
    tap_each(15);  // half a second between taps
    EXPECT_TRUE(Monster(kFox)->IsAtMaxLevelForGrade());
    EXPECT_TRUE(StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState());
    // The pause adds to the 15 frames after the last tap: 45 frames, or one and a half seconds,
    // pass before the next one.
    engine::Loop::RunFrames(30);
    tap_each(15);
    EXPECT_TRUE(StateManager::IsState<State::Upgrade>()) << "after a pause, the taps are meant for the new button";
    // The setting is shared by all tests in the program, so it must be put back. Nothing after the
    // change above ends the test early, so this line is reached.
    engine::Input::double_tap_time = 0;
}

TEST_F(UpgradeTest, AnUpgradeRaisesTheGradeAndItsHelpersLeave) {
    Open<State::Upgrade>();
    EXPECT_EQ(Screen().CurrentState, Step::ListView);
    // Those in teams and the locked one count as well: being kept stops a creature from helping,
    // but not from rising.
    EXPECT_EQ(Screen().UpgradeableMonsters.size(), 7u);     // all creatures of fire
    EXPECT_EQ(Screen().NonUpgradeableMonsters.size(), 1u);  // the snail has no helpers
    TakePicture("apothecary");
    Tap(kFox);
    EXPECT_EQ(Screen().SelectedMonster, Monster(kFox));
    EXPECT_FALSE(IsSeen("Promote"));
    Press("Stars");
    EXPECT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; })) << "the stars have a tool tip";
    CloseToolTip();

    // Creatures in a team and locked ones can't be chosen. When the slots are full, a tap on another one changes
    // nothing.
    for (const int kept : {kInTeam, kInArena, kLocked}) {
        Tap(kept);
        CloseToolTip();
    }
    EXPECT_TRUE(Screen().Content->GetCurrentMaterialData().empty());
    Tap(kHen);
    Tap(kCandle);
    CloseToolTip();
    // The fox has one slot at this grade. The hen filled it, so the tap on the candle must neither
    // replace her nor add a second helper.
    EXPECT_EQ(Screen().Content->GetCurrentMaterialData(), std::vector{Monster(kHen)});
    TakePicture("apothecary_helpers");
    // The screen shows the present attack, and beside it the gain.
    const int attack = Monster(kFox)->Attack;
    const auto& changes = *Screen().Content->GetObject()->GetInChildren<UpgradeChanges>(true);
    const auto& shown = changes.GetObject()->Part<engine::Text>("Attack/Value");
    // This is a copy, because the text is compared only after the upgrade, when the screen has
    // moved on. The attack above is kept as a plain number for the same reason.
    const std::string more = changes.GetObject()->Part<engine::Text>("Attack/More").Content();
    EXPECT_EQ(shown.Content(), std::to_string(attack));
    Press("Promote");
    EXPECT_EQ(Screen().CurrentState, Step::UpgradeConfirmation);
    RunUntilCalm();
    // The window is looked up at each call, as this is asked for two different helpers. Call it
    // only while the window is open, because the result of Find isn't checked.
    const auto is_marked = [] { return Object::Find("Sure")->Child("Panel/Content/Helpers/1/Things")->ActiveSelf(); };
    EXPECT_TRUE(is_marked()) << "the player gets something back for the hen's levels";
    Press("Cancel");
    RunUntilCalm();
    EXPECT_EQ(Screen().CurrentState, Step::MonsterSelected);
    // Cancelling keeps the fox selected but empties the slot, so the suggestion below starts
    // without the hen.
    EXPECT_EQ(Screen().Content->GetCurrentMaterialData().size(), 0u);

    Press("Suggest");
    // The shared pointer keeps the helper's data alive after the upgrade has removed the creature
    // from the collection.
    const auto helper = Screen().Content->GetCurrentMaterialData().at(0);
    EXPECT_NE(helper, Monster(kHen));  // the hen has the highest level
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    // The flag and the badge are set before the helper is spent. Otherwise the check below that
    // the badge is out would prove nothing.
    helper->New = true;  // the badge for new creatures must go out when the helper leaves
    badges.Notify(IGNType::NewMonsterAvailable);
    Press("Promote");
    RunUntilCalm();
    EXPECT_FALSE(is_marked()) << "nothing has been spent on this helper";
    Press("Confirm");
    ASSERT_TRUE(RunUntil([] { return Monster(kFox)->Grade == MonsterGrade::D_Plus; }));
    ExpectSameRecords();
    // The boost is removed from a clone, so the fox's own record stays intact. The attack is then
    // computed anew from that clone. If it was 100 before and comes to 112 without the boost, the
    // screen must have promised "+12".
    const auto without_luck = Monster(kFox)->InitData->Clone();  // a boost comes on top of the promised gain
    without_luck->BoostAttack = 0;
    const int risen = MonsterFactory::Instance()->GenerateMonsterData(without_luck)->Attack;
    EXPECT_EQ("+" + std::to_string(risen - attack), more);
    EXPECT_EQ(UtilityMethods::User()->monster_count, 7);
    EXPECT_FALSE(badges.IsNotificationActive(IGNType::NewMonsterAvailable));
    RunUntilCalm();
    TakePicture("apothecary_risen");
    // Without the hurry the result would be over too soon to test this: one key press and five
    // frames must be enough to leave it.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    EXPECT_TRUE(IsSeen("Rune"));  // the new grade has a place for a rune
    EXPECT_FALSE(IsSeen("Skill"));
    engine::Input::KeyDown(engine::Input::Key::Escape);  // like a tap on "Onwards"
    engine::Loop::RunFrames(5);
    EXPECT_EQ(Screen().CurrentState, Step::MonsterSelected);
    EXPECT_EQ(Screen().SelectedMonster, Monster(kFox));
    Press("Back");
    EXPECT_EQ(Screen().CurrentState, Step::ListView);
}

// Creatures of the same species and grade usually share one result, which is computed only once.
TEST_F(UpgradeTest, CreaturesThatShareAResultAreMarkedCorrectly) {
    // These ids start far above those of SetUp, which end at 7. Four kinds with four grades make
    // 16 creatures, 100 to 115, and grade D occurs twice per kind so that two of them share a
    // result.
    int id = 100;
    for (const unsigned kind : {0u, 3u, 13u, 27u})
        for (const MonsterGrade grade : {MonsterGrade::D, MonsterGrade::D, MonsterGrade::C, MonsterGrade::B_Plus}) {
            auto record = std::make_shared<MonsterInitData>();
            record->mid = id++;
            record->tid = kind;
            record->grd = int(grade);
            MonsterCollection::Instance()->AddMonsterData(record);
        }
    int marked = 0;
    for (const auto& monster : DataLayer::Instance()->PlayerMonsters.List()) {
        // The mark stored with the creature is compared with an answer asked for this creature
        // alone. A result shared between creatures that differ in a way that matters would show up
        // here.
        EXPECT_EQ(monster->CanUpgrade, Screen().IsUpgradable(monster.get())) << monster->MUID;
        marked += monster->CanUpgrade;
    }
    // Both kinds of answer must occur. If all creatures were marked, or none, the comparison above
    // could pass without testing much.
    EXPECT_GT(marked, 0);
    EXPECT_LT(marked, DataLayer::Instance()->PlayerMonsters.Count());
}

// The fox needs two helpers of grade D+, and only the hen has that grade. The text must say that too few suit, and
// not blame locks or rarity: the locked creatures wouldn't suit either.
TEST_F(UpgradeTest, TheScreenSaysThatOneHelperOfTwoIsTooFew) {
    // The record gets its new grade first and then goes back to the collection, so that the values
    // derived from the old grade are renewed.
    for (const auto& [id, grade] : {std::pair(kFox, MonsterGrade::C_Plus), std::pair(kHen, MonsterGrade::D_Plus)}) {
        Monster(id)->InitData->grd = int(grade);
        MonsterCollection::Instance()->ReplaceMonsterData(Monster(id)->InitData);
    }
    for (const int kept : {kCandle, kSpareHen}) Monster(kept)->InitData->IsLocked = true;
    OpenWith(kFox);
    const auto& reason = Screen().Content->GetObject()->Part<engine::Text>("One/Nobody");
    // A hidden label could still hold the right words, so it must be visible before its text
    // counts.
    ASSERT_TRUE(reason.GetObject()->ActiveInHierarchy());
    EXPECT_EQ(reason.Content(), Localise("LOC_UPGRADE_TOO_FEW"));
}

// The collection uses the same tiles, and must not show the highlights of this screen.
TEST_F(UpgradeTest, ChosenHelpersAreNotHighlightedInTheCollection) {
    Open<State::MonsterCollection>();
    OpenWith(kFox);
    Press("Other");
    Tap(kHen);
    Open<State::MonsterCollection>();
    RunUntilCalm();
    const auto tiles = MonsterCollectionSystem::Instance()->ContentComponent->ConveyorGrid->ViewableListItems();
    ASSERT_FALSE(tiles.empty());
    for (const auto& tile : tiles) {
        // The grid can hold tiles of other types and tiles without a creature. They are skipped,
        // and the check above makes sure that there are tiles to look at.
        const auto* item = dynamic_cast<const MonsterCollectionItem*>(tile.Get());
        if (item && item->ItemData) EXPECT_FALSE(item->Highlighted->ActiveSelf()) << *item->ItemData->MUID;
    }
}

TEST_F(UpgradeTest, ShinyCreaturesAreSuggestedLast) {
    // Three others are kept by a team, the arena or a lock, so the hen is the only helper left
    // that doesn't shine. Without the shine she would come last because of her level.
    for (const int shining : {kCandle, kSpareHen}) Monster(shining)->InitData->IsShiny = true;
    OpenWith(kFox);
    Press("Suggest");
    EXPECT_EQ(Screen().Content->GetCurrentMaterialData(), std::vector{Monster(kHen)})
        << "the hen is stronger, but not shiny";
}

TEST_F(UpgradeTest, BackLeadsToTheScreenThatThePlayerCameFrom) {
    Open<State::MonsterCollection>();
    Open<State::Enhance>();
    OpenWith(kCandle);
    EXPECT_EQ(Screen().SelectedMonster, Monster(kCandle));
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    // The screen for levels passes on the creature that it shows.
    const auto shown = EnhanceSystem::Instance()->TargetMonster;
    EnhanceSystem::Instance()->UpgradePressed();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Upgrade>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(Screen().SelectedMonster, shown);
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    // If the player chooses another creature, "back" leads to the list first.
    OpenWith(kCandle);
    Press("Other");
    Tap(kHen);
    EXPECT_EQ(Screen().SelectedMonster, Monster(kHen));
    Press("Back");
    EXPECT_EQ(Screen().CurrentState, Step::ListView);
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    // The collection looks as before.
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    RunUntilCalm();
    // Both screens share their tiles, so it isn't enough that the state has changed: the content
    // for upgrades must be hidden, and the collection's own buttons must be back.
    EXPECT_FALSE(Screen().Content->GetObject()->ActiveInHierarchy());
    EXPECT_TRUE(IsSeen("Team"));
}

TEST_F(UpgradeTest, TheTownOpensUpgradesAndAFullCollectionLeadsToAScreenWhereCreaturesLeave) {
    const auto is_open = [](State::Type screen) {
        return StateManager::CurrentState() == screen && !StateManager::IsChangingState();
    };
    Open<State::Hub>();
    HubController::Instance()->OnTapBuilding(BuildingType::Upgrade);
    EXPECT_TRUE(RunUntil([&] { return is_open(State::Upgrade()); }));
    // The player has to leave the screen for upgrades first. Otherwise the last check would pass
    // at once, even if the button did nothing.
    Open<State::Map>();
    // The refusal also brings up the window whose "Action" button is pressed next. Upgrades and
    // conversion both use up creatures, so either screen will do.
    EXPECT_FALSE(MonsterCollectionSystem::Instance()->CanAddMonster(true, 1000));
    Press("Action");
    EXPECT_TRUE(RunUntil([&] { return is_open(State::Upgrade()) || is_open(State::Conversion()); }));
}

TEST_F(UpgradeTest, AfterDonationsTheListsStillShowMembersOfTeams) {
    // The screen for donations is opened first because the lists share one filter bar. If a filter
    // from there stayed on and hid the two members of teams, the count below would be 5 instead of
    // 7.
    Open<State::Conversion>();
    Open<State::Upgrade>();
    const auto& filter = MonsterCollectionSystem::Instance()->ContentComponent->MonsterFilterBar;
    for (const ElementType element : {ElementType::Fire, ElementType::All}) {
        std::ranges::find(filter->ElementToggles, element, &MonsterFilterBar::ElementToggle::Element)
            ->Toggle->SetIsOn(true);
        EXPECT_EQ(Screen().UpgradeableMonsters.size(), 7u);
        // The snail isn't of fire, so it may appear only when the filter lets all elements
        // through.
        EXPECT_EQ(Screen().NonUpgradeableMonsters.size(), element == ElementType::All ? 1u : 0u);
    }
}

TEST_F(UpgradeTest, NoBadgeAsksForAnUpgradeWhoseHelpersAreLocked) {
    // With these three locked, no creature of fire can be spared: the others are in a team, in the
    // arena or locked already, and the fox can't help itself.
    for (const int helper : {kHen, kCandle, kSpareHen}) Monster(helper)->InitData->IsLocked = true;
    Open<State::MonsterCollection>();
    const auto shows_badge = [] {
        Tap(kFox);
        const auto& sign = Object::Find("MonSelecter")->GetInChildren<MonsterSelecter>(true)->UpgradeNotification;
        const bool is_seen = sign->ActiveInHierarchy();
        EXPECT_EQ(Screen().CanOneOfTheBestRise(), is_seen) << "the town's badge must say the same";
        // The selecter is closed again, so that the next call starts from the plain list and its
        // tap opens a new one.
        MonsterCollectionSystem::Instance()->HideSelecters();
        return is_seen;
    };
    // CanUpgrade stays true although every helper is locked. It doesn't tell whether an upgrade is
    // possible now, so a badge can't rely on it alone.
    EXPECT_TRUE(Monster(kFox)->CanUpgrade);
    EXPECT_FALSE(shows_badge());
    Open<State::Upgrade>();
    EXPECT_TRUE(Screen().UpgradeableMonsters.empty());
    EXPECT_EQ(Screen().CountMonstersThatCanRiseNow(ElementType::All), 0);
    Monster(kSpareHen)->InitData->IsLocked = false;
    Open<State::MonsterCollection>();
    EXPECT_TRUE(shows_badge());
    Open<State::Upgrade>();
    EXPECT_TRUE(engine::Contains(Screen().UpgradeableMonsters, Monster(kFox)));
    EXPECT_FALSE(engine::Contains(Screen().UpgradeableMonsters, Monster(kSpareHen)))
        << "this creature is the only helper, and can't help itself";
    Tap(kSpareHen);
    Screen().Content->ShowMonsterInfo();
    Press("Lock");
    // The list must be worked out again after the panel has changed a lock, without leaving the
    // screen.
    GlobalMonsterInfo::Panel()->Close();
    RunUntilCalm();
    EXPECT_TRUE(Screen().UpgradeableMonsters.empty()) << "the only helper was locked on this screen";
}

TEST_F(UpgradeTest, TheAutomaticUpgradeTakesNobodyFromTheTeams) {
    Open<State::Upgrade>();
    Press("AtOnce");
    RunUntilCalm();
    TakePicture("apothecary_all");
    Press("Confirm");
    ASSERT_TRUE(RunUntil([] { return IsSeen("Risen"); }));
    ExpectSameRecords();
    // GetMonsterData gives null for a creature that has left, so this checks that all four are
    // still there.
    EXPECT_TRUE(Monster(kFox) && Monster(kInTeam) && Monster(kInArena) && Monster(kLocked));
    EXPECT_LT(UtilityMethods::User()->monster_count, 8);
    // "Risen" appears when the result begins, and the words and the button show that it has come
    // to its end. Pressing "Onwards" needs the second wait.
    ASSERT_TRUE(RunUntil([] { return IsSeen("Words") && IsSeen("Onwards"); })) << "the animation must end";
    RunUntilCalm();
    TakePicture("apothecary_all_risen");
    Press("Onwards");
    EXPECT_TRUE(RunUntil([] { return !IsSeen("Risen"); }));
}

class AutomaticUpgradeTest : public GameTest {};

// The game proposes the whale, which is mythical, and not the raindrops. So the tab of its grade must open.
TEST_F(AutomaticUpgradeTest, TheAutomaticUpgradeOpensTheTabOfItsProposal) {
    // The whale is added first and so has id 0, which the last check uses. The raindrops get 1 to
    // 4.
    constexpr unsigned kWhaleKind = 12, kRaindropKind = 8;
    player.AddMonster(kWhaleKind, 1, MonsterGrade::C);
    for (int i = 0; i < 4; ++i) player.AddMonster(kRaindropKind);
    player.user->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::Upgrade>();
    Press("AtOnce");
    RunUntilCalm();
    Press("Confirm");
    EXPECT_TRUE(
        RunUntil([] { return MonsterCollection::Instance()->GetMonsterData(0)->Grade == MonsterGrade::C_Plus; }));
}

// A mythical creature at its highest grade can only try for a boost. A helper of its own species makes that certain.
class LuckTest : public GameTest {};

TEST_F(LuckTest, AtTheHighestGradeACreatureTriesForABoost) {
    constexpr unsigned kWhale = 12, kHen = 3;
    player.AddMonster(0);
    // With health at its maximum, a lucky try can raise only attack or ability. That is why luck()
    // below adds up just these two.
    player.AddMonster(kWhale, 10, MonsterGrade::S_Plus).BoostHealth = 3;  // the maximum
    player.AddMonster(kWhale, 1, MonsterGrade::C);
    player.AddMonster(kHen);
    player.user->lvl = 10;
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    UpgradeSystem& screen = *UpgradeSystem::Instance();
    // The creature is fetched anew each time, because an upgrade may put a new object in its
    // place.
    const auto whale = [] { return MonsterCollection::Instance()->GetMonsterData(1); };
    const auto try_with = [&](const char* helper, const char* picture) {
        screen.SetTargetMonster(whale());
        Open<State::Upgrade>();
        Press(helper);
        RunUntilCalm();
        TakePicture(std::string(picture) + "_choice");
        Press("Try");
        RunUntilCalm();
        TakePicture(std::string(picture) + "_sure");
        // The count is taken just before confirming. When it has dropped by one, the helper is
        // gone and the result has arrived, whether lucky or not.
        const int count = UtilityMethods::User()->monster_count;
        Press("Confirm");
        ASSERT_TRUE(RunUntil([&] { return UtilityMethods::User()->monster_count == count - 1; }));
        RunUntilCalm();
        TakePicture(picture);
        Press("Onwards");
        RunUntilCalm();
        Open<State::Map>();
    };
    // The hen gives only a chance, so the seed decides that the first try fails. If the game draws
    // random numbers in another order, this may need a different seed.
    engine::SeedSharedRandom(5);
    try_with("Monster3Button", "not_lucky");
    const auto luck = [&] { return whale()->InitData->BoostAttack + whale()->InitData->BoostAbility; };
    EXPECT_EQ(luck(), 0);
    try_with("Monster2Button", "lucky");
    EXPECT_GT(luck(), 0);
    const engine::Object& changes = *screen.Content->Moment->GetObject()->Child("Changes");
    EXPECT_TRUE(changes.Child("Health/Full")->ActiveSelf());
    EXPECT_FALSE(changes.Child("Attack/Full")->ActiveSelf());
    const MonsterInitData& now = *whale()->InitData;
    EXPECT_TRUE(changes.Child("Health/Boosted")->ActiveSelf());
    // Which of the two values rose depends on chance, so the mark is compared with the record.
    // Health is marked in any case, because its boost was there before.
    EXPECT_EQ(changes.Child("Attack/Boosted")->ActiveSelf(), now.BoostAttack > 0);
    EXPECT_EQ(whale()->Grade, MonsterGrade::S_Plus);
}

}  // namespace game
