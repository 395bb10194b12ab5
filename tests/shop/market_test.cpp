// The market, with the content that ships: today's offers, bundles from the device's store, and offers that open by
// themselves.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "data/layer/reward_receiver.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_utilities.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "monsters/view/monster_widgets.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "server/core/dev_server_rewards.h"
#include "services/injected_fault.h"
#include "services/store.h"
#include "shop/bundle_info.h"
#include "shop/bundle_offers.h"
#include "shop/bundle_shop_item.h"
#include "shop/daily_store_item.h"
#include "shop/shop.h"
#include "shop/shop_content.h"
#include "shop/shop_user_interface.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

// Every test starts with 1000 coins and 100 gems, unless it changes them before the game starts.
// The box that most tests buy holds 500 coins, so a balance of 1500 means that it arrived exactly
// once; 2000 would mean twice.
class MarketTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player.user->lvl = 8;
        player.user->ccb = 20;
        for (int battle = 0; battle < 20; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality(3));
        player.purse->SoftCurrency = 1000;
        player.purse->HardCurrency = 100;
    }
    // Looks up the record of the running game at each call, so that it is still the right one
    // after StartAgain(). The tests use player.purse just to fill the purse before the game
    // starts.
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }

    // Finds an item by the name under which the store sells it, where T chooses the table. The
    // result refers to the table's own entry, so its address can be compared with what a shelf
    // shows. An unknown name throws, and the test then fails with that name.
    template <class T>
    static const T& Sold(std::string_view product) {
        for (const auto& [pid, item] : ContentLayer::GetTableContents<T>())
            if (item->ProductID == product) return *item;
        throw std::out_of_range("nobody sells " + std::string(product));
    }
    static const ContentBundleData& Box() { return Sold<ContentBundleData>("duskmere.box_for_moving_in"); }

    // Taps whichever button a chest shows at the moment.
    static void TapThroughChest() {
        // The results of the taps are ignored, since a button that isn't there at the moment is
        // normal. The function has to be called again and again until the chest is done.
        for (const char* button : {"OpenChestButton", "SkipChestButton", "SkipAllButton", "Onwards"})
            engine::Finger::Tap(button);
    }
    // Waits until everything that was bought has been delivered, and opens its chests.
    static void OpenWhatArrives() {
        // The taps come first because a closed chest keeps the transaction pending, so the wait
        // would never end without them. Undelivered() stands behind the cheaper checks, as it runs
        // frames of its own. ASSERT_TRUE leaves just this function, so after a failure the calling
        // test goes on.
        ASSERT_TRUE(RunUntil([] {
            TapThroughChest();
            return !Shop::Instance()->TransactionPending && !ServerWait::Showing() && Undelivered() == 0 &&
                   !ChestSystem::Instance()->ChestsRef();
        })) << "something is still on its way";
        RunUntilCalm();
    }
    // Counts the purchases that the store reports to a new listener within three frames. The
    // subscription ends with the function, so no later purchase can touch the local counter. Each
    // call moves the game on by these three frames.
    static int Undelivered() {
        int waiting = 0;
        const auto listening = services::Store::Instance().OnPurchase([&](const services::Purchase&) { ++waiting; });
        engine::Loop::RunFrames(3);
        return waiting;
    }
    // Reloads the game, so that only what was stored is left.
    static void StartAgain() {
        // The wait for the shop has to follow the reload, since purchases that are still open
        // can't be delivered before the shop is set up. Callers fetch the shop and the purse again
        // afterwards instead of keeping references across the reload.
        Reload();
        ASSERT_TRUE(RunUntil([] { return Shop::IsInitialised; }));
        RunUntilCalm();
    }
};

// Goes through all six of today's offers. One with a price is cancelled and must stay available,
// while a free one is taken at once and must refuse a second try.
TEST_F(MarketTest, AFreeOfferIsTakenWithOneTapAndOnlyOnce) {
    StartGame();
    Open<State::Shop>();
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    ASSERT_EQ(shop.DailyItemData.size(), 6u);
    const auto bundles = shop.GetActiveBundleData();
    EXPECT_FALSE(bundles.empty() || engine::Contains(bundles, nullptr));
    TakePicture("market");
    EXPECT_EQ(TextsIn("Box"),
              "from the Aunt | For Moving In | You live here now. Somebody had to say it. | 500 | 3 | Free, just sign");
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup());
    for (int slot = 0; slot < 6; ++slot) {
        // This is a copy, so the checks below still know the offer as it was before the purchase.
        const DailyStoreItemData offer = shop.DailyItemData[size_t(slot)];
        const bool is_gift = offer.CostType == ZXObjectType::Free;
        // The shop's list also holds items of other kinds, for which the cast gives null. The slot
        // is compared with DailyIndex because the position in this list says nothing about it.
        const auto item = std::ranges::find_if(shop.ShopItems, [&](const auto& each) {
            const auto* today = dynamic_cast<const DailyStoreItem*>(each.Get());
            return today && today->DailyIndex == slot;
        });
        ASSERT_NE(item, shop.ShopItems.end());
        const std::string shelf = TextsIn("FirstThree");  // "Mint Tea | x2 | Free | ! | Lamp Stone | x40 | 300 ..."
        EXPECT_EQ((*item)->GetObject()->Child("Card/Gift")->ActiveSelf(), is_gift)
            << "only free offers have the golden button";
        EXPECT_NE((*item)->GetObject()->Child("Card/Price")->ActiveSelf(), is_gift);
        (*item)->PurchaseItem();
        EXPECT_EQ(PopUpHandler::Instance()->HasActivePopup(), !is_gift)
            << slot << " costs " << offer.CostType << ": only offers with a price need a confirmation";
        // The question has to be closed before the next slot gets its turn, or a free offer there
        // would seem to have opened a pop-up.
        if (!is_gift) {
            Press("Cancel");
            RunUntilCalm();
            EXPECT_TRUE(Purse().CanPurchaseDailyItem(slot));
            continue;
        }
        ASSERT_TRUE(RunUntil([] { return !Shop::Instance()->TransactionPending; }));
        EXPECT_FALSE(Purse().CanPurchaseDailyItem(slot));
        (*item)->PurchaseItem();
        // Checked without running a frame in between: the second try must be refused right away
        // and not be sent and then turned down.
        EXPECT_FALSE(Shop::Instance()->TransactionPending) << "the offer was taken already";
        RunUntilCalm();
        // With the shelf from the example above, everything up to the "!" is cut off and "Gone"
        // takes its place: "Gone | Lamp Stone | x40 | 300 ...". This needs the free offer to be
        // the first on the shelf. Without a "!", find() gives npos, npos + 1 is 0, and the whole
        // old text would be expected after "Gone".
        EXPECT_EQ(TextsIn("FirstThree"), "Gone" + shelf.substr(shelf.find('!') + 1))
            << "only the offer that was taken has left a gap";
    }
}

