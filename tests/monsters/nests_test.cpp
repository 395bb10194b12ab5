// The screens of the nests and of the smithy, and the server's replies to random requests.
#include <random>

#include "bodies/figure.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "core/base/dispatcher.h"
#include "core/input_gate.h"
#include "core/messages/session.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/messages/monsters.h"
#include "data/messages/rewards.h"
#include "data/messages/shop.h"
#include "data/monsters/monster_collection.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/rules/prices.h"
#include "data/rules/shop_rules.h"
#include "engine/platform/files.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "monsters/crafting/crafting_content.h"
#include "monsters/crafting/crafting_system.h"
#include "monsters/hatch/egg_hatch.h"
#include "monsters/hatch_system.h"
#include "monsters/incubation/egg_popups.h"
#include "monsters/incubation/incubator.h"
#include "monsters/incubation/incubator_content.h"
#include "monsters/progression/incubator_system.h"
#include "notify/ig_notification_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "server/core/dev_server_rewards.h"
#include "server/core/player_records.h"
#include "shop/shop_item_base.h"
#include "tutorial/tutorial_system.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

// The names of the egg buttons contain this number as text, so a change here must also be made in
// the calls that press or find EggButton-572465059.
constexpr unsigned kSpeckled = 572465059;  // an egg that needs five minutes in a nest

// Fixture for the nests and the smithy with an experienced player. The tests call StartGame
// themselves, which lets them change the player's records beforehand.
class NestsScreenTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
    }
    // The client's copy of the purse, looked up on each call, so that tests can use it before and
    // after a restart. The server keeps its own copy.
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static int Eggs() { return Purse().GetCurrency(Kind::Egg, kSpeckled); }
    // Counts places on the page that is shown, not nests of the player: after a turn of the page,
    // place 0 holds a different nest.
    static Incubator& IncubatorAt(size_t place) { return *IncubatorSystem::Instance()->Content->Incubators[place]; }
    // Steps the game until the engine's clock has moved on by this many seconds, so timers,
    // replies and animations continue in the meantime.
    static void Wait(double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        while (engine::Clock::RealNow() < until) engine::Loop::Step();
    }
    static bool IsReady() {
        return IGNotificationSystem::Instance()->IsNotificationActive(IGNType::IncubationFinished);
    }
    // Needs the screen of the nests to be open and its first place to be free. It returns once
    // that place is incubating. A failed ASSERT in here ends just this method, not the test that
    // called it.
    static void PutAnEggIntoAnIncubator() {
        Press("EggButton-572465059");
        RunUntilCalm();
        TakePicture("nests_options");
        Press("Into");
        ASSERT_TRUE(RunUntil([] { return IncubatorAt(0).State == IncubatorState::Incubating; }));
    }
};

}  // namespace

TEST_F(NestsScreenTest, AnEggIsPutIntoANestAndHatches) {
    StartGame();
    Open<State::Incubation>();
    // Both counts are taken before the egg is used, since the checks below compare against them.
    const int eggs = Eggs(), monsters = DataLayer::Instance()->PlayerMonsters.Count();
    EXPECT_EQ(IncubatorAt(0).State, IncubatorState::Unoccupied);
    EXPECT_EQ(IncubatorAt(1).State, IncubatorState::Purchasable);
    RunUntilCalm();
    TakePicture("nests");
    PutAnEggIntoAnIncubator();
    EXPECT_EQ(Eggs(), eggs - 1);
    Wait(1);
    TakePicture("nests_waiting");
    EXPECT_FALSE(IsReady());

    // The player leaves the nests, so the badge has to appear while their screen is closed.
    Open<State::Map>();
    // The egg needs 300 seconds; the extra one makes sure that the time is over.
    Wait(301);
    EXPECT_TRUE(IsReady());
    Open<State::Incubation>();
    ASSERT_EQ(IncubatorAt(0).State, IncubatorState::ReadyToHatch);
    RunUntilCalm();
    TakePicture("nests_ready");
    Press("Look");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    EXPECT_EQ(HatchSystem::Instance()->PendingEggPID, kSpeckled);
    // The creature already belongs to the player when the scene opens, before its animation has
    // been watched.
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), monsters + 1);
    EggHatch& scene = *HatchSystem::Instance()->EggHatchRef;
    float white = 0;  // the creature is a shape of light at first
    // The condition does work each time it is asked: it notes the brightest white seen so far and
    // taps to hurry the scene. The figure may not exist yet, hence the test for null.
    ASSERT_TRUE(RunUntil([&] {
        const auto* body = scene.GetObject()->GetInChildren<bodies::Figure>();
        if (body) white = std::max(white, body->white);
        scene.Get<engine::TapToHurry>()->OnClick({});
        return scene.CanExitNow;
    }));
    EXPECT_GT(white, 0.5f);
    // The light must have faded completely by the time the player may leave.
    EXPECT_EQ(scene.GetObject()->GetInChildren<bodies::Figure>()->white, 0);
    RunUntilCalm();
    TakePicture("nests_hatched");
    scene.Exit();
    // The new state alone isn't enough: the change must also be over before the nest is checked.
    EXPECT_TRUE(
        RunUntil([] { return StateManager::IsState<State::Incubation>() && !StateManager::IsChangingState(); }));
    EXPECT_EQ(IncubatorAt(0).State, IncubatorState::Unoccupied);
}

