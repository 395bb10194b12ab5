// The screen on which a creature gains levels, with the content that ships.
#include "bodies/figure.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/player_tag_team.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/battle_table_entry.h"
#include "content/types/object_type.h"
#include "data/layer/stash.h"
#include "data/messages/monsters.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/anim/animated.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "map/map_manager.h"
#include "monsters/progression/enhance_content.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/view/monster_info_panel.h"
#include "online/orvane_accounts.h"
#include "server/core/dev_server_rewards.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;
using engine::Object;

// Records the requests to lock or unlock a creature.
class Locks final : public ListenerHandlerComponent<IMessageHandler<MLockMonster, MsgSender::Client>> {
public:
    // Kept in the order of arrival, so a test can check how many requests were sent and which
    // state each one carried.
    std::vector<MLockMonster::CMsg> Requests;

private:
    engine::Routine Handle(MLockMonster::CMsg request) override {
        Requests.push_back(request);
        co_return;
    }
};

// Starts the game with three creatures, won battles and some coins, but without stones, which a
// test adds as it needs them. Tests open the screen with OpenWith and then press buttons or call
// the screen directly. GrantLevels answers requests for levels with fixed results; a test that
// doesn't call it leaves them to whatever else handles them.
class EnhanceTest : public GameTest {
protected:
    static constexpr unsigned kFox = 0, kKettle = 5;  // the kettle is rare enough to lead a team

    void SetUp() override {
        GameTest::SetUp();
        player.purse->SoftCurrency = 500;
        // With only battles 0 to 4 won, a lack of stones shows "LaterStones". Tests that need the
        // way to a battle or the market also win battle 5.
        for (int battle = 0; battle <= 4; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
        // The order matters: the creatures get the ids 0, 1 and 2, which Monster() takes and the
        // team string below lists.
        player.AddMonster(kFox, 1, MonsterGrade::D_Plus);
        player.AddMonster(kKettle, 2, MonsterGrade::C);
        player.AddMonster(kFox);
        player.user->teams = "0,1,2|-1,-1,-1|-1,-1,-1";
        StartGame();
        // The creatures may reach the collection some frames after the start, and the tests use
        // the result of Monster() without checking for null.
        ASSERT_TRUE(RunUntil([] { return Monster(1) != nullptr; }));
    }
    // Adds to what the client's purse already holds. ElementType::All stands for the wild stones.
    static void Give(ElementType element, int stones) {
        Purse().AddSubCurrency<ContentManaStoneData>(ContentManaStoneData::GetManaStonePID(element), stones);
    }
    // Opens the screen with this creature, from the collection.
    static void OpenWith(int muid) {
        Open<State::MonsterCollection>();
        // The target is chosen before the screen opens, so that the screen starts with this
        // creature and not with its default, the player's first one.
        Screen().SetTargetMonster(Monster(muid), true);
        Open<State::Enhance>();
        // The creature's object can arrive later than the state changes, and some tests use it at
        // once.
        ASSERT_TRUE(RunUntil([] { return Screen().ContentComponent->TargetMonsterObject; }));
    }
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static std::shared_ptr<MonsterData> Monster(int muid) {
        return MonsterCollection::Instance()->GetMonsterData(muid);
    }
    static EnhanceSystem& Screen() { return *EnhanceSystem::Instance(); }
    // A part that doesn't exist counts as not seen, and so does one whose parent is hidden.
    static bool IsSeen(const std::string& name) {
        const Object* object = Object::Find(name);
        return object && object->ActiveInHierarchy();
    }

    // Replies in place of the server: grants the requested level, always for the same price.
    static FakeHandler<MLevelUp>& GrantLevels() {
        return ReplyWith<MLevelUp>([](const MLevelUp::CMsg& request) {
            // A copy keeps the other fields of the record and leaves the creature unchanged until
            // the reply is handled.
            const auto grown = Monster(request.MonsterID)->InitData->Copy();
            grown->lvl = request.DesiredLevel;
            // The reply calls the creature unlocked whatever the player has chosen. The tests for
            // locks need this to see whether a new level undoes a lock.
            grown->IsLocked = false;
            const unsigned stone = ContentManaStoneData::GetManaStonePID(Monster(request.MonsterID)->Element);
            const auto source = RewardSourceType::MonsterLevelUp;
            // Negative quantities take something away: 4 stones of the creature's own element and
            // 45 coins, however many levels are requested. So 7 stones become 3 after one reply.
            return MLevelUp::SMsg{
                .NewInitData = engine::ToJson(*grown),
                .Results = {{.RewardType = ZXObjectType::ManaStone,
                             .Quantity = -4,
                             .ObjectId = stone,
                             .TrackingSource = source},
                            {.RewardType = ZXObjectType::SoftCurrency, .Quantity = -45, .TrackingSource = source}}};
        });
    }
};

TEST_F(EnhanceTest, ALevelCostsStonesAndRaisesTheAttack) {
    Give(ElementType::Fire, 7);
    Open<State::MonsterCollection>();
    RunUntilCalm();
    Press("Monster0Button");
    RunUntilCalm();
    Press("Raise");
    // Being in the state isn't enough, as the change to it may still be running when the state is
    // already reported.
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    TakePicture("growth");

    auto& server = GrantLevels();
    // Read before the press, because the granted level changes the creature's values.
    const int attack = Monster(0)->Attack;
    int grown = 0;
    Screen().LevelUpEnd.Add(&Screen(), [&] { ++grown; });
    // The animations must not be hurried here, so that the 14 pictures, 8 frames apart, show
    // stages of the growth over 112 frames.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    for (int i = 0; i < 14; ++i) {
        engine::Loop::RunFrames(8);
        TakePicture("growing_" + std::to_string(i));
    }
    ASSERT_EQ(grown, 1);
    ASSERT_EQ(server.Requests.size(), 1u);
    EXPECT_EQ(std::pair(server.Requests[0].CurrentLevel, server.Requests[0].DesiredLevel), std::pair(1, 2));
    EXPECT_EQ(Monster(0)->Level, 2);
    EXPECT_GT(Monster(0)->Attack, attack);
    EXPECT_EQ(TextOf("Held"), "3");
    EXPECT_FALSE(IsSeen("LevelUp"));  // three stones aren't enough for another level
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
}