// Starts the same tutorial three times and ends it in three ways: with Escape, by going to another
// screen, and by taking a free offer.
TEST_F(MarketTest, AFreeOfferCompletesTheTutorialAboutTheMarket) {
    constexpr int kNoticeBoard = 27;  // whoever knows it doesn't need this tutorial any more
    player.user->SetTutorialIncomplete(kNoticeBoard);
    StartGame();
    Open<State::Hub>();
    TutorialSystem& tutorials = *TutorialSystem::Instance();
    // Closes the dialogue that comes before the first phase, and returns true once a phase has
    // begun and the change of screen is over. Escape or a new screen during that change would test
    // something else.
    const auto start_tutorial = [&] {
        tutorials.LoadTutorial("market", true);
        return RunUntil([] {
            if (!TutorialSystem::Instance()->CurrentPhase) DialogueSystem::Instance()->BackButtonPressed();
            return TutorialSystem::Instance()->CurrentPhase != nullptr && !StateManager::IsChangingState();
        });
    };
    ASSERT_TRUE(start_tutorial());
    EXPECT_TRUE(StateManager::IsState<State::Shop>());
    engine::Input::KeyDown(engine::Input::Key::Escape);
    EXPECT_TRUE(RunUntil([&] { return !tutorials.TutorialRunning() && StateManager::IsState<State::Hub>(); }))
        << "the tutorial must end even if the player buys nothing";

    ASSERT_TRUE(start_tutorial());
    Open<State::MonsterCollection>();
    EXPECT_TRUE(RunUntil([&] { return !tutorials.TutorialRunning(); })) << "the tutorial must end with its screen";
    // Goes back to the hub, so that the third round starts from the same screen as the first.
    Open<State::Hub>();

    ASSERT_TRUE(start_tutorial());
    // The test for null has to come before DailyIndex is read, since the list also holds items
    // that aren't among today's offers. One free offer is enough, so the loop stops there.
    for (const auto& item : ShopUserInterface::Instance()->ShopItems)
        if (const auto* today = dynamic_cast<const DailyStoreItem*>(item.Get());
            today &&
            ShopUserInterface::Instance()->DailyItemData[size_t(today->DailyIndex)].CostType == ZXObjectType::Free) {
            item->PurchaseItem();
            break;
        }
    // The dialogue is closed only after its phase is complete. Otherwise the back button, and not
    // the purchase, could be what ends the tutorial.
    EXPECT_TRUE(RunUntil([&] {
        if (tutorials.CurrentPhase && tutorials.CurrentPhase->Complete) DialogueSystem::Instance()->BackButtonPressed();
        return !tutorials.TutorialRunning();
    })) << "a free offer counts as a purchase";
}

// An item that the content doesn't have would just be missing from its shelf.
TEST_F(MarketTest, EveryItemOnTheShelvesExists) {
    StartGame();
    Open<State::Shop>();
    // An item without a PID refers to nothing in the content and is left out. With a PID, a null
    // ShopItemData means that the content has no such entry.
    for (const auto& item : ShopUserInterface::Instance()->ShopItems)
        if (item->ContentPID.value) EXPECT_TRUE(item->ShopItemData) << item->GetObject()->Name();
}

TEST_F(MarketTest, OnlyThePlayersOwnHouseHasASection) {
    // Replaces the player that SetUp() prepared, with level and purse, so this has to happen
    // before the game starts.
    player = TestPlayer::Experienced();
    player.user->faction = ContentFactionData::FactionBPID;
    StartGame();
    Open<State::Shop>();
    ShopUserInterface::Instance()->ContentComponent->GoToSection(ShopSection::Faction);
    RunUntilCalm();
    TakePicture("house");
    EXPECT_FALSE(engine::Object::Find("Larkspur"));
    Press("Wintermoth");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Conversion>(); }));
}

