// The screen on which a creature grows, with the content that ships.
#include "battle/select/company.h"
#include "bodies/figure.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/system/tag_team_combat_system.h"
#include "combat/team/player_tag_team.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"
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
#include "ui/popups/tool_tip.h"
#include "ui/popups/tool_tip_manager.h"

using namespace game;
using engine::Object;

// Hears which locks the server is told of.
class Locks final : public ListenerHandlerComponent<IMessageHandler<MLockMonster, MsgSender::Client>> {
public:
    std::vector<MLockMonster::CMsg> Requests;

private:
    engine::Routine Handle(MLockMonster::CMsg request) override {
        Requests.push_back(request);
        co_return;
    }
};

class EnhanceTest : public GameTest {
protected:
    static constexpr unsigned kFox = 0, kBadger = 5;  // the second is rare enough to lead

    void SetUp() override {
        GameTest::SetUp();
        player.purse->SoftCurrency = 500;
        for (int battle = 0; battle <= 4; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
        player.AddCreature(kFox, 1, MonsterGrade::D_Plus);
        player.AddCreature(kBadger, 2, MonsterGrade::C);
        player.user->teams = "0,1,-1|-1,-1,-1|-1,-1,-1";
        StartGame();
        ASSERT_TRUE(Run([] { return Creature(1) != nullptr; }));
    }
    static void Give(ElementType element, int stones) {
        Purse().AddSubCurrency<ContentManaStoneData>(ContentManaStoneData::GetManaStonePID(element), stones);
    }
    // From the player's creatures, with this one.
    static void OpenWith(int muid) {
        Open<State::MonsterCollection>();
        Screen().SetTargetMonster(Creature(muid), true);
        Open<State::Enhance>();
        ASSERT_TRUE(Run([] { return Screen().ContentComponent->TargetMonsterObject; }));
    }
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static std::shared_ptr<MonsterData> Creature(int muid) {
        return MonsterCollection::Instance()->GetMonsterData(muid);
    }
    static EnhanceSystem& Screen() { return *EnhanceSystem::Instance(); }
    static bool IsSeen(const std::string& name) {
        const Object* object = Object::Find(name);
        return object && object->ActiveInHierarchy();
    }

    // The server's part: the level that was asked for, for the price of the first.
    static Answer<MLevelUp>& ServerFeeds() {
        return Answers<MLevelUp>([](const MLevelUp::CMsg& request) {
            const auto grown = Creature(request.MonsterID)->InitData->Copy();
            grown->lvl = request.DesiredLevel;
            grown->IsLocked = false;
            const unsigned stone = ContentManaStoneData::GetManaStonePID(Creature(request.MonsterID)->Element);
            const auto source = RewardSourceType::MonsterLevelUp;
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

TEST_F(EnhanceTest, ACreatureOfTheCollectionEatsStonesAndGrows) {
    Give(ElementType::Fire, 7);
    Open<State::MonsterCollection>();
    engine::Loop::RunFrames(60);
    Press("Monster0Button");
    engine::Loop::RunFrames(30);
    Press("Raise");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    engine::Loop::RunFrames(60);
    TakePicture("growth");

    auto& server = ServerFeeds();
    const int attack = Creature(0)->Attack;
    int grown = 0;
    Screen().LevelUpEnd.Add(&Screen(), [&] { ++grown; });
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    for (int i = 0; i < 14; ++i) {
        engine::Loop::RunFrames(8);
        TakePicture("growing_" + std::to_string(i));
    }
    ASSERT_EQ(grown, 1);
    ASSERT_EQ(server.Requests.size(), 1u);
    EXPECT_EQ(std::pair(server.Requests[0].CurrentLevel, server.Requests[0].DesiredLevel), std::pair(1, 2));
    EXPECT_EQ(Creature(0)->Level, 2);
    EXPECT_GT(Creature(0)->Attack, attack);
    EXPECT_EQ(TextOf("Held"), "3");
    EXPECT_FALSE(IsSeen("LevelUp"));  // three don't make another level
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
}

TEST_F(EnhanceTest, EachOfThreeQuickTapsIsALevel) {
    Give(ElementType::Fire, 50);
    OpenWith(0);
    auto& server = ServerFeeds();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    for (int tap = 0; tap < 3; ++tap) {
        Press("LevelUp");
        engine::Loop::RunFrames(5);
    }
    EXPECT_TRUE(Run([] { return Creature(0)->Level == 4; }));
    engine::Loop::RunFrames(120);
    EXPECT_EQ(server.Requests.size(), 3u);
}

TEST_F(EnhanceTest, WhoLeavesWhileTheStonesFlyHasALargerCreatureAllTheSame) {
    Give(ElementType::Fire, 7);
    OpenWith(0);
    ServerFeeds();
    int grown = 0;
    Screen().LevelUpEnd.Add(&Screen(), [&] { ++grown; });
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    engine::Loop::RunFrames(4);
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
    engine::Loop::RunFrames(60);
    EXPECT_EQ(Creature(0)->Level, 2);
    EXPECT_EQ(grown, 1);
}

TEST_F(EnhanceTest, SaysWhatTheNextLevelNeeds) {
    struct Case {
        const char* name;
        int level;
        MonsterGrade grade;
        int stones, odd_stones;
        const char* seen;  // of these, and no other
    };
    const std::vector<std::string> all = {"LevelUp", "MoreStones", "LaterStones", "NotYet", "Grown", "GradeFull"};
    constexpr auto kD = MonsterGrade::D_Plus;
    OpenWith(0);
    for (const Case& one :
         {Case{"enough", 3, kD, 50, 0, "LevelUp"}, Case{"too_few", 3, kD, 1, 0, "LaterStones"},
          Case{"odd_level", 10, kD, 50, 50, "LevelUp"}, Case{"market_closed", 10, kD, 50, 2, "LaterStones"},
          Case{"grade_full", 15, kD, 50, 50, "GradeFull"}, Case{"grown_up", 40, MonsterGrade::A, 50, 50, "Grown"}}) {
        SCOPED_TRACE(one.name);
        Purse().SubData = {};
        Give(ElementType::Fire, one.stones);
        Give(ElementType::All, one.odd_stones);
        const auto record = Creature(0)->InitData->Copy();
        record->lvl = one.level;
        record->grd = int(one.grade);
        MonsterCollection::Instance()->ReplaceMonsterData(record);
        Screen().SetTargetMonster(Creature(0), true);
        Screen().Refresh();
        engine::Loop::RunFrames(30);
        TakePicture(std::string("needs_") + one.name);
        for (const std::string& part : all) EXPECT_EQ(IsSeen(part), part == one.seen) << part;
        EXPECT_EQ(IsSeen("WildLevel"), one.level == 10);
        EXPECT_TRUE(IsSeen("Rating"));
    }
}

// To a battle that has such stones as soon as there is one, else to the market.
TEST_F(EnhanceTest, LeadsToMoreStones) {
    UtilityMethods::User()->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    OpenWith(0);
    EXPECT_EQ(Screen().ResourceNodeID, 6);
    auto& server = ServerFeeds();
    Screen().EnhancePressed();
    engine::Loop::RunFrames(30);
    EXPECT_TRUE(server.Requests.empty()) << "nobody grows without stones";
    const auto record = Creature(0)->InitData->Copy();
    record->lvl = 10;
    MonsterCollection::Instance()->ReplaceMonsterData(record);
    Give(ElementType::Fire, 50);
    Screen().SetTargetMonster(Creature(0), true);
    Screen().Refresh();
    engine::Loop::RunFrames(30);
    Press("MoreStones");
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::Shop>(); }));
}

TEST_F(EnhanceTest, WhoTapsOnceTooOftenStays) {
    UtilityMethods::User()->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    Give(ElementType::Fire, 7);
    Open<State::Hub>();
    Open<State::Map>();  // where the next place opens
    ASSERT_TRUE(Run([] { return MapManager::Instance()->IsCalm(); }));
    OpenWith(0);
    ServerFeeds();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("LevelUp");
    const engine::Vec2 place = engine::Input::PointerPosition();
    ASSERT_TRUE(Run([] { return IsSeen("MoreStones"); }));
    for (int tap = 0; tap < 5; ++tap) {
        engine::Input::Press(place);
        engine::Input::Release(place);
        engine::Loop::RunFrames(30);
    }
    EXPECT_TRUE(StateManager::IsState<State::Enhance>());
    Press("MoreStones");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
    Press("Back");
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::Enhance>(); })) << "he wanted them for somebody";
    EXPECT_EQ(Screen().TargetMonster->MUID, Creature(0)->MUID);
}