TEST_F(EnhanceTest, ThreeQuickTapsGiveThreeLevels) {
    Give(ElementType::Fire, 50);
    OpenWith(0);
    auto& server = GrantLevels();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    // The taps are 5 frames apart and the animations aren't hurried, so a tap can come while an
    // earlier level is still being shown. None may be lost: 1 + 3 = 4.
    for (int tap = 0; tap < 3; ++tap) {
        Press("LevelUp");
        engine::Loop::RunFrames(5);
    }
    EXPECT_TRUE(RunUntil([] { return Monster(0)->Level == 4; }));
    // Leaves time for a surplus request to turn up. Without this wait, a fourth one could come
    // after the count is checked.
    engine::Loop::RunFrames(120);
    EXPECT_EQ(server.Requests.size(), 3u);
}

TEST_F(EnhanceTest, LeavingDuringTheAnimationKeepsTheNewLevel) {
    Give(ElementType::Fire, 7);
    OpenWith(0);
    GrantLevels();
    int grown = 0;
    Screen().LevelUpEnd.Add(&Screen(), [&] { ++grown; });
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    // Four frames are few enough that the player leaves while the level is still being animated.
    engine::Loop::RunFrames(4);
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    // LevelUpEnd must be raised although the screen is gone, and just once. The extra frames give
    // a second raise the time to show.
    engine::Loop::RunFrames(60);
    EXPECT_EQ(Monster(0)->Level, 2);
    EXPECT_EQ(grown, 1);
}