TEST_F(MarketTest, AnOfferThatIsReplacedAtMidnightIsntBought) {
    // There is enough of both currencies for any likely price, so a lack of money can't be the
    // reason why nothing is bought. The sum at the end shows that nothing was paid, whichever
    // currency the offer asked for.
    player.purse->SoftCurrency = player.purse->HardCurrency = 100'000;
    StartGame();
    // Ten seconds are left until midnight. The question must be opened before that and answered
    // after it, so the purchase is started first and the test then waits for the new offer.
    AdvanceTo(engine::DateTime::From(2027, 2, 3, 23, 59, 50));
    Open<State::Shop>();
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    const auto before = shop.DailyItemData;
    // The last of the six slots must hold an offer with a price on this day, as a free one would
    // be taken at once, without a question that could stay open over midnight.
    const auto item = std::ranges::find_if(shop.ShopItems, [&](const auto& each) {
        const auto* today = dynamic_cast<const DailyStoreItem*>(each.Get());
        return today && today->DailyIndex == 5;
    });
    (*item)->PurchaseItem();
    ASSERT_TRUE(RunUntil([&] { return !ShopUtilities::IsSame(shop.DailyItemData[5], before[5]); }))
        << "the offer must change on the new day";
    Press("Confirm");
    RunUntilCalm();
    EXPECT_TRUE(Purse().CanPurchaseDailyItem(5));
    EXPECT_EQ(Purse().SoftCurrency + Purse().HardCurrency, 200'000);
}

// Two days later, the player has the money for an offer that isn't there any more.
TEST_F(MarketTest, AnOfferThatEndsWhileThePlayerGetsTheMoneyIsntPaidFor) {
    // Without a single coin, any offer for coins first leads to the question whether to buy the
    // coins for gems, and 1000 gems are there to pay for them.
    player.purse->SoftCurrency = 0;
    player.purse->HardCurrency = 1000;
    StartGame();
    Open<State::Shop>();
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    const auto is_for_coins = [](const DailyStoreItemData& offer) {
        return offer.CostType == ZXObjectType::SoftCurrency;
    };
    const auto offer = std::ranges::find_if(shop.DailyItemData, is_for_coins);
    // Slot and price are kept as plain numbers, because the offers are replaced two days later and
    // the iterator would no longer lead to this one.
    const int slot = int(offer - shop.DailyItemData.begin()), price = offer->CostValue;
    Shop::Instance()->PurchaseDaily(slot, *offer);
    ASSERT_TRUE(RunUntil([] { return PopUpHandler::Instance()->HasActivePopup(); })) << "coins are offered for gems";
    AdvanceTo(TimerManager::UtcNow().AddDays(2));
    Press("Confirm");
    // The exchange still goes through and takes the balance from 0 to exactly the price. If the
    // vanished offer were paid for as well, the balance would fall back to 0, which the check
    // after the calm would show.
    ASSERT_TRUE(RunUntil([&] { return Purse().SoftCurrency == price; }));
    RunUntilCalm();
    TakePicture("too_late");
    EXPECT_EQ(Purse().SoftCurrency, price);
    EXPECT_TRUE(Purse().CanPurchaseDailyItem(slot));
    EXPECT_FALSE(Shop::Instance()->TransactionPending || ServerWait::Showing());
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
}

// Ends the game after 0 frames, then 1, then 2 and so on up to 23, each time in the middle of a
// new purchase. Whatever moment it hits, the coins and the note that the bundle was bought must be
// stored together or not at all.
TEST_F(MarketTest, ABundleArrivesExactlyOnceWheneverTheGameEnds) {
    // The clock below reads this variable and may still be asked after the test has returned, so
    // it can't be an ordinary local one. As a static it keeps its value, and is therefore set to 0
    // for a repeated run.
    static double weeks;  // for which the game was off
    weeks = 0;
    // The device's time is the start plus the seconds that have really passed, plus seven days for
    // each restart. A purchase must survive such a long break too.
    engine::SetDeviceClock([start = engine::UtcNow()] {
        return start + engine::TimeSpan::FromSeconds(engine::Clock::RealNow() + weeks * 7 * 86400);
    });
    StartGame();
    int arrived = 0;
    for (int frames = 0; frames < 24 && arrived == 0; ++frames) {
        const int before = Purse().SoftCurrency;
        Shop::Instance()->PurchaseItem(Box());
        engine::Loop::RunFrames(frames);
        ++weeks;
        StartAgain();
        OpenWhatArrives();
        // From 1000 to 1500 coins gives 500 / 500 = 1. A double delivery would give 2 and fail the
        // next check, which allows 1 with the bundle marked as bought and 0 without.
        arrived = (Purse().SoftCurrency - before) / 500;
        ASSERT_EQ(arrived, Purse().HasPurchasedBundle(Box().OneTimePurchaseID) ? 1 : 0) << frames;
    }
    EXPECT_EQ(arrived, 1);
    StartAgain();
    EXPECT_EQ(Purse().SoftCurrency, 1500) << "the bundle isn't delivered again";
}

TEST_F(MarketTest, WhileTheStoreIsClosedTheGameSaysWhyItWaits) {
    // The fault lasts until the end of the test, so the store never opens and the start can't
    // succeed in the meantime.
    const services::InjectedFault trouble(services::Store::Instance(), {.failure = "closed for the evening"});
    // The start is kept as a running operation and not waited for, as the test has to look at the
    // screen while it hangs.
    const engine::Async<bool> start = player.StartGame();
    // IsNull() is asked first because the pop-up needn't exist yet in the first frames.
    ASSERT_TRUE(RunUntil(
        [] { return !ShopInitializationFailPopUp::IsNull() && ShopInitializationFailPopUp::Instance()->IsActive; }));
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(start.IsDone());
    EXPECT_TRUE(engine::Object::Find("Quit")->ActiveInHierarchy());
}

// The player first cancels the purchase, and then tries it twice while the store is slow.
TEST_F(MarketTest, ABundleIsBoughtOnceAfterACancelAndWithASlowStore) {
    StartGame();
    Open<State::Shop>();
    // Compares addresses, which works because Box() returns the table's own entry. The item must
    // also be visible, since a sold bundle may still be in the list while its object is hidden.
    const auto is_for_sale = [] {
        return std::ranges::any_of(ShopUserInterface::Instance()->ShopItems, [](const auto& item) {
            return item && item->ShopItemData == &Box() && item->GetObject()->ActiveInHierarchy();
        });
    };
    EXPECT_TRUE(is_for_sale());
    Shop& shop = *Shop::Instance();
    {
        const services::InjectedFault trouble(services::Store::Instance(), {.player_cancels = true});
        shop.PurchaseItem(Box());
        ASSERT_TRUE(RunUntil([&] { return !shop.TransactionPending; }));
        EXPECT_EQ(Purse().SoftCurrency, 1000);
    }
    {
        // The delay is longer than the shop is willing to wait. The transaction therefore ends for
        // the player while the store still has the purchase, and the delivery comes later without
        // anybody asking for it.
        const services::InjectedFault trouble(services::Store::Instance(), {.delay = 60});
        shop.PurchaseItem(Box());
        ASSERT_TRUE(RunUntil([&] { return !shop.TransactionPending; })) << "the wait for a slow store has a limit";
        EXPECT_FALSE(ServerWait::Showing());
        shop.PurchaseItem(Box());  // refused: the first one hasn't been delivered yet
        EXPECT_FALSE(shop.TransactionPending);
        ASSERT_TRUE(RunUntil([] { return Purse().SoftCurrency == 1500; })) << "the bundle is delivered later";
    }
    OpenWhatArrives();
    // Checked again after everything has arrived: a second purchase that had slipped through would
    // have brought the balance to 2000.
    EXPECT_EQ(Purse().SoftCurrency, 1500);
    EXPECT_EQ(Purse().GetCurrency(ZXObjectType::Egg, 601096407), 1);
    EXPECT_FALSE(is_for_sale()) << "the player could try to buy it again";
}

// The coins arrive before the chest is opened, and the transaction stays pending until then. The
// limit on the wait for the store must not count the time that the player takes to open a chest.
TEST_F(MarketTest, AChestThatStaysClosedForLongIsntTakenForASlowStore) {
    StartGame();
    Shop::Instance()->PurchaseItem(Box());
    ASSERT_TRUE(RunUntil([] { return Purse().SoftCurrency == 1500; }));
    // Nothing taps the chest during these frames. The loop steps one at a time and checks each, so
    // that a message that appears just briefly is found too.
    for (int frame = 0; frame < 1000; ++frame) {
        engine::Loop::Step();
        ASSERT_FALSE(InformationPopUp::Instance()->IsShown()) << frame;
    }
    EXPECT_TRUE(Shop::Instance()->TransactionPending) << "the chest isn't open yet";
    OpenWhatArrives();
}

TEST_F(MarketTest, TwoBundlesFromASlowStoreBothArrive) {
    StartGame();
    const ContentBundleData& personal = Sold<ContentPersonalizedBundleData>("duskmere.box_for_oldtor");
    const services::InjectedFault trouble(services::Store::Instance(), {.delay = 30});
    // The second purchase begins when the shop has stopped waiting for the first, but the store
    // hasn't delivered that one yet. So two purchases are on their way at the same time.
    for (const ContentBundleData* box : {&personal, &Box()}) {
        Shop::Instance()->PurchaseItem(*box);
        ASSERT_TRUE(RunUntil([] { return !Shop::Instance()->TransactionPending; }));
    }
    for (const ContentBundleData* box : {&personal, &Box()})
        EXPECT_TRUE(RunUntil([&] {
            // Without the taps, the chest of the first bundle could stay in the way of the second.
            TapThroughChest();
            return Purse().HasPurchasedBundle(box->OneTimePurchaseID);
        })) << box->ProductID;
}

// The creature is added on the server's side, as if it had been won there, and the game has to
// find out by itself that an offer belongs to it.
TEST_F(MarketTest, ACreatureWithABundleOfItsOwnBringsAnOfferThatOpensOnce) {
    StartGame();
    const PlayerRecords server(OrvaneAccounts::UserID());
    const auto given = DevServerRewards::ApplyRewards(
        server, UtilityMethods::GetRewardsFromString("Monster,17,1:0", RewardSourceType::Gacha));
    ASSERT_TRUE(RunUntil([&] { return given.IsDone(); }));
    ASSERT_EQ(given.Result().size(), 1u);
    // The reward was applied to this separate copy of the records, and has to be pushed before the
    // running game can see it.
    const auto stored = server.PushData();
    ASSERT_TRUE(RunUntil([&] { return stored.IsDone(); }));
    const ContentBundleData& box = Sold<ContentPersonalizedBundleData>("duskmere.box_for_oldtor");
    // The time at which the offer was first seen is stored under the bundle's PID. The entry shows
    // that the game has noticed the creature, so the hub is opened after this wait.
    ASSERT_TRUE(RunUntil([&] { return Purse().PersonalizedBundlesSeenTime.Contains(box.PID); }));

    Open<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return PopUpHandler::Instance()->HasActivePopup(); })) << "the offer opens by itself";
    RunUntilCalm();
    TakePicture("somebody_big");
    Press("Sign");
    OpenWhatArrives();
    EXPECT_TRUE(Purse().HasPurchasedBundle(box.OneTimePurchaseID));
    // Another change of screen gives the offer a new chance to open, which it mustn't take after
    // the purchase.
    Open<State::Map>();
    RunUntilCalm();
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup());
}