TEST_F(EnhanceTest, NothingIsLeftToPressAfterTheLastLevel) {
    Give(ElementType::Fire, 5000);
    Give(ElementType::All, 500);
    Purse().SoftCurrency = 100'000;
    const auto record = Creature(0)->InitData->Copy();
    record->lvl = 39;
    record->grd = int(MonsterGrade::A);
    MonsterCollection::Instance()->ReplaceMonsterData(record);
    ServerFeeds();
    OpenWith(0);
    Press("LevelUp");
    ASSERT_TRUE(Run([] { return Creature(0)->IsAtMaxLevel(); }));
    engine::Loop::RunFrames(90);
    TakePicture("grown_up");
    EXPECT_FALSE(IsSeen("LevelUp"));
    EXPECT_TRUE(IsSeen("Grown"));
}

TEST_F(EnhanceTest, AsksForNothingThatThePlayerCantPay) {
    Give(ElementType::Fire, 50);
    auto& server = ServerFeeds();
    OpenWith(0);
    Purse().SoftCurrency = 20;
    Press("LevelUp");
    engine::Loop::RunFrames(30);
    TakePicture("too_few_coins");
    EXPECT_TRUE(PopUpHandler::Instance()->HasActivePopup());
    EXPECT_TRUE(server.Requests.empty());
    Purse().SoftCurrency = 1000;
    PopUpHandler::Instance()->OnCurrencyConversionSuccessEvent.Raise();
    EXPECT_TRUE(Run([&] { return server.Requests.size() == 1; }));
}