TEST_F(NestsScreenTest, AnEggThatIsNoLongerInTheContentLeavesItsNestButIsKept) {
    constexpr unsigned kUnknownEgg = 7;
    StartGame();
    // Changes the server's records directly, without the client's knowledge. The records are
    // passed by value because a coroutine keeps its own copy of such a parameter, while a
    // reference to the temporary below would dangle after the first wait.
    const auto incubate = [](PlayerRecords server) -> engine::Async<void> {
        const auto incubators = co_await server.LoadData<PlayerIncubatorData>();
        incubators->DataList.front()->EggPID = kUnknownEgg;
        // An end one hour ahead means that the egg is still in the middle of its incubation, not
        // ready to hatch.
        incubators->DataList.front()->EndTime = TimerManager::GetTime() + 3600;
        co_await server.PushData();
    };
    const auto done = incubate(PlayerRecords(OrvaneAccounts::UserID()));
    ASSERT_TRUE(RunUntil([&] { return done.IsDone(); }));
    // The client has to load the changed records, which it does when it starts again.
    Restart();
    Open<State::Incubation>();
    EXPECT_EQ(IncubatorAt(0).State, IncubatorState::Unoccupied);
    EXPECT_EQ(Purse().GetCurrency(Kind::Egg, kUnknownEgg), 1) << "the egg must be there if the content has it again";
    ExpectServerInSync();
    // The nest must be usable again, not merely look empty.
    PutAnEggIntoAnIncubator();
}

TEST_F(NestsScreenTest, TheTutorialAboutEggsWaitsUntilThePlayerHasOne) {
    // The tutorial has to be open again before the game starts, as the rest of the test expects it
    // to run.
    player.user->SetTutorialIncomplete(24);
    StartGame();
    TutorialSystem& tutorials = *TutorialSystem::Instance();
    int started = 0;
    // Counts the start of any tutorial, so an unexpected one would make the checks fail, too.
    tutorials.TutorialStartedEvent.Add(&tutorials, [&started](const std::string&) { ++started; });
    // The eggs are set aside so that the first visit happens without them and the second one with
    // them.
    const auto eggs = Purse().SubData;
    Purse().SubData.Clear();
    // The way through the map makes sure that the nests are really entered anew. Then it waits
    // until no tutorial is running, so that the counter is final for this visit.
    const auto come_in = [&] {
        Open<State::Map>();
        Open<State::Incubation>();
        ASSERT_TRUE(RunUntil([&] { return !tutorials.TutorialRunning(); }));
    };
    come_in();
    EXPECT_EQ(started, 0);
    Purse().SubData = eggs;
    come_in();
    EXPECT_EQ(started, 1);
    come_in();
    EXPECT_EQ(started, 1) << "the tutorial must run only once";
}