TEST_F(MarketTest, ALateBundleDoesntEndAnotherPurchase) {
    player.purse->SoftCurrency = 0;
    StartGame();
    Open<State::Hub>();
    const services::InjectedFault trouble(services::Store::Instance(), {.delay = 20});
    Shop& shop = *Shop::Instance();
    shop.PurchaseItem(Box());
    ASSERT_TRUE(RunUntil([&] { return !shop.TransactionPending; })) << "the wait for a slow store has a limit";
    const auto& packs = ContentLayer::GetTableContents<ContentShopPackData>();
    // Searches the table's pairs by the price of their second part. The content must have a pack
    // for 1200 coins, as the result is used without a check.
    const auto humming =
        std::ranges::find(packs, 1200, [](const auto& pack) { return pack.second->PurchaseCostValue; });
    shop.PurchaseItem(*(*humming).second);
    ASSERT_TRUE(RunUntil([] { return Purse().SoftCurrency == 500; })) << "the bundle has arrived";
    OpenWhatArrives();
    // The first bundle has arrived and its chest was opened in between. The egg must still be
    // waiting for the player's answer about the gems.
    EXPECT_TRUE(shop.HasPendingPurchaseData());
    Press("Confirm");
    // The balance goes 0 + 500 from the box, + 1200 bought for gems, - 1200 for the egg, and is
    // 500 again. As it is 500 before the answer too, it is the end of the pending purchase that
    // this waits for, and the gems below prove that the exchange took place.
    EXPECT_TRUE(RunUntil([&] { return Purse().SoftCurrency == 500 && !shop.HasPendingPurchaseData(); }))
        << "1200 coins were bought for gems, and spent on the egg; there are " << Purse().SoftCurrency;
    EXPECT_LT(Purse().HardCurrency, 100);
}