TEST_F(EnhanceTest, ALeaderCountsAtOnceAndALockInTheEnd) {
    Give(ElementType::Fire, 50);
    Give(Creature(1)->Element, 50);
    auto& locks = *Object::Create("Locks", *engine::Scene::Boot())->Add<Locks>();
    const auto team = [] { return UtilityMethods::User()->UserTeamData.GetCurrentTeamData()->Members; };
    OpenWith(0);
    EXPECT_FALSE(IsSeen("Keep"));  // the first one stays anyway
    EXPECT_FALSE(IsSeen("Lead"));
    Press("Next");
    ASSERT_TRUE(Run([] { return Screen().ContentComponent->TargetMonsterObject; }));
    EXPECT_EQ(Screen().TargetMonster, Creature(1));
    TakePicture("rare_one");
    Press("Keep");
    Press("Keep");
    Press("Lead");
    EXPECT_EQ(team(), (std::vector{1, 0, -1}));
    EXPECT_FALSE(IsSeen("Lead"));
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
    EXPECT_TRUE(locks.Requests.empty());  // it is as it was
    EXPECT_EQ(team(), (std::vector{1, 0, -1}));

    // A lock outlives what the server says of the creature meanwhile.
    ServerFeeds();
    OpenWith(1);
    Press("Keep");
    Press("LevelUp");
    ASSERT_TRUE(Run([] { return Creature(1)->Level == 3; }));
    engine::Loop::RunFrames(30);
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
    ASSERT_EQ(locks.Requests.size(), 1u);
    EXPECT_TRUE(locks.Requests[0].LockedState);

    // A lesson that opens the screen means the first creature, whoever was fed last.
    Open<State::Map>();
    Open<State::Enhance>();
    EXPECT_EQ(Screen().TargetMonster, Creature(0));
}