TEST_F(EnhanceTest, TheScreenSaysWhatTheNextLevelNeeds) {
    struct Case {
        const char* name;
        int level;
        MonsterGrade grade;
        int stones, wild_stones;
        const char* seen;  // the only one of `all` that is shown
    };
    // These parts exclude each other. A case looks at all six, so it also fails if a second one is
    // shown beside the right one.
    const std::vector<std::string> all = {"LevelUp", "MoreStones", "LaterStones", "NotYet", "Grown", "GradeFull"};
    constexpr auto kD = MonsterGrade::D_Plus;
    OpenWith(0);
    // Level 10 also needs wild stones: 50 are enough, 2 aren't. At level 15 grade D_Plus is full
    // and the creature needs a better grade first, while level 40 with grade A is the end of its
    // growth.
    for (const Case& test :
         {Case{"enough", 3, kD, 50, 0, "LevelUp"}, Case{"too_few", 3, kD, 1, 0, "LaterStones"},
          Case{"odd_level", 10, kD, 50, 50, "LevelUp"}, Case{"market_closed", 10, kD, 50, 2, "LaterStones"},
          Case{"grade_full", 15, kD, 50, 50, "GradeFull"}, Case{"grown_up", 40, MonsterGrade::A, 50, 50, "Grown"}}) {
        SCOPED_TRACE(test.name);
        // Give adds to what is there, so stones left from the case before would falsify this one.
        Purse().SubData = {};
        Give(ElementType::Fire, test.stones);
        Give(ElementType::All, test.wild_stones);
        const auto record = Monster(0)->InitData->Copy();
        record->lvl = test.level;
        record->grd = int(test.grade);
        MonsterCollection::Instance()->ReplaceMonsterData(record);
        // The record and the purse were changed without the screen's knowledge. It has to be given
        // the creature again and refreshed, or it would go on showing the case before.
        Screen().SetTargetMonster(Monster(0), true);
        Screen().Refresh();
        RunUntilCalm();
        TakePicture(std::string("needs_") + test.name);
        for (const std::string& part : all) EXPECT_EQ(IsSeen(part), part == test.seen) << part;
        // Among these cases, level 10 is the one whose next level takes wild stones, whether the
        // player has enough of them or not.
        EXPECT_EQ(IsSeen("WildLevel"), test.level == 10);
        EXPECT_TRUE(IsSeen("Rating"));
    }
}

// The button leads to a battle that gives the missing stones. If only wild stones are missing, it leads to the market.
TEST_F(EnhanceTest, MissingStonesLeadToABattleOrToTheMarket) {
    UtilityMethods::User()->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    OpenWith(0);
    // With battle 5 won, node 6 is the one that offers the missing stones.
    EXPECT_EQ(Screen().ResourceNodeID, 6);
    auto& server = GrantLevels();
    Screen().EnhancePressed();
    RunUntilCalm();
    EXPECT_TRUE(server.Requests.empty()) << "there are no stones for a level";
    const auto record = Monster(0)->InitData->Copy();
    record->lvl = 10;
    MonsterCollection::Instance()->ReplaceMonsterData(record);
    // Now the fire stones suffice and just the wild ones are missing, so the same button must lead
    // to the shop instead of a battle.
    Give(ElementType::Fire, 50);
    Screen().SetTargetMonster(Monster(0), true);
    Screen().Refresh();
    RunUntilCalm();
    Press("MoreStones");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>(); }));
}

TEST_F(EnhanceTest, TapsAfterTheLastPossibleLevelDontLeaveTheScreen) {
    UtilityMethods::User()->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    // Enough for one level: 7 - 4 = 3 stones remain, too few for the next, so "MoreStones" takes
    // the place of "LevelUp".
    Give(ElementType::Fire, 7);
    Open<State::Hub>();
    Open<State::Map>();  // the map opens the next node
    ASSERT_TRUE(RunUntil([] { return MapManager::Instance()->IsCalm(); }));
    OpenWith(0);
    GrantLevels();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    // The later taps must hit this very spot, whatever is shown there by then. Pressing a button
    // by its name would look for the button instead.
    const engine::Vec2 place = engine::Input::PointerPosition();
    ASSERT_TRUE(RunUntil([] { return IsSeen("MoreStones"); }));
    for (int tap = 0; tap < 5; ++tap) {
        engine::Input::Press(place);
        engine::Input::Release(place);
        engine::Loop::RunFrames(30);  // a second between taps
    }
    EXPECT_TRUE(StateManager::IsState<State::Enhance>());
    // A press meant for this button does leave the screen, so the taps before had no effect
    // although the button works.
    Press("MoreStones");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>(); }))
        << "the player returns to the creature that needs the stones";
    // Compares ids and not objects, because the granted level may have replaced the creature's
    // data.
    EXPECT_EQ(Screen().TargetMonster->MUID, Monster(0)->MUID);
}