// Otherwise an item that waits for the result of its purchase would react to that of the next purchase.
TEST_F(MarketTest, DecliningToPayEndsThePurchase) {
    player.purse->SoftCurrency = 0;
    StartGame();
    int ended = 0;
    Shop& shop = *Shop::Instance();
    // Counts the events, so that a purchase that ends twice is noticed as well. None may come
    // while the question is open, and exactly one, without success, after it was declined.
    shop.TransactionComplete.Add(&shop, [&](const TransactionEventArgs& args) {
        ++ended;
        EXPECT_FALSE(args.Success);
    });
    const auto& packs = ContentLayer::GetTableContents<ContentShopPackData>();
    const auto egg = std::ranges::find(packs, 1200, [](const auto& pack) { return pack.second->PurchaseCostValue; });
    shop.PurchaseItem(*(*egg).second);
    RunUntilCalm();
    EXPECT_EQ(ended, 0);
    Press("Cancel");
    RunUntilCalm();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(shop.HasPendingPurchaseData());
    EXPECT_FALSE(ServerWait::Showing());
}

// With no coins, one purchase leads to two questions in a row: first the confirmation, then the
// offer of coins for gems. The balance must stay in front during both and go back to its usual
// layer afterwards.
TEST_F(MarketTest, TheBalanceIsShownAboveQuestionsAboutMoney) {
    player.purse->SoftCurrency = 0;
    StartGame();
    Open<State::Shop>();
    const auto& purse = *NavBarView::Instance()->GetObject()->Child("Top")->Get<engine::Canvas>();
    const auto& items = ShopUserInterface::Instance()->ShopItems;
    // ShopItemData is tested first, since an item without content has none to ask for its price.
    const auto pack = std::ranges::find_if(items, [](const auto& item) {
        return item->ShopItemData && item->Section == ShopSection::Eggs &&
               item->ShopItemData->GetCostType() == ZXObjectType::SoftCurrency;
    });
    ASSERT_NE(pack, items.end());
    (*pack)->PurchaseItem();
    RunUntilCalm();
    EXPECT_EQ(purse.SortingLayer(), "Foreground") << "the balance must be above the confirmation";
    Press("Confirm");
    RunUntilCalm();
    EXPECT_EQ(purse.SortingLayer(), "Foreground") << "the balance must be above the offer of coins for gems";
    Press("Cancel");
    RunUntilCalm();
    EXPECT_EQ(purse.SortingLayer(), "Default");
}

TEST_F(MarketTest, ABundleWithATimeLimitHasAButtonOutsideTheMarket) {
    StartGame();
    auto& boxes = *ContentLayer::GetTable<ContentBundleData>();
    const double now = TimerManager::GetTime();
    // Makes bundle 4711 + 5 = 4716, which ends in five hours, and 4711 + 2 = 4713, which ends in
    // two. Both began a minute ago, so they are available already.
    for (const double hours : {5.0, 2.0}) {
        ContentBundleData& box = boxes.Add(4711 + unsigned(hours));
        box.AvailableShop = true;
        box.AvailableFrom = "today";
        box.InterfaceSubtitle = "LOC_MARKET_HEAVY";
        box._AvailableBegin = now - 60;
        box._AvailableEnd = now + hours * 3600;
    }
    Open<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("BoxButton"); }));
    RunUntilCalm();
    TakePicture("box_button");
    // A little of the two hours has passed by now, so the button shows 1h and some minutes. A time
    // of 4h would belong to the other bundle.
    EXPECT_EQ(TextOf("BoxGoesIn").substr(0, 2), "1h") << "the button must show the time of the bundle that ends first";
    Press("BoxButton");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>() && !StateManager::IsChangingState(); }));
}

TEST_F(MarketTest, AnExpiredBundleIsOfferedOneLastTime) {
    StartGame();
    ContentBundleData& box = ContentLayer::GetTable<ContentBundleData>()->Add(4711);
    box.AvailableShop = true;
    box.Rewards.Reward = "SoftCurrency,5";
    BundleLastChanceSystem::Instance()->RegisterBundle(box.PID);
    // Counts the entries and doesn't just look for one, so that a bundle that is watched twice
    // would give 2.
    const auto watched = [&] { return std::ranges::count(*Purse().WatchedLastChanceBundles, box.PID); };
    ASSERT_TRUE(RunUntil([&] { return watched() == 1; }));
    // Registers the same bundle again: this must not lead to a second last chance later on.
    BundleLastChanceSystem::Instance()->RegisterBundle(box.PID);
    Open<State::Hub>();
    RunUntilCalm();
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup()) << "the bundle is still available";

    // Its end is now one second in the past. The offer opens with the next change of screen, hence
    // the move to the map.
    box._AvailableEnd = TimerManager::GetTime() - 1;
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([] { return PopUpHandler::Instance()->HasActivePopup(); }));
    RunUntilCalm();
    Press("Later");  // asks for a confirmation
    EXPECT_TRUE(PopUpHandler::Instance()->HasActivePopup());
    RunUntilCalm();
    TakePicture("last_chance");
    Press("LetGo");
    RunUntilCalm();
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup()) << "there is only one last chance";
    EXPECT_EQ(watched(), 0);
    Open<State::Hub>();
    RunUntilCalm();
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup());
}