// A lock can also be set in the creature's papers, which lie over this screen: each change is told of once.
TEST_F(EnhanceTest, ALockFromThePapersStays) {
    Give(Creature(1)->Element, 50);
    ServerFeeds();
    auto& locks = *Object::Create("Locks", *engine::Scene::Boot())->Add<Locks>();
    OpenWith(1);
    Screen().ShowMonsterInfo();
    MonsterInfoPanel& papers = *GlobalMonsterInfo::Panel();
    papers.ToggleLock();
    ASSERT_TRUE(Run([&] {
        papers.Close();
        return !locks.Requests.empty();
    }));
    ASSERT_EQ(locks.Requests.size(), 1u);
    EXPECT_TRUE(locks.Requests[0].LockedState);

    Press("LevelUp");
    ASSERT_TRUE(Run([] { return Creature(1)->Level == 3; }));
    EXPECT_TRUE(Creature(1)->InitData->IsLocked);
    engine::Loop::RunFrames(60);
    Press("Keep");
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
    ASSERT_EQ(locks.Requests.size(), 2u);
    EXPECT_FALSE(locks.Requests[1].LockedState);
}

// Whoever closes the game on this screen, or over the papers, has locked him all the same.
TEST_F(EnhanceTest, ALockIsSentAlsoWhenNobodyLeaves) {
    auto& locks = *Object::Create("Locks", *engine::Scene::Boot())->Add<Locks>();
    OpenWith(1);
    Press("Keep");
    ASSERT_TRUE(Run([&] { return locks.Requests.size() == 1; }));
    Screen().ShowMonsterInfo();
    MonsterInfoPanel& papers = *GlobalMonsterInfo::Panel();
    papers.ToggleLock();
    ASSERT_TRUE(Run([&] { return locks.Requests.size() == 2; }));
    EXPECT_TRUE(locks.Requests[0].LockedState);
    EXPECT_FALSE(locks.Requests[1].LockedState);
    for (int times = 0; times < 2; ++times) papers.ToggleLock();
    engine::Loop::RunFrames(120);
    EXPECT_EQ(locks.Requests.size(), 2u) << "nothing has changed in the end";
}

TEST_F(EnhanceTest, ClosesWhenADraftHasWhomItWants) {
    Give(ElementType::Fire, 50);
    ServerFeeds();
    OpenWith(0);
    Screen().SetDraftTargets(3, MonsterGrade::Unset);
    Press("LevelUp");
    engine::Loop::RunFrames(150);
    EXPECT_TRUE(StateManager::IsState<State::Enhance>());
    Press("LevelUp");
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
    EXPECT_EQ(Creature(0)->Level, 3);
}

TEST_F(EnhanceTest, WhoeverIsFedIsSeen) {
    OpenWith(0);
    Screen().SetTargetMonster(Creature(1), true);
    EXPECT_EQ(Screen().ContentComponent->MonsterName->Content(), Creature(1)->BaseData->InterfaceName);
}

TEST_F(EnhanceTest, AHeldFingerShowsHowItWillLookAtItsBest) {
    OpenWith(0);
    engine::Loop::RunFrames(30);
    const auto look = [] {
        return Screen().ContentComponent->TargetMonsterObject->GetInChildren<bodies::Figure>(true)->Creature();
    };
    auto& button = *Object::Find("AtItsBest")->Get<MaxGradePreviewButton>();
    EXPECT_EQ(look(), "tindersnap");
    button.OnPress({});
    EXPECT_EQ(look(), "tindersnap+2");
    engine::Loop::RunFrames(60);
    TakePicture("growth_best");
    button.OnExit({});
    EXPECT_EQ(look(), "tindersnap");
    button.OnEnter({});
    button.OnRelease({});
    EXPECT_EQ(look(), "tindersnap");
    EXPECT_FALSE(ToolTipManager::Instance()->IsShowing);
    button.OnPress({});
    button.OnRelease({});
    EXPECT_TRUE(Run([] { return ToolTipManager::Instance()->IsShowing; })) << "a tap is too short to see it";
}