TEST_F(EnhanceTest, AtTheHighestLevelTheButtonForLevelsIsHidden) {
    Give(ElementType::Fire, 5000);
    Give(ElementType::All, 500);
    Purse().SoftCurrency = 100'000;
    const auto record = Monster(0)->InitData->Copy();
    // One level below the limit of 40 that grade A allows, so a single press reaches it. The purse
    // is filled so that neither stones nor coins can stop it.
    record->lvl = 39;
    record->grd = int(MonsterGrade::A);
    MonsterCollection::Instance()->ReplaceMonsterData(record);
    GrantLevels();
    OpenWith(0);
    Press("LevelUp");
    ASSERT_TRUE(RunUntil([] { return Monster(0)->IsAtMaxLevel(); }));
    RunUntilCalm();
    TakePicture("grown_up");
    EXPECT_FALSE(IsSeen("LevelUp"));
    EXPECT_TRUE(IsSeen("Grown"));
}

TEST_F(EnhanceTest, NoRequestIsSentWithoutEnoughCoins) {
    Give(ElementType::Fire, 50);
    auto& server = GrantLevels();
    OpenWith(0);
    // Lowered after the screen has opened. The 50 stones are enough, so coins are the one thing
    // that is missing.
    Purse().SoftCurrency = 20;
    Press("LevelUp");
    RunUntilCalm();
    TakePicture("too_few_coins");
    EXPECT_TRUE(PopUpHandler::Instance()->HasActivePopup());
    EXPECT_TRUE(server.Requests.empty());
    // The coins must be there before the event is raised, because the event makes the screen try
    // the refused level again. The request then follows without another press.
    Purse().SoftCurrency = 1000;
    PopUpHandler::Instance()->OnCurrencyConversionSuccessEvent.Raise();
    EXPECT_TRUE(RunUntil([&] { return server.Requests.size() == 1; }));
}

TEST_F(EnhanceTest, ANewLeaderCountsAtOnceButOnlyALastingLockIsSent) {
    Give(ElementType::Fire, 50);
    Give(Monster(1)->Element, 50);
    // The handler is a component, so it needs an object to sit on before it can receive messages.
    auto& locks = *Object::Create("Locks", *engine::Scene::Boot())->Add<Locks>();
    // Reads the team of the user data afresh at each call, so it shows changes as soon as they are
    // made there.
    const auto team = [] { return UtilityMethods::User()->UserTeamData.GetCurrentTeamData()->Members; };
    OpenWith(0);
    EXPECT_FALSE(IsSeen("Keep"));  // the first creature can never leave
    EXPECT_FALSE(IsSeen("Lead"));
    Press("Next");
    ASSERT_TRUE(RunUntil([] { return Screen().ContentComponent->TargetMonsterObject; }));
    EXPECT_EQ(Screen().TargetMonster, Monster(1));
    TakePicture("rare_one");
    Press("Keep");
    Press("Keep");
    Press("Lead");
    // The creature takes the first place and the old leader moves to where it stood, so 0, 1, 2
    // becomes 1, 0, 2. This holds before the screen is left.
    EXPECT_EQ(team(), (std::vector{1, 0, 2}));
    EXPECT_FALSE(IsSeen("Lead"));
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    EXPECT_TRUE(locks.Requests.empty());  // locked and unlocked again
    EXPECT_EQ(team(), (std::vector{1, 0, 2}));

    // The reply about the new level doesn't know of the lock yet, and must not undo it.
    GrantLevels();
    OpenWith(1);
    Press("Keep");
    Press("LevelUp");
    ASSERT_TRUE(RunUntil([] { return Monster(1)->Level == 3; }));
    engine::Loop::RunFrames(30);  // the lock is sent meanwhile
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    // The lock was pressed before the level was granted, and the reply called the creature
    // unlocked. One request with a true state shows that the lock outlived the reply, and that
    // leaving the screen didn't send it again.
    ASSERT_EQ(locks.Requests.size(), 1u);
    EXPECT_TRUE(locks.Requests[0].LockedState);

    // Opened from the map, as by a tutorial, the screen shows the player's first creature, not the one shown last.
    Open<State::Map>();
    Open<State::Enhance>();
    EXPECT_EQ(Screen().TargetMonster, Monster(0));
}