TEST_F(MarketTest, ABundleBoughtAtTheLastChanceArrivesHoweverLongItTakes) {
    StartGame();
    // The end of a bundle that ships is changed here. It has to be the table's own entry, since
    // that is what the offer and the shop work with, and a copy would leave them unaffected.
    auto& box = const_cast<ContentBundleData&>(Box());
    BundleLastChanceSystem::Instance()->RegisterBundle(box.PID);
    const auto watched = [&] { return std::ranges::count(*Purse().WatchedLastChanceBundles, box.PID); };
    ASSERT_TRUE(RunUntil([&] { return watched() == 1; }));
    box._AvailableEnd = TimerManager::GetTime() - 1;
    Open<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return PopUpHandler::Instance()->HasActivePopup(); }));
    RunUntilCalm();
    // The store becomes slow just before the player signs, so the offer itself has opened under
    // normal conditions.
    const services::InjectedFault trouble(services::Store::Instance(), {.delay = 30});
    Press("Sign");
    ASSERT_TRUE(RunUntil([] { return !Shop::Instance()->TransactionPending; }))
        << "the wait for a slow store has a limit";
    engine::Loop::RunFrames(60);  // RunUntilCalm() would wait for the store
    // The player lets the offer go although the store still has the purchase. That must close the
    // pop-up, but neither cancel the delivery nor leave the bundle among the watched ones.
    Press("Later");
    engine::Loop::RunFrames(30);
    Press("LetGo");
    ASSERT_TRUE(RunUntil([] { return !PopUpHandler::Instance()->HasActivePopup(); }));
    EXPECT_TRUE(RunUntil([] { return Purse().SoftCurrency == 1500; })) << "the bundle was bought";
    OpenWhatArrives();
    EXPECT_TRUE(RunUntil([&] { return watched() == 0; }));
}

TEST_F(MarketTest, ALateBundleLeavesThePopUpOfAnotherOneOpen) {
    StartGame();
    ContentBundleData& box = ContentLayer::GetTable<ContentBundleData>()->Add(4711);
    box.AvailableShop = true;
    box.Rewards.Reward = "SoftCurrency,5";
    const services::InjectedFault trouble(services::Store::Instance(), {.delay = 20});
    Shop::Instance()->PurchaseItem(Box());
    ASSERT_TRUE(RunUntil([] { return !Shop::Instance()->TransactionPending; }))
        << "the wait for a slow store has a limit";
    // The pop-up of the other bundle opens after the shop has stopped waiting for the box and
    // before the box arrives. The delivery must not close it, as it would if it were taken for the
    // result of this offer.
    PopUpHandler::Instance()->ShowBundleOffer(box, false);
    ASSERT_TRUE(RunUntil([] { return Purse().SoftCurrency == 1500; }));
    OpenWhatArrives();
    EXPECT_TRUE(PopUpHandler::Instance()->HasActivePopup());
}

// Offers with a time limit. Of these, the market that ships has only the box for a creature.
TEST_F(MarketTest, OffersWithATimeLimitShowTheTimeLeft) {
    StartGame();
    const double now = TimerManager::GetTime();
    ContentBundleData& box = ContentLayer::GetTable<ContentBundleData>()->Add(4711);
    box.AvailableShop = true;
    box.Rewards.Reward = "SoftCurrency,5";
    box._AvailableBegin = now - 60;
    box._AvailableEnd = now + 7200;
    ContentPAUConversionData& offer = ContentLayer::GetTable<ContentPAUConversionData>()->Add(4721);
    offer.BundlePID = box.PID;
    offer.Duration = 3600;
    Purse().ConversionOffersSeen = {offer.PID};
    const auto& for_oldtor = Sold<ContentPersonalizedBundleData>("duskmere.box_for_oldtor");
    // The offer ends at the time it was first seen plus its duration. Seen at now + 3600 -
    // Duration, it ends at now + 3600, whatever duration the content gives it.
    Purse().PersonalizedBundlesSeenTime[for_oldtor.PID] = {for_oldtor.PID, now + 3600 - for_oldtor.Duration};
    Open<State::Shop>();
    engine::Object* shelf = ShopUserInterface::Instance()->ContentComponent->GetObject();
    const auto add = [&](const char* name, const char* text) {
        return engine::Copy(engine::Template::Define(name, text), shelf);
    };
    engine::Object* box_object = add("test/last", R"({
        "template": "market/box_card",
        "LastBundleOfferShopItem": {
            "Info": ".", "TitleText": "Name", "ItemIconImage": "Picture", "ButtonComponent": "Sign",
            "CostTextComponent": "Sign/Label", "TimerObject": "Ends", "TimerText": "Ends"
        },
        "children": [{ "name": "Ends", "Text": {} }]
    })");
    engine::Object* banner_object = add("test/banner", R"({
        "ShopPromotionBanner": { "TimerRoot": "Until", "TimerText": "Until", "PromoReferencePID": 4711 },
        "children": [{ "name": "Until", "Text": {} }]
    })");
    auto& last = *box_object->Get<LastBundleOfferShopItem>();
    auto& banner = *banner_object->Get<ShopPromotionBanner>();
    last.GetShopItemData();
    last.Setup();
    banner.Setup();
    const auto& personal = *engine::Object::FindFirst<PersonalizedBundleShopItem>();
    EXPECT_TRUE(last.GetObject()->ActiveSelf() && banner.GetObject()->ActiveSelf() &&
                personal.GetObject()->ActiveSelf());
    engine::Loop::RunFrames(60);
    // The bundle itself lasts two hours and would show "1h". The offer has 3600 seconds, of which
    // the frames above have used a little, which leaves "59m".
    EXPECT_EQ(TextOf("Ends").substr(0, 3), "59m")
        << "the time must be counted from when the player first saw the offer";
    EXPECT_EQ(TextOf("Until").substr(0, 2), "1h");
    // At now + 5400, both offers that end at now + 3600 are over, while the banner has 1800
    // seconds left. At now + 9000, its end at now + 7200 has passed too.
    AdvanceTo(engine::DateTime::FromSeconds(now + 5400));
    engine::Loop::RunFrames(90);
    EXPECT_FALSE(last.GetObject()->ActiveSelf());
    EXPECT_FALSE(personal.GetObject()->ActiveSelf()) << "its end must also count while the shelf shows no time";
    EXPECT_TRUE(banner.GetObject()->ActiveSelf());
    AdvanceTo(engine::DateTime::FromSeconds(now + 9000));
    engine::Loop::RunFrames(90);
    EXPECT_FALSE(banner.GetObject()->ActiveSelf());
}