TEST_F(EnhanceTest, EachSignOfACreatureExplainsItself) {
    OpenWith(1);
    Press("Lead");
    engine::Loop::RunFrames(200);  // that it does is said first
    const std::pair<const char*, const char*> signs[] = {{"Element", "TOOLTIP_ELEMENT_FIRE"},
                                                         {"Stars", "TOOLTIP_RARITY_RARE"},
                                                         {"Grade", "TOOLTIP_GRADE"},
                                                         {"Class", "CLASS_HEALER_INFO"},
                                                         {"Category", "TOOLTIP_TYPE_SPIRIT"},
                                                         {"Leads", "TOOLTIP_LEADS"}};
    ToolTipManager& tips = *ToolTipManager::Instance();
    for (const auto& [sign, words] : signs) {
        Press(sign);
        engine::Loop::RunFrames(30);
        ASSERT_TRUE(tips.CurrentToolTip) << sign;
        TakePicture(std::string("growth_sign_") + sign);
        EXPECT_EQ(tips.CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content(), Localise(words));
        tips.CloseIfShowing();
        engine::Loop::RunFrames(60);
    }
}

// Whatever the client asks for, the server takes the price of each level.
TEST_F(EnhanceTest, SeveralLevelsAtOnceCostWhatTheyCostOneByOne) {
    player.purse->SoftCurrency = 500;
    const PlayerRecords records(OrvaneAccounts::UserID());
    const auto give = [](PlayerRecords player) -> engine::Async<void> {
        std::vector<RewardData> presents = {{.RewardType = ZXObjectType::ManaStone,
                                             .Quantity = 100,
                                             .ObjectId = ContentManaStoneData::GetManaStonePID(ElementType::Fire)}};
        co_await DevServerRewards::ApplyRewards(player, presents);
        co_await player.PushData();
    };
    const auto given = give(records);
    ASSERT_TRUE(Run([&] { return given.IsDone(); }));
    Give(ElementType::Fire, 100);
    OpenWith(0);
    const auto price = UtilityMethods::GetLevelUpPrice(*Creature(0)->InitData, 4);
    const int coins = Purse().SoftCurrency;
    EXPECT_FALSE(IsSeen("Less"));
    for (int i = 0; i < 2; ++i) Screen().ProjectLevelIncrementButtonPressed();
    engine::Loop::RunFrames(10);
    TakePicture("growth_several");
    StashFetched.Raise();  // he has looked into his post
    EXPECT_EQ(Screen().CurrentProjectedLevel, 4);
    Press("LevelUp");
    ASSERT_TRUE(Run([] { return Creature(0)->Level == 4; }));
    engine::Loop::RunFrames(60);
    EXPECT_EQ(Purse().SoftCurrency, coins - price.Coins);
    EXPECT_EQ(Creature(0)->Level, 4);
    for (int i = 0; i < 20; ++i) Screen().ProjectLevelIncrementButtonPressed();  // as far as the purse lasts
    const auto most = UtilityMethods::GetLevelUpPrice(*Creature(0)->InitData, Screen().CurrentProjectedLevel);
    EXPECT_LE(most.Coins, Purse().SoftCurrency);
}