// The info panel opens on top of this screen, and has a lock button, too. Each change must be sent exactly once.
TEST_F(EnhanceTest, ALockSetInTheInfoPanelIsKept) {
    Give(Monster(1)->Element, 50);
    GrantLevels();
    auto& locks = *Object::Create("Locks", *engine::Scene::Boot())->Add<Locks>();
    OpenWith(1);
    Screen().ShowMonsterInfo();
    MonsterInfoPanel& info = *GlobalMonsterInfo::Panel();
    info.ToggleLock();
    // Close is called again in each round until a request arrives, so the wait doesn't depend on
    // the panel being ready to close at the first call.
    ASSERT_TRUE(RunUntil([&] {
        info.Close();
        return !locks.Requests.empty();
    }));
    ASSERT_EQ(locks.Requests.size(), 1u);
    EXPECT_TRUE(locks.Requests[0].LockedState);

    Press("LevelUp");
    ASSERT_TRUE(RunUntil([] { return Monster(1)->Level == 3; }));
    // The faked reply carries an unlocked record, so the screen has to put the lock back on the
    // new data.
    EXPECT_TRUE(Monster(1)->InitData->IsLocked);
    engine::Loop::RunFrames(60);  // long enough for the lock to be sent again by mistake
    // Unlocks the creature, so leaving has a real change to send. A third request would mean that
    // the lock from the panel was sent twice.
    Press("Keep");
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    ASSERT_EQ(locks.Requests.size(), 2u);
    EXPECT_FALSE(locks.Requests[1].LockedState);
}

// The player may close the game on this screen or on the info panel. So a changed lock is sent after a second.
TEST_F(EnhanceTest, ALockIsSentWhileTheScreenStaysOpen) {
    auto& locks = *Object::Create("Locks", *engine::Scene::Boot())->Add<Locks>();
    OpenWith(1);
    Press("Keep");
    // Nothing closes the screen here, so the request has to come from the passing of time alone.
    ASSERT_TRUE(RunUntil([&] { return locks.Requests.size() == 1; }));
    Screen().ShowMonsterInfo();
    MonsterInfoPanel& info = *GlobalMonsterInfo::Panel();
    // The panel's button changes the same lock as "Keep": the first request locks the creature and
    // this one unlocks it.
    info.ToggleLock();
    ASSERT_TRUE(RunUntil([&] { return locks.Requests.size() == 2; }));
    EXPECT_TRUE(locks.Requests[0].LockedState);
    EXPECT_FALSE(locks.Requests[1].LockedState);
    for (int times = 0; times < 2; ++times) info.ToggleLock();
    // Well beyond the delay of a second, so a needless request would have been sent by now.
    engine::Loop::RunFrames(120);
    EXPECT_EQ(locks.Requests.size(), 2u) << "locked and unlocked again: nothing to send";
}

TEST_F(EnhanceTest, TheScreenClosesAtTheLevelThatADraftWants) {
    Give(ElementType::Fire, 50);
    GrantLevels();
    OpenWith(0);
    // The draft wants level 3 and no particular grade. The first press leads from level 1 to 2,
    // which must leave the screen open; the second reaches 3, and the screen closes without
    // "Back".
    Screen().SetDraftTargets(3, MonsterGrade::Unset);
    Press("LevelUp");
    RunUntilCalm();
    EXPECT_TRUE(StateManager::IsState<State::Enhance>());
    Press("LevelUp");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    EXPECT_EQ(Monster(0)->Level, 3);
}