// Packs of gems, and objects that depend on a bundle. The game that ships has neither.
TEST_F(MarketTest, AScreenCanSellItemsOfItsOwn) {
    StartGame();
    ContentPremiumData& gems = ContentLayer::GetTable<ContentPremiumData>()->Add(4713);
    gems.CostString = "4.99 €";
    gems.Quantity = 50;
    Open<State::Shop>();
    engine::Object* screen = ShopUserInterface::Instance()->ContentComponent->GetObject();
    // The PID in the template is that of the gems added above, and the names in "ShopItems" and in
    // the text fields are those of the children. A name that doesn't match would leave the item
    // without its setup or its text.
    const auto* shelf = engine::Copy(engine::Template::Define("test/shelf", R"({
        "SetupShopItemOnShow": { "ShopItems": ["Gems"] },
        "children": [{
            "name": "Gems", "PremiumShopItem": { "ContentPID": 4713, "QuantityText": "SoMany", "CostTextComponent": "ForMoney" },
            "children": [{ "name": "SoMany", "Text": {} }, { "name": "ForMoney", "Text": {} }]
        }]
    })"),
                                     screen);
    engine::Loop::RunFrames(2);
    EXPECT_TRUE(shelf->Child("Gems")->ActiveSelf());
    EXPECT_EQ(TextOf("SoMany") + " for " + TextOf("ForMoney"), "50 for 4.99 €");

    // BOX is replaced by the real PID below, so that the template doesn't depend on a number from
    // the content.
    const std::string text = R"({
        "EnableViaShopBundle": { "BundleConditional": { "BundlePIDs": [BOX] }, "Targets": ["Sign"] },
        "children": [{ "name": "Sign" }]
    })";
    // Makes a new copy at each call, so it tests what the sign decides when it is created, and not
    // whether an existing one changes. The two templates have names of their own.
    const auto sign_shows = [&](const char* name) {
        const auto of_box = engine::Replace(text, "BOX", engine::ToText(Box().PID));
        return engine::Copy(engine::Template::Define(name, of_box), screen)->Child("Sign")->ActiveSelf();
    };
    EXPECT_TRUE(sign_shows("test/before"));
    Purse().MarkBundlePurchased(Box().OneTimePurchaseID);
    EXPECT_FALSE(sign_shows("test/after"));
}

// The content that ships has neither tokens among today's offers, nor a bundle with so many items.
TEST_F(MarketTest, AnOfferOfTokensShowsTheirCoinAndABundleCountsTheItemsThatDontFit) {
    StartGame();
    Open<State::Shop>();
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    const auto today = std::ranges::find_if(shop.ShopItems, [](const auto& each) {
        const auto* item = dynamic_cast<const DailyStoreItem*>(each.Get());
        return item && item->DailyIndex == 1;
    });
    ASSERT_NE(today, shop.ShopItems.end());
    // Slot 1 is the one that the item found above shows. Only the reward is replaced, and the item
    // has to be set up again to draw it.
    shop.DailyItemData.at(1).Reward = {.RewardType = ZXObjectType::MonsterToken, .Quantity = 5, .ObjectId = 7};
    (*today)->Setup();
    const auto* coin = (*today)->GetObject()->Child("Card")->GetInChildren<MonsterCoin>();
    EXPECT_TRUE(coin && coin->GetObject()->ActiveInHierarchy());

    ContentBundleData box;
    // There are six rewards and the card has room for four, so 6 - 4 = 2 are left for the "2+".
    // The coins appear twice and count as two; merged into one, they would leave just one item
    // over.
    box.Rewards.Reward = "SoftCurrency,5|Key,1|RaidTicket,2|HardCurrency,3|PlayerXP,4|SoftCurrency,6";
    auto* card = engine::Copy(engine::Template::Load("market/box_card"))->Get<BundleInfo>();
    card->Show(box);
    EXPECT_EQ(card->GetObject()->Part<engine::Text>("Things/More").Content(), "2+");
}

TEST_F(MarketTest, ATapExplainsACreatureInABundle) {
    StartGame();
    auto& tile = *engine::Copy(engine::Template::Load("market/content"))->Get<BundleItemPreview>();
    // Any creature will do, so the test takes the first one in the table.
    const auto& [pid, monster] = *ContentLayer::GetTableContents<ContentMonsterData>().begin();
    ASSERT_TRUE(tile.SetupForMonster(pid));
    tile.Tapped();
    const ToolTipManager& tips = *ToolTipManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return tips.IsShowing; }));
    EXPECT_TRUE(
        tips.CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content().starts_with(monster->InterfaceName))
        << tips.CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content();
    // No creature has this PID, and the tile must say so by returning false, so that its owner can
    // react.
    EXPECT_FALSE(tile.SetupForMonster(4711));
}