// Among creatures of one rarity, shiny ones come first.
TEST_F(NestsScreenTest, OfSeveralNewCreaturesTheRarestIsShownFirst) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    std::map<ContentRarity, std::vector<std::shared_ptr<MonsterData>>> by_rarity;
    for (const auto& monster : MonsterCollection::Instance()->GetMonstersList())
        by_rarity[monster->Rarity].push_back(monster);
    // The index operator adds an empty list for a rarity that the player has no creature of, so
    // the sizes must be checked before elements are used.
    const auto &rare = by_rarity[ContentRarity::Rare], &common = by_rarity[ContentRarity::Common];
    ASSERT_TRUE(rare.size() >= 2 && !common.empty());
    rare[1]->InitData->IsShiny = true;
    HatchSystem& hatch = *HatchSystem::Instance();
    // The creatures are handed over in exactly the reverse of the expected order, so the test
    // can't pass unless they are sorted.
    hatch.PendingMonsters = {common[0], rare[0], rare[1]};
    StateManager::ChangeState<State::Hatch>();
    // The scene's reference is null until the scene exists, so it is tested before both uses.
    ASSERT_TRUE(RunUntil([&] {
        if (hatch.EggHatchRef) hatch.EggHatchRef->Get<engine::TapToHurry>()->OnClick({});
        return hatch.EggHatchRef && hatch.EggHatchRef->CanExitNow;
    }));
    // The list is the expected order, and place counts along with it: place 0 must show the shiny
    // rare creature, place 1 the plain rare one and place 2 the common one.
    for (int place = 0; const auto& monster : {rare[1], rare[0], common[0]}) {
        hatch.EggHatchRef->MonsterTapped(place++);
        const std::string kind(engine::EnumName(*monster->Element)), rarity(engine::EnumName(*monster->Rarity));
        EXPECT_EQ(TextsIn("Name"), monster->BaseData->InterfaceName);
        EXPECT_EQ(TextsIn("Line"), kind + " | " + rarity);
        const auto stars = hatch.EggHatchRef->GetObject()->Child("Line/Stars")->Children();
        // The number of lit stars is one more than the number of the rarity, so a rarity with the
        // value 2 lights three.
        EXPECT_EQ(std::ranges::count_if(stars, &engine::Object::ActiveSelf), 1 + int(*monster->Rarity)) << rarity;
        // The order of this list is the order of the texts on the screen, because they are
        // compared as one joined line.
        const std::vector<std::string> stats = {"Level " + engine::ToText(*monster->Level),
                                                "of " + engine::ToText(monster->MaxLevelForGrade()),
                                                WriteCount(monster->Health),
                                                WriteCount(monster->Attack),
                                                LocalisationManager::Instance()->LocalizePercent(monster->Ability),
                                                WriteCount(monster->Rating)};
        EXPECT_EQ(TextsIn("Stats"), engine::Join(stats, " | "));
    }
}

TEST_F(NestsScreenTest, ABoosterHalvesTheTimeOfAnEggInItsNest) {
    StartGame();
    Open<State::Incubation>();
    PutAnEggIntoAnIncubator();
    const unsigned booster = UtilityMethods::GetBoosterPID(BoosterType::HalfHatchingTime);
    Dispatcher::Send(MUserBoosterPurchase::CMsg{.UserID = OrvaneAccounts::UserID(), .BoosterPID = booster});
    const double asked = engine::Clock::RealNow();
    // Half of 300 seconds is 150, and the bound leaves one second of margin.
    ASSERT_TRUE(RunUntil([] { return IncubatorAt(0).Data->TimeRemaining() < 151; }));
    // Without this limit the wait above could also succeed with no booster at work, simply because
    // 149 seconds had passed.
    EXPECT_LT(engine::Clock::RealNow() - asked, 5) << "the booster has halved the time at once";
    const engine::Object& next = *engine::Object::Find("EggButton-572465059");
    EXPECT_EQ(next.Part<engine::Text>("Time").Content(), "2m 30s") << "eggs in the basket show the halved time, too";
    Open<State::Map>();
    // After these 140 seconds, and the less than 5 allowed above, the halved time of 150 isn't
    // over yet. Another 15 bring the total to at least 155.
    Wait(140);
    EXPECT_FALSE(IsReady());
    Wait(15);
    EXPECT_TRUE(IsReady());
}

TEST_F(NestsScreenTest, NestsAreBoughtAndEggsSold) {
    StartGame();
    Open<State::Incubation>();
    // The balance is noted before anything is bought or sold. Gems are compared after the purchase
    // of the nest, coins after the sale of the egg.
    const int gems = Purse().HardCurrency, coins = Purse().SoftCurrency;
    IncubatorAt(1).Buy();
    Press("Confirm");
    ASSERT_TRUE(RunUntil([] { return IncubatorAt(1).State == IncubatorState::Unoccupied; }));
    EXPECT_EQ(Purse().HardCurrency, gems - 50);

    IncubatorSystem::Instance()->Content->GotoSellMode();
    Press("EggButton-572465059");
    RunUntilCalm();
    TakePicture("nests_sell");
    const auto& price = IncubatorSystem::Instance()->Content->EggSellPopup->Amount();
    EXPECT_EQ(price->Content(), "+" + std::to_string(UtilityMethods::GetEggSellValue(kSpeckled)))
        << "the player receives the coins";
    const int eggs = Eggs();
    Press("Buy");
    ASSERT_TRUE(RunUntil([&] { return Eggs() == eggs - 1; }));
    // The number of eggs has changed already, but taps stay limited while the coins are on their
    // way.
    EXPECT_TRUE(EventSystemSingleton::Instance()->InputLimited) << "the coins are still flying";
    // The button is pressed a second time while input is limited. This press must end the wait and
    // must not sell another egg, which the count of eggs below confirms.
    Press("Buy");
    EXPECT_FALSE(EventSystemSingleton::Instance()->InputLimited) << "a tap ends the wait for the coins";
    RunUntilCalm();
    EXPECT_EQ(Eggs(), eggs - 1);
    EXPECT_EQ(Purse().SoftCurrency, coins + UtilityMethods::GetEggSellValue(kSpeckled));

    // A second tap on the pop-up, which is already closing, doesn't put another egg into the second nest.
    PutAnEggIntoAnIncubator();
    // The second nest was bought above and is still free, so an egg placed by mistake would have
    // somewhere to go.
    Press("Into");
    RunUntilCalm();
    // One of the two missing eggs was sold and the other lies in the first nest.
    EXPECT_EQ(Eggs(), eggs - 2);
    EXPECT_EQ(IncubatorAt(1).State, IncubatorState::Unoccupied);
}