TEST_F(EnhanceTest, TheNameOfANewTargetIsShownAtOnce) {
    OpenWith(0);
    // No frame runs between this call and the check, so the name must be set during the call and
    // not by a later update.
    Screen().SetTargetMonster(Monster(1), true);
    EXPECT_EQ(Screen().ContentComponent->MonsterName->Content(), Monster(1)->BaseData->InterfaceName);
}

TEST_F(EnhanceTest, HoldingAButtonShowsTheLookOfTheBestGrade) {
    OpenWith(0);
    RunUntilCalm();
    // Looks for the figure at each call, because a change of look may put a new figure in place of
    // the old one.
    const auto look = [] {
        return Screen().ContentComponent->TargetMonsterObject->GetInChildren<bodies::Figure>(true)->Creature();
    };
    // The test calls the button's pointer handlers itself, so that it can leave out steps, such as
    // a release without a press.
    auto& button = *Object::Find("AtItsBest")->Get<MaxGradePreviewButton>();
    EXPECT_EQ(look(), "tindersnap");
    button.OnPress({});
    EXPECT_EQ(look(), "tindersnap+2");
    engine::Loop::RunFrames(60);
    TakePicture("growth_best");
    // Moving off the button must end the preview just as letting go would, or the best look would
    // stay on the screen.
    button.OnExit({});
    EXPECT_EQ(look(), "tindersnap");
    // A pointer that was pressed elsewhere and is let go over the button is no tap: it must change
    // nothing and open no tool tip.
    button.OnEnter({});
    button.OnRelease({});
    EXPECT_EQ(look(), "tindersnap");
    EXPECT_FALSE(ToolTipManager::Instance()->IsShowing);
    button.OnPress({});
    button.OnRelease({});
    EXPECT_TRUE(RunUntil([] { return ToolTipManager::Instance()->IsShowing; }))
        << "a short tap shows a tool tip instead";
}

TEST_F(EnhanceTest, EachIconOfACreatureHasAToolTip) {
    const auto record = Monster(1)->InitData->Copy();
    record->lvl = 10;  // the next level makes the special stronger, so the screen shows it, too
    MonsterCollection::Instance()->ReplaceMonsterData(record);
    OpenWith(1);
    // The creature has to lead the team for the "Leads" sign to be there. This also brings up a
    // pop-up, which must be gone before the signs are pressed.
    Press("Lead");
    ASSERT_TRUE(RunUntil([] { return !InformationPopUp::Instance()->IsShown(); }));  // it covers tool tips
    // Pairs a sign with the key of its text. The bubble may say more before that text, so just its
    // end is compared.
    const std::pair<const char*, const char*> signs[] = {
        {"Element", "TOOLTIP_ELEMENT_FIRE"},    {"Stars", "TOOLTIP_RARITY_RARE"},    {"Grade", "TOOLTIP_GRADE"},
        {"Class", "CLASS_HEALER_INFO"},         {"Category", "TOOLTIP_TYPE_SPIRIT"}, {"Leads", "TOOLTIP_LEADS"},
        {"Special", "kettlewight_special_info"}};
    ToolTipManager& tips = *ToolTipManager::Instance();
    for (const auto& [sign, words] : signs) {
        Press(sign);
        RunUntilCalm();
        ASSERT_TRUE(tips.CurrentToolTip) << sign;
        TakePicture(std::string("growth_sign_") + sign);
        EXPECT_TRUE(TextOf("Bubble").ends_with(Localise(words))) << sign << ": " << TextOf("Bubble");
        // Closed before the next sign is pressed, or the check for a current tool tip could be met
        // by the one before.
        tips.CloseIfShowing();
        RunUntilCalm();
    }
}