TEST_F(MarketTest, OnlyOneOfferThatThePlayersProgressTriggersOpensPerDay) {
    StartGame();
    // Makes bundles 4711 and 4712 with offers 4721 and 4722. Both offers wait for the same
    // condition with the same threshold, so they are triggered together, and nothing but the limit
    // per day can hold one of them back.
    for (const unsigned pid : {4711u, 4712u}) {
        ContentBundleData& box = ContentLayer::GetTable<ContentBundleData>()->Add(pid);
        box.AvailableShop = true;
        box.Rewards.Reward = "SoftCurrency,5";
        ContentPAUConversionData& offer = ContentLayer::GetTable<ContentPAUConversionData>()->Add(pid + 10);
        offer.NPAU = true;
        offer.BundlePID = pid;
        offer._Condition = PAUConversionCondition::CompletedBattle;
        offer.Threshold = 3;
        offer.Duration = 3600;
    }
    // A reference to the live list, so each check below sees its current state.
    const auto& seen = Purse().ConversionOffersSeen;
    Open<State::Hub>();
    RunUntilCalm();
    EXPECT_TRUE(seen.empty()) << "the player has done nothing yet";
    // Reports a value of 3, which just reaches the threshold of both offers. The next change of
    // screen then opens one of them.
    DataLayer::Instance()->AddPAUConversionData(PAUConversionCondition::CompletedBattle, 3, true);
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([] { return PopUpHandler::Instance()->HasActivePopup(); }));
    EXPECT_TRUE(PAUConversionSystem::Instance()->IsRunning());
    RunUntilCalm();
    Press("Later");
    EXPECT_TRUE(RunUntil([] { return !PAUConversionSystem::Instance()->IsRunning(); }));
    // This change of screen would open the second offer if the limit didn't hold.
    Open<State::Hub>();
    RunUntilCalm();
    EXPECT_EQ(seen, std::vector{4721u}) << "the other offer waits until tomorrow";
    AdvanceTo(TimerManager::UtcNow().AddDays(1));
    Open<State::Map>();
    EXPECT_TRUE(RunUntil([&] { return seen.size() == 2; }));
}

// The logged stat can lead to the question whether the player wants reminders.
TEST_F(MarketTest, EveryWayToCloseTheNoticeAboutASubscriptionIsLogged) {
    StartGame();
    Open<State::Shop>();
    // The listener has no captures and counts in a static, so it stays valid even if it is called
    // after the test. The count has to be reset, because a static keeps its value when the test is
    // repeated.
    static int logged;
    logged = 0;
    Stats::Instance()->StatLoggedEvent.Add(Shop::Instance(), [](const Stats::StatArgs& stat) {
        logged += stat.Type == StatType::PurchaseDailySubscription;
    });
    const unsigned paper = Sold<ContentDailySubscriptionData>("duskmere.evening_paper").PID;
    // Escape is a key and has no button to press, so it is sent as input and gets four frames to
    // take effect.
    const auto answer = [](const char* way) {
        if (std::string(way) != "Escape") return Press(way);
        engine::Input::KeyDown(engine::Input::Key::Escape);
        engine::Loop::RunFrames(4);
    };
    int times = 0;
    for (const char* way : {"Confirm", "Beside", "Escape"}) {
        SCOPED_TRACE(way);
        // Opens the notice directly, without a purchase, as the same subscription would have to be
        // bought three times otherwise.
        ShopUserInterface::Instance()->ShowSubscriptionPurchased(paper);
        ASSERT_TRUE(RunUntil([] { return engine::Object::Find("PaperComes"); }));
        RunUntilCalm();
        answer(way);
        EXPECT_TRUE(RunUntil([] { return !engine::Object::Find("PaperComes"); }));
        // The count must grow by exactly one each time: 1, 2 and then 3. A way that logs nothing
        // or logs twice fails in its own round.
        EXPECT_EQ(logged, ++times);
        // Escape must close just the notice and not leave the market behind it as well.
        EXPECT_TRUE(StateManager::IsState<State::Shop>() && !StateManager::IsChangingState());
    }
}

TEST_F(MarketTest, TheSubscriptionBringsAParcelADayForAMonth) {
    StartGame();
    const auto& paper = Sold<ContentDailySubscriptionData>("duskmere.evening_paper");
    // Other parcels may be waiting already, so the test compares with their number and doesn't
    // expect exactly 30.
    const int other_parcels = DataLayer::Instance()->PendingRewards.Count();
    Shop::Instance()->PurchaseItem(paper);
    OpenWhatArrives();
    // The subscription brings 60 gems at once, 100 + 60 = 160, besides the 30 parcels that are
    // stored for later.
    EXPECT_EQ(Purse().HardCurrency, 160);
    EXPECT_TRUE(DataLayer::Instance()->UserDailySubscriptionData->IsSubsciptionActive(paper.PID));
    EXPECT_EQ(DataLayer::Instance()->PendingRewards.Count(), other_parcels + 30);

    // When its time is over, the subscription can be bought again.
    AdvanceTo(TimerManager::UtcNow().AddDays(31));
    // After 31 days, the 30 days of parcels are over. The test waits for the record to disappear
    // and not just to become inactive, since that is what makes room for a new subscription.
    Open<State::Hub>();
    EXPECT_TRUE(
        RunUntil([&] { return !DataLayer::Instance()->UserDailySubscriptionData->HaveSubsciption(paper.PID); }));
}

}  // namespace
}  // namespace game