TEST_F(NestsScreenTest, AMessageSaysThatAnEggCantBeSold) {
    StartGame();
    Open<State::Incubation>();
    const auto& content = IncubatorSystem::Instance()->Content;
    content->GotoSellMode();
    // This is an egg of another kind, one that can't be sold. The message must open in place of
    // the pop-up for selling.
    Press("EggButton-588878704");
    RunUntilCalm();
    TakePicture("nests_not_for_sale");
    EXPECT_TRUE(engine::Object::Find("(singleton) InformationPopUp")->ActiveInHierarchy());
    EXPECT_FALSE(content->EggSellPopup->GetObject()->ActiveInHierarchy());
}

TEST_F(NestsScreenTest, WithoutEggsTheButtonForSellingIsHidden) {
    StartGame();
    Open<State::Incubation>();
    const auto& sell = IncubatorSystem::Instance()->Content->SellModeButton;
    EXPECT_TRUE(sell->ActiveInHierarchy());
    Purse().SubData.Clear();
    // The purse was emptied directly, without a message that the screen could react to, so the
    // collection is refreshed by hand.
    IncubatorSystem::Instance()->Content->RefreshEggCollection();
    EXPECT_FALSE(sell->ActiveInHierarchy());
    RunUntilCalm();
    TakePicture("nests_empty");
}

TEST_F(NestsScreenTest, TheConfigCanPutEggsForSaleOnTheScreen) {
    StartGame();
    Open<State::Incubation>();
    const IncubatorContent& screen = *IncubatorSystem::Instance()->Content;
    EXPECT_FALSE(screen.EggBundleRoot->GetObject()->ActiveSelf());
    // The setting changes while the screen is closed, and the next visit must show the bundles.
    // The reference to the screen's content is used across both visits.
    Open<State::Map>();
    Global::GConfig->DisplayEggBundlesInIncubator = true;
    Open<State::Incubation>();
    EXPECT_TRUE(screen.EggBundleRoot->GetObject()->ActiveSelf());
    RunUntilCalm();
    TakePicture("nests_bundles");
    const int eggs = Eggs();
    screen.EggBundleRoot->ShopItems.front()->PurchaseItem();
    RunUntilCalm();
    Press("Confirm");
    EXPECT_TRUE(RunUntil([&] { return Eggs() == eggs + 1; }));
    // The configuration is global, so the setting is put back for whatever runs next.
    Global::GConfig->DisplayEggBundlesInIncubator = false;

    const EggSpriteReference& looks = *EggSpriteReference::Instance();
    // The number 9 must give the last picture of the fire eggs, and an element without eggs an
    // empty sprite.
    EXPECT_EQ(looks.GetEggSprite(ElementType::Fire, 9), looks.FireEggs.back());
    EXPECT_EQ(looks.GetEggSprite(ElementType::Inert, 1), engine::Sprite());
}

TEST_F(NestsScreenTest, FurtherNestsAreOnTheNextPage) {
    // The three nests cost 50 + 100 + 200 = 350 gems, so 400 are enough and 50 remain.
    player.purse->HardCurrency = 400;
    StartGame();
    Open<State::Incubation>();
    // Starts at 1 because the player owns the nest at place 0 from the beginning. Each purchase is
    // awaited before the next, so the prices rise in a known order.
    for (size_t place = 1; place < 4; ++place) {
        IncubatorAt(place).Buy();
        Press("Confirm");
        ASSERT_TRUE(RunUntil([&] { return IncubatorAt(place).State == IncubatorState::Unoccupied; }));
    }
    EXPECT_EQ(Purse().HardCurrency, 400 - 50 - 100 - 200) << "each nest costs more than the one before";
    Press("Next");
    // Place 0 now stands for the fifth nest. The four on the first page and the two for sale here
    // make six, so the third place on this page is locked.
    ASSERT_TRUE(RunUntil([] { return IncubatorAt(0).State == IncubatorState::Purchasable; }));
    EXPECT_EQ(IncubatorAt(1).State, IncubatorState::Purchasable);
    EXPECT_EQ(IncubatorAt(2).State, IncubatorState::Locked) << "a player can have six nests at most";
    RunUntilCalm();
    TakePicture("nests_next_page");
    Press("Previous");
    EXPECT_TRUE(RunUntil([] { return IncubatorAt(0).State == IncubatorState::Unoccupied; }));
}