// The server charges the price of each of these levels.
TEST_F(EnhanceTest, SeveralLevelsAtOnceCostAsMuchAsOneByOne) {
    player.purse->SoftCurrency = 500;
    const PlayerRecords records(OrvaneAccounts::UserID());
    // The server keeps its own records, so the stones are added there and stored with PushData.
    // Give then adds the same 100 to the client's purse, so that both sides can pay for the
    // levels.
    const auto give = [](PlayerRecords player) -> engine::Async<void> {
        std::vector<RewardData> presents = {{.RewardType = ZXObjectType::ManaStone,
                                             .Quantity = 100,
                                             .ObjectId = ContentManaStoneData::GetManaStonePID(ElementType::Fire)}};
        co_await DevServerRewards::ApplyRewards(player, presents);
        co_await player.PushData();
    };
    // Keeps the running task, so that the loop can go on until it is done.
    const auto given = give(records);
    ASSERT_TRUE(RunUntil([&] { return given.IsDone(); }));
    Give(ElementType::Fire, 100);
    OpenWith(0);
    // Worked out while the creature is still at level 1, because the price depends on the level in
    // its record. It covers the levels 2, 3 and 4 together.
    const auto price = UtilityMethods::GetLevelUpPrice(*Monster(0)->InitData, 4);
    const int coins = Purse().SoftCurrency;
    EXPECT_FALSE(IsSeen("Less"));
    // The projected level starts at 2, one above the current level, so two steps make it 4. "Less"
    // is hidden before, as there is nothing lower to choose.
    for (int i = 0; i < 2; ++i) Screen().ProjectLevelIncrementButtonPressed();
    engine::Loop::RunFrames(10);
    TakePicture("growth_several");
    // Something claimed can change the purse and so refresh the screen, but the level chosen by
    // the player must remain.
    StashClaimed.Raise();  // the player has taken something from a letter
    EXPECT_EQ(Screen().CurrentProjectedLevel, 4);
    Press("LevelUp");
    ASSERT_TRUE(RunUntil([] { return Monster(0)->Level == 4; }));
    RunUntilCalm();
    EXPECT_EQ(Purse().SoftCurrency, coins - price.Coins);
    EXPECT_EQ(Monster(0)->Level, 4);
    for (int i = 0; i < 20; ++i) Screen().ProjectLevelIncrementButtonPressed();  // must stop before the coins run out
    // The price is counted from the new level 4 up to wherever the projection stopped, and
    // compared with the coins left after the first purchase.
    const auto most = UtilityMethods::GetLevelUpPrice(*Monster(0)->InitData, Screen().CurrentProjectedLevel);
    EXPECT_LE(most.Coins, Purse().SoftCurrency);
}

// While the button is held, the level keeps rising, up to a limit. Letting go then adds no further level.
TEST_F(EnhanceTest, HoldingThePlusButtonKeepsRaisingTheLevel) {
    Purse().SoftCurrency = 5000;
    Give(ElementType::Fire, 1000);
    OpenWith(0);
    // Returns the level seen while the button is still down. What the release adds shows only
    // afterwards in CurrentProjectedLevel, so a caller can tell the two apart.
    const auto hold = [](const char* name, int frames) {
        const engine::Vec2 place = *engine::Finger::FindPlace(Object::Find(name));
        engine::Input::Press(place);
        engine::Loop::RunFrames(frames);
        const int seen = Screen().CurrentProjectedLevel;
        engine::Input::Release(place);
        RunUntilCalm();
        return seen;
    };
    // Five frames are too short for repeating, so the level is still 2 while the button is down.
    // The release makes it 3.
    EXPECT_EQ(hold("More", 5), 2);
    EXPECT_EQ(Screen().CurrentProjectedLevel, 3) << "a tap adds one level";
    const int seen = hold("More", 45);
    // The projection was 3, and a tap would make it 4. More than 4 before the release means that
    // holding has repeated the step.
    EXPECT_GT(seen, 4);
    EXPECT_EQ(Screen().CurrentProjectedLevel, seen);
    hold("More", 600);
    const int most = Screen().CurrentProjectedLevel;
    EXPECT_GT(most, seen);
    // At the limit the button for more is hidden, even though the finger was still on it.
    EXPECT_FALSE(Screen().ContentComponent->ProjectedLevelUp->ActiveSelf());
    EXPECT_LE(UtilityMethods::GetLevelUpPrice(*Monster(0)->InitData, most).Coins, Purse().SoftCurrency);
    hold("Less", 600);
    // Going down ends at 2, because the lowest level to buy is one above the current level 1.
    EXPECT_EQ(Screen().CurrentProjectedLevel, 2);
    EXPECT_EQ(Monster(0)->Level, 1) << "choosing a level doesn't buy it";
}