// As far as the purse lasts; and no further than the number that he saw when he let go.
TEST_F(EnhanceTest, AFingerThatStaysOnThePlusCountsOn) {
    Purse().SoftCurrency = 5000;
    Give(ElementType::Fire, 1000);
    OpenWith(0);
    const auto hold = [](const char* name, int frames) {
        const engine::Vec2 place = *engine::Finger::FindPlace(Object::Find(name));
        engine::Input::Press(place);
        engine::Loop::RunFrames(frames);
        const int seen = Screen().CurrentProjectedLevel;
        engine::Input::Release(place);
        engine::Loop::RunFrames(30);
        return seen;
    };
    EXPECT_EQ(hold("More", 5), 2);
    EXPECT_EQ(Screen().CurrentProjectedLevel, 3) << "a tap is one more";
    const int seen = hold("More", 45);
    EXPECT_GT(seen, 4);
    EXPECT_EQ(Screen().CurrentProjectedLevel, seen);
    hold("More", 600);
    const int most = Screen().CurrentProjectedLevel;
    EXPECT_GT(most, seen);
    EXPECT_FALSE(Screen().ContentComponent->ProjectedLevelUp->ActiveSelf());
    EXPECT_LE(UtilityMethods::GetLevelUpPrice(*Creature(0)->InitData, most).Coins, Purse().SoftCurrency);
    hold("Less", 600);
    EXPECT_EQ(Screen().CurrentProjectedLevel, 2);
    EXPECT_EQ(Creature(0)->Level, 1) << "nothing is bought before he says so";
}

class FeedingTest : public GameTest {};

TEST_F(FeedingTest, WhoHasLostABattleCanFeedSomebodyAndIsOnTheMapAfterwards) {
    player = MadeUpPlayer::Experienced();
    player.AddCreature(2, 6);
    player.user->UserTeamData.Teams = {{{0, 1}}};
    StartGame();
    EnterBattle();
    TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
    DataLayer::Instance()->UserGameData->UserTeamData.Teams[0].Members = SuggestTeam(*fight.BattleData);  // the best
    for (const auto& one : fight.PlayerTeam->Combatants) one->SetCurrentHealth(0);
    fight.TypedCombatFlow->ForceTeamLossCheck(fight.PlayerTeam.Get());
    ASSERT_TRUE(Run([] { return Object::Find("Defeat") != nullptr; }));
    Press("Enhance");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    engine::Loop::RunFrames(60);
    TakePicture("after_defeat");
    const auto leads_to_the_others = [] {
        const auto& screen = EnhanceSystem::Instance()->ContentComponent;
        return screen && screen->NextMonsterButton && screen->NextMonsterButton->ActiveSelf();
    };
    EXPECT_TRUE(Run(leads_to_the_others));
    EnhanceSystem::Instance()->UpgradePressed();
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Upgrade>() && !StateManager::IsChangingState(); }));
    Press("Back");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    EXPECT_TRUE(Run(leads_to_the_others)) << "also after a look at the apothecary";
    Press("Back");
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
}

// With the server that ships.
TEST_F(FeedingTest, TheServerFeedsWhomThePlayerFeeds) {
    player = MadeUpPlayer::Experienced();
    player.AddCreature(3);  // a common one on level 1, who wants no more stones than the player has
    StartGame();
    const auto& creatures = *MonsterCollection::Instance();
    ASSERT_TRUE(Run([&] { return creatures.Loaded(); }));
    const auto all = creatures.GetMonstersList();
    const auto hungry = std::ranges::find_if(all, &MonsterData::CanLevelUp);
    ASSERT_NE(hungry, all.end());
    const int muid = (*hungry)->MUID, level = (*hungry)->Level;
    const int coins = DataLayer::Instance()->UserCurrencyData->SoftCurrency;
    EnhanceSystem::Instance()->SetTargetMonster(*hungry, true);
    Open<State::Enhance>();
    Press("LevelUp");
    EXPECT_TRUE(Run([&] { return creatures.GetMonsterData(muid)->Level == level + 1; }));
    EXPECT_LT(DataLayer::Instance()->UserCurrencyData->SoftCurrency, coins);
}