TEST_F(NestsScreenTest, GemsHatchAnEggAtOnce) {
    StartGame();
    Open<State::Incubation>();
    PutAnEggIntoAnIncubator();
    // Read after the egg has gone into its nest, so that the difference below is the price of
    // hurrying alone.
    const int gems = Purse().HardCurrency;
    Press("Knock");
    RunUntilCalm();
    TakePicture("nests_knock");
    Press("Hurry");
    // The game goes straight to the hatching scene, without a press on Look.
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    EXPECT_EQ(Purse().HardCurrency, gems - 3);
}

TEST_F(NestsScreenTest, AnalyticsCountAnEggOnce) {
    StartGame();
    // The log may hold lines from the start of the game. Its length is noted so that only what the
    // reward appends is counted.
    const size_t before = engine::PlayerData().Read("analytics.log").bytes.size();
    RewardReceiver::ApplyReward({.RewardType = Kind::Egg, .Quantity = 1, .ObjectId = kSpeckled});
    const std::string lines = engine::PlayerData().Read("analytics.log").bytes.substr(before);
    EXPECT_EQ(std::ranges::count(lines, '\n'), 1) << lines;
}

TEST_F(NestsScreenTest, ThreeRunesBecomeAStrongerOne) {
    StartGame();
    Open<State::Crafting>();
    const CraftingSystem& crafting = *CraftingSystem::Instance();
    // Nothing has been tapped yet; the selection comes from the smithy itself when it opens.
    EXPECT_EQ(crafting.CurrentRarity, ContentRarity::Mythical)
        << "the smithy must suggest the strongest rune that can be crafted";
    Press("Rune1");  // has no effect: the weakest runes can't be crafted
    EXPECT_EQ(crafting.CurrentRarity, ContentRarity::Mythical);
    Press("Rune5");
    EXPECT_EQ(crafting.CurrentRarity, ContentRarity::Mythical) << "the first tap accepts the suggestion";
    Press("Rune5");
    EXPECT_EQ(crafting.CurrentRarity, ContentRarity::Invalid) << "the second tap deselects the rune";
    EXPECT_EQ(TextOf("Held"), "0");
    Press("Rune5");
    // Both IDs follow from the current selection, so they are read while the rune is selected and
    // kept for the checks after crafting.
    const unsigned source = crafting.GetSourcePID(), wanted = crafting.GetDesiredPID();
    RunUntilCalm();
    TakePicture("smithy");
    Press("Craft");
    ASSERT_TRUE(RunUntil([&] { return Purse().GetCurrency(Kind::Rune, source) == 0; }));
    EXPECT_EQ(Purse().GetCurrency(Kind::Rune, wanted), 4);
    Wait(0.6);  // until the smithy has hidden its effect
    TakePicture("smithy_made");
    // The source runes are used up, so the smithy must show the disabled button.
    EXPECT_TRUE(crafting.ContentComponent->CraftButtonDisabled->GetObject()->ActiveSelf());
    // The rune that was just used up no longer counts as available, which makes this the baseline
    // for the loop.
    const int others = crafting.CraftRuneAvailabilityCount(crafting.CurrentType);
    // The runes are added one by one. With one or two the count stays at others, and the third
    // raises it to others + 1, since true counts as 1 in the sum.
    for (int runes = 1; runes <= 3; ++runes) {
        Purse().AddSubCurrency<ContentRuneData>(source, 1);
        EXPECT_EQ(crafting.CraftRuneAvailabilityCount(crafting.CurrentType), others + (runes == 3)) << runes;
    }

    const auto& kinds = crafting.ContentComponent->RuneTabs;
    const auto other = std::ranges::find_if(kinds, [&](const auto& tab) { return tab->Type != crafting.CurrentType; });
    (*other)->SetType();
    EXPECT_EQ(crafting.CurrentRarity, ContentRarity::Mythical)
        << "the smithy must suggest the strongest rune of the other kind";

    // When the player has taken a present, such as one from a letter, the same tab stays open, even if nothing can be
    // crafted there.
    for (const auto& [id, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (rune->_Type == (*other)->Type)
            Purse().AddSubCurrency<ContentRuneData>(id, -Purse().GetCurrency(Kind::Rune, id));
    (*other)->SetType();
    // The present is empty and exists just on the client: taking it is enough to show that the
    // smithy keeps its tab.
    DataLayer::Instance()->PendingRewards.Add("present", std::make_shared<PendingRewardsData>());
    RemoveFromStash({"present"});
    EXPECT_EQ(crafting.CurrentType, (*other)->Type);
}

// One of three runes was given to a creature since the last visit.
TEST_F(NestsScreenTest, ABadgeGoesOutWhenItsRuneCantBeCraftedAnyMore) {
    StartGame();
    Open<State::Crafting>();
    const IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    EXPECT_TRUE(badges.IsNotificationActive(IGNType::CraftHealingRuneAvailable));
    // The runes are taken away while the smithy is closed, so its badge has to be corrected on the
    // next visit.
    Open<State::Hub>();
    for (const auto& [id, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (rune->_Type == RuneType::RuneHealingSpawn) Purse().AddSubCurrency<ContentRuneData>(id, -1);
    // Entering the smithy must bring the badges up to date; the purse was changed without telling
    // it.
    Open<State::Crafting>();
    EXPECT_FALSE(badges.IsNotificationActive(IGNType::CraftHealingRuneAvailable));
    // The badges for single rarities belong to the kind that is open, so the healing runes are
    // selected before one of them is checked.
    CraftingSystem::Instance()->SetState(RuneType::RuneHealingSpawn);
    EXPECT_FALSE(badges.IsNotificationActive(IGNType::CraftUncommonRuneAvailable));
}

TEST_F(NestsScreenTest, EachTapCraftsARuneButADoubleClickOnlyOne) {
    StartGame();
    Open<State::Crafting>();
    const unsigned source = CraftingSystem::Instance()->GetSourcePID();
    // The taps below should craft 4 * 10 + 3 * 2 + 9 = 55 runes, which takes 165 at three apiece,
    // so 200 are enough.
    const std::vector<RewardData> more = {{.RewardType = Kind::Rune, .Quantity = 200, .ObjectId = source}};
    // Gives the runes on the server. The client gets the same ones separately below, so that both
    // sides hold equal numbers when crafting starts.
    const auto give = [](PlayerRecords server, std::vector<RewardData> runes) -> engine::Async<void> {
        co_await DevServerRewards::ApplyRewards(server, runes);
        co_await server.PushData();
    };
    const auto given = give(PlayerRecords(OrvaneAccounts::UserID()), more);
    ASSERT_TRUE(RunUntil([&] { return given.IsDone(); }));
    RewardReceiver::ApplyRewards(more);
    Wait(1);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    // Taps less than 0.4 seconds apart may now count as a double click. The test sets this back to
    // 0 at its end.
    engine::Input::double_tap_time = 0.4;
    // The button's place is looked up once, so the search can't disturb the rhythm of the taps.
    const engine::Vec2 place = *engine::Finger::FindPlace(engine::Object::Find("Craft"));
    const auto tap = [&](double pause) {
        // The end of the pause is fixed before the press, so any time the tap itself takes is part
        // of the pause and the rhythm stays even.
        const double next = engine::Clock::RealNow() + pause;
        engine::Input::Press(place);
        engine::Input::Release(place);
        RunUntil([next] { return engine::Clock::RealNow() >= next; });
    };
    // Works out the crafted runes from what was used up: if 30 source runes are gone at a cost of
    // 3, the result is 10. The wait lets the last replies arrive first.
    const auto made_by = [&](const std::vector<double>& pauses) {
        const int before = Purse().GetCurrency(Kind::Rune, source);
        for (const double pause : pauses) tap(pause);
        Wait(1);
        return (before - Purse().GetCurrency(Kind::Rune, source)) / CraftingSystem::MinCraftCost;
    };
    for (const double pace : {0.45, 0.6, 0.8, 1.0}) EXPECT_EQ(made_by(std::vector(10, pace)), 10) << pace;
    // Three taps: the first two are close together and craft one rune, and the third comes a
    // second later and crafts another, which makes 2.
    for (const double half : {0.1, 0.2, 0.35}) EXPECT_EQ(made_by({half, 1, half}), 2) << half;
    // Of ten taps, the first two count as one double click, and the eight that follow craft a rune
    // each: 1 + 8 = 9.
    EXPECT_EQ(made_by(std::vector(10, 0.3)), 9) << "steady taps aren't double clicks";
    engine::Input::double_tap_time = 0;
}

// ---- Random requests ----

namespace {

// Sends random requests from a generator with a fixed seed, so a failure can be repeated. A new or
// reordered call to Pick changes all requests after it.
class AnyRequestTest : public NestsScreenTest {
protected:
    // Both ends are included, so Pick(0, 9) has ten outcomes.
    int Pick(int from, int to) { return std::uniform_int_distribution(from, to)(chance_); }
    template <class T>
    unsigned PickOf() {
        // In nine calls of ten this gives an ID from the table, in the tenth a small number from 0
        // to 9, so that the server also has to deal with IDs that may not exist.
        const auto& all = ContentLayer::GetTable<T>()->GetBaseDataList();
        return Pick(0, 9) ? all[size_t(Pick(0, int(all.size()) - 1))]->PID : unsigned(Pick(0, 9));
    }
    // One in three is nonsense, usually far too high. Requests also name nests and eggs that the player doesn't have.
    int PickCount() { return Pick(0, 2) ? Pick(1, 2) : Pick(-7, 2'000'000'000); }

    void AskAnything() {
        const std::string user = OrvaneAccounts::UserID();
        const auto incubator = [this] { return Pick(-1, 4); };
        const auto egg = [this] { return PickOf<ContentSubCurrencyData>(); };
        // Twelve numbers are drawn for eleven kinds of request. Starting an incubation has two of
        // them, so it comes up twice as often as the others.
        switch (Pick(0, 11)) {
            case 0:
            case 1:
                return Dispatcher::Send(
                    MBeginIncubation::CMsg{.UserID = user, .IncubatorID = incubator(), .EggPID = egg()});
            case 2:
                return Dispatcher::Send(MEndIncubation::CMsg{.UserID = user, .IncubatorID = incubator()});
            case 3:
                return Dispatcher::Send(MSkipIncubation::CMsg{.UserID = user, .IncubatorID = incubator()});
            case 4:
                return Dispatcher::Send(
                    MInstantHatching::CMsg{.UserID = user, .EggPID = egg(), .TutorialSkip = Pick(0, 1) == 0});
            case 5:
                return Dispatcher::Send(MSellEggs::CMsg{.UserID = user, .EggPID = egg(), .EggCount = PickCount()});
            case 6:
                return Dispatcher::Send(
                    MIncubationHatchery2xBooster::CMsg{.UserID = user, .IsBoosterActivated = Pick(0, 1) == 0});
            case 7:
                // The casts let values through that lie outside the enumerations, such as -1. The
                // server must cope with them.
                return Dispatcher::Send(MCraftRune::CMsg{.UserID = user,
                                                         .DesiredType = RuneType(Pick(-1, 9)),
                                                         .DesiredRarity = ContentRarity(Pick(-1, 6)),
                                                         .DesiredQuantity = PickCount()});
            case 8:
                // The two picks are independent, so a request may name the same creature twice, or
                // -1.
                return Dispatcher::Send(MConvertMonsters::CMsg{
                    .UserID = user, .MonsterIDs = {Pick(-1, 60), Pick(-1, 60)}, .Option = DonationOption(Pick(0, 2))});
            case 9:  // a present that only tutorials may request
                return Dispatcher::Send(MEnsureGachaTicketAvailable::CMsg{.TicketType = egg()});
            case 10:
                return Dispatcher::Send(MResetGachaTime::CMsg{.GachaPID = PickOf<ContentGachaData>()});
            default:
                return Dispatcher::Send(MSummonMonsterFromWildToken::CMsg{
                    .UserID = user, .TokenRarity = ContentRarity(Pick(-1, 5)), .Count = PickCount()});
        }
    }

    // Runs the game until the work is done and hands over its result. This overload hides the Wait
    // for seconds of the base class, so that one can't be called here by its plain name.
    template <class T>
    static T Wait(engine::Async<T> work) {
        EXPECT_TRUE(RunUntil([&] { return work.IsDone(); }));
        return work.Result();
    }

private:
    std::mt19937 chance_{11};
};

// Counts the server's refusals, which would otherwise end the game. Applies some other replies without their screens.
class ReplyHandler final
    : public ListenerHandlerComponent<IMessageHandler<MDBAccessError, MsgSender::Server>,
                                      IMessageHandler<MConvertMonsters, MsgSender::Server>,
                                      IMessageHandler<MSummonMonsterFromWildToken, MsgSender::Server>> {
public:
    int refused = 0;

private:
    engine::Routine Handle(MDBAccessError::SMsg) override {
        ++refused;
        co_return;
    }
    // The reply carries both sides of the exchange. The creatures must go as well as the rewards
    // come, or the client's collection would differ from the server's at the end.
    engine::Routine Handle(MConvertMonsters::SMsg reply) override {
        for (const int id : reply.RemovedMonsterIDs) MonsterCollection::Instance()->RemoveMonsterData(id);
        RewardReceiver::ApplyRewards(reply.Results);
        co_return;
    }
    engine::Routine Handle(MSummonMonsterFromWildToken::SMsg reply) override {
        RewardReceiver::ApplyRewards(reply.Rewards);
        co_return;
    }
};

// A snapshot of what the player owns, taken before and after the requests. The currencies come
// from the purse passed in, the number of nests from the client's records.
struct Wealth {
    int gems, coins, eggs = 0, incubators;
    long runes = 0;  // counted in runes of the lowest strength

    explicit Wealth(const UserCurrencyData& purse)
        : gems(purse.HardCurrency),
          coins(purse.SoftCurrency),
          incubators(DataLayer::Instance()->PlayerIncubators.Count()) {
        for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentSubCurrencyData>())
            if (item->SubCurrencyType == SubCurrencyType::Egg) eggs += purse.GetCurrency(Kind::Egg, pid);
        // Three runes make one of the next rarity, so a rune weighs 3 to the power of its rarity.
        // Three of rarity 1 weigh 9, just like one of rarity 2, and crafting leaves the sum
        // unchanged.
        for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
            runes += purse.GetCurrency(Kind::Rune, pid) * long(std::pow(3, int(rune->Rarity)));
    }
};

}  // namespace

TEST_F(AnyRequestTest, AfterFiveHundredRequestsClientAndServerAgreeAndThePlayerIsntRicher) {
    // Tokens of five rarities are handed out before the start, so that random requests to summon
    // have a chance to succeed.
    for (int rarity = 0; rarity < 5; ++rarity)
        player.purse->AddMonsterToken(UserCurrencyData::GetWCTokenPID(ContentRarity(rarity)), 200);
    StartGame();
    // Must be in place before the first request, because a refusal would otherwise end the game.
    auto* client = engine::Object::Create("Client")->Add<ReplyHandler>();
    DataLayer& records = *DataLayer::Instance();
    // The player needs some of each kind, or requests to hatch or sell that kind could only be
    // refused.
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentSubCurrencyData>())
        ASSERT_GT(records.UserCurrencyData->GetCurrency(Kind::Egg, pid), 0);
    const Wealth before(*records.UserCurrencyData);
    int worth = 0;  // coins for all eggs, if they were sold
    // Selling eggs is allowed to bring in coins, so the limit for coins below is raised by the
    // price of all eggs. Ten eggs at 20 coins would add 200.
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentSubCurrencyData>())
        worth += item->eggData.SellData.Soft * records.UserCurrencyData->GetCurrency(Kind::Egg, pid);

    // The next request waits until the server is idle, so requests are dealt with one after
    // another and their order is the same in each run.
    for (int i = 0; i < 500; ++i) {
        AskAnything();
        ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    }
    engine::Loop::RunFrames(10);
    // Both bounds guard the test itself. With too few refusals nonsense would be getting through,
    // and with too many hardly any request would have changed a record.
    EXPECT_GT(client->refused, 150);
    EXPECT_LT(client->refused, 450);

    const Wealth after(*records.UserCurrencyData);
    EXPECT_LE(after.gems, before.gems);
    EXPECT_GE(after.gems, 0);
    EXPECT_LE(after.coins, before.coins + worth);
    EXPECT_LE(after.eggs, before.eggs);
    EXPECT_LE(after.runes, before.runes);
    EXPECT_EQ(after.incubators, before.incubators);

    // The records are loaded from the server again and compared as JSON, so a difference in any
    // field that is written there is found.
    const PlayerRecords server(OrvaneAccounts::UserID());
    EXPECT_EQ(engine::ToJson(*records.UserCurrencyData), engine::ToJson(*Wait(server.LoadData<UserCurrencyData>())));
    // The list is copied out of the loaded record, which may be gone after this line.
    const auto incubators = Wait(server.LoadData<PlayerIncubatorData>())->DataList;
    // The loop goes through the server's nests alone. An additional one on the client would go
    // unnoticed without this comparison of the numbers.
    ASSERT_EQ(int(incubators.size()), records.PlayerIncubators.Count());
    for (const auto& incubator : incubators)
        EXPECT_EQ(engine::ToJson(*incubator), engine::ToJson(*records.PlayerIncubators[incubator->ID]));
    const auto monsters = Wait(server.LoadData<MonsterInitData>())->DataList;
    ASSERT_EQ(int(monsters.size()), records.PlayerMonsterInitData.Count());
    // Creatures are matched by mid, so the two sides may keep them in a different order.
    for (const auto& monster : monsters)
        EXPECT_EQ(engine::ToJson(*monster), engine::ToJson(*records.PlayerMonsterInitData[monster->mid]));
}