// Has no setup of its own, because its tests choose their player before StartGame, which the setup
// of EnhanceTest has already called.
class LevelsTest : public GameTest {};

TEST_F(LevelsTest, AfterADefeatThePlayerCanRaiseCreaturesAndThenReturnsToTheMap) {
    player = TestPlayer::Experienced();
    player.AddMonster(2, 6);
    player.user->UserTeamData.Teams = {{{0, 1}}};
    StartGame();
    EnterBattle();
    TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
    // Stones of three elements, so that the creatures of the team can be raised after the defeat
    // whichever of these elements they have.
    for (const ElementType element : {ElementType::Fire, ElementType::Earth, ElementType::Water})
        DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentManaStoneData>(
            ContentManaStoneData::GetManaStonePID(element), 100);
    // Ends the battle without playing it. The health must be zero before the check for a loss,
    // which otherwise would find fighters still standing.
    for (const auto& fighter : fight.PlayerTeam->Combatants) fighter->SetCurrentHealth(0);
    fight.TypedCombatFlow->ForceTeamLossCheck(fight.PlayerTeam.Get());
    ASSERT_TRUE(RunUntil([] { return Object::Find("Defeat") != nullptr; }));
    RunUntilCalm();
    Press("Enhance");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    TakePicture("after_defeat");
    // Goes through the screen's content at each call, because that content may be missing for a
    // while when the screen is opened again.
    const auto has_next_button = [] {
        const auto& screen = EnhanceSystem::Instance()->ContentComponent;
        return screen && screen->NextMonsterButton && screen->NextMonsterButton->ActiveSelf();
    };
    EXPECT_TRUE(RunUntil(has_next_button));
    // The visit to the upgrade screen and back must not make the game forget that the player came
    // from a battle.
    EnhanceSystem::Instance()->UpgradePressed();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Upgrade>() && !StateManager::IsChangingState(); }));
    Press("Back");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    EXPECT_TRUE(RunUntil(has_next_button)) << "the button is missing after a visit to the screen for upgrades";
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    // Passing through the hub ends the way back to the battle, so the screen opened from there
    // must not offer the next creature.
    Open<State::Hub>();
    Open<State::Enhance>();
    RunUntilCalm();
    EXPECT_FALSE(has_next_button()) << "the player no longer comes from a battle";
}

// With the server that ships.
TEST_F(LevelsTest, ALevelIsGrantedByTheServer) {
    player = TestPlayer::Experienced();
    player.AddMonster(3);  // a common creature of level 1: the player has enough stones for it
    StartGame();
    const auto& monsters = *MonsterCollection::Instance();
    ASSERT_TRUE(RunUntil([&] { return monsters.Loaded(); }));
    const auto all = monsters.GetMonstersList();
    // Takes the first creature that can gain a level, so the test doesn't depend on which
    // creatures the experienced player has or on their ids.
    const auto target = std::ranges::find_if(all, &MonsterData::CanLevelUp);
    ASSERT_NE(target, all.end());
    // The id and the level are copied now, since the granted level may change or replace the
    // creature's data. The id then finds the creature again.
    const int muid = (*target)->MUID, level = (*target)->Level;
    const int coins = DataLayer::Instance()->UserCurrencyData->SoftCurrency;
    EnhanceSystem::Instance()->SetTargetMonster(*target, true);
    Open<State::Enhance>();
    Press("LevelUp");
    EXPECT_TRUE(RunUntil([&] { return monsters.GetMonsterData(muid)->Level == level + 1; }));
    // The price is up to the server, so the test asks just that coins were taken.
    EXPECT_LT(DataLayer::Instance()->UserCurrencyData->SoftCurrency, coins);
}
