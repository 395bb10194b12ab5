// The two houses: creatures that move in, and the end of a month.
#include "content/catalogue/factions.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/promotion.h"
#include "data/records/faction_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/stats.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/finger.h"
#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "meta/factions/conversion_content.h"
#include "meta/factions/faction_shop.h"
#include "monsters/view/monster_info_panel.h"
#include "online/orvane_accounts.h"
#include "rewards/chests/chest_system.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

class HousesTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
    }
    // Goes back to the first day of this month and then adds a month: from the 31st, AddDays(-30)
    // gives the 1st, and AddMonths(1) the 1st of the next month. Starting from the first also
    // avoids asking for a 31st in a month that has none.
    static engine::DateTime NextMonth() {
        const engine::DateTime today = engine::DateTime::FromSeconds(TimerManager::StartOfDay());
        return today.AddDays(1 - today.Day()).AddMonths(1);
    }
};

// Follows creatures from selection through the confirmation into the house, and then spends tokens
// in the shop. The amounts are compared with values read just before each step, so they don't
// depend on what the experienced player owns.
TEST_F(HousesTest, CreaturesThatMoveInEarnPointsButTheFirstCreatureStays) {
    StartGame();
    // The candidates and the first creature are taken from the collection, so it must be loaded
    // before they are read.
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::Conversion>();
    Press("Rope");
    RunUntilCalm();
    TakePicture("houses_rope");
    EXPECT_EQ(ToolTipManager::Instance()->CurrentToolTip->GetObject()->GetInChildren<engine::Text>()->Content(),
              Localise("TOOLTIP_FACTION_BATTLE"));

    ConversionSystem& factions = *ConversionSystem::Instance();
    const ConversionSystem::Monsters candidates = ConversionSystem::GetCandidates();
    ASSERT_GT(candidates.size(), 5u);
    const auto first = MonsterCollection::Instance()->GetMonsterData(0);
    ASSERT_TRUE(first);
    // WhyNot returns the key of the text that gives the reason. Toggling such a creature must then
    // leave the selection empty.
    EXPECT_STREQ(ConversionSystem::WhyNot(*first), "LOC_DONATE_LOCKED_BODY_STARTER");
    factions.ToggleMonster(*first, factions.Content.Get());
    EXPECT_TRUE(ConversionSystem::GetSelected().empty());

    // The confirmation is expected to name the rarest creature, so one with the highest rarity has
    // to be among those that leave.
    const auto rarest = std::ranges::max(candidates, {}, [](const auto& monster) { return *monster->Rarity; });
    const ConversionSystem::Monsters leaving = {candidates[0], candidates[1], rarest};
    for (const auto& monster : leaving) factions.ToggleMonster(*monster, nullptr);
    // Worked out while the creatures are still selected. The changes in tokens and points after
    // the confirmation must match this forecast exactly.
    const auto brings = ConversionSystem::Project(ConversionSystem::GetSelected());
    EXPECT_GT(brings.Reputation, 0);
    EXPECT_GT(brings.Tokens, 0);
    RunUntilCalm();
    TakePicture("houses_chosen");
    // Read before "Go", since confirming changes both numbers.
    const int tokens = DataLayer::Instance()->UserCurrencyData->FactionToken,
              before = DataLayer::Instance()->UserGameData->FactionTotalAdded;
    Press("Go");
    RunUntilCalm();
    TakePicture("houses_sure");
    EXPECT_TRUE(engine::Contains(TextOf("Rare"), rarest->BaseData->InterfaceName));
    Press("Confirm");
    RunUntilCalm();
    // Checked by MUID, as the local pointers keep the creatures' data alive after they have left
    // the collection.
    for (const auto& monster : leaving) EXPECT_FALSE(MonsterCollection::Instance()->MonsterInCollection(monster->MUID));
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->FactionToken, tokens + brings.Tokens);
    EXPECT_EQ(DataLayer::Instance()->UserGameData->FactionTotalAdded, before + brings.Reputation);
    RunUntilCalm();
    TakePicture("houses_moved_in");

    Press("Shelf");
    RunUntilCalm();
    TakePicture("houses_shelf");
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    // The same ticket ID is used before and after the purchase, so the difference counts this kind
    // of ticket alone.
    const int tickets = purse.GetCurrency(ZXObjectType::NewGachaTicket, 903748323), left = purse.FactionToken;
    // The pointer is used again after the shop has been closed and reopened, so closing must leave
    // this object alive.
    auto* ticket = engine::Object::Find("PaperTicket")->Get<FactionPackShopItem>();
    ticket->PurchaseItem();
    RunUntilCalm();
    TakePicture("houses_buying");
    Press("Confirm");
    RunUntilCalm();
    EXPECT_EQ(purse.FactionToken, left - 150);
    EXPECT_EQ(purse.GetCurrency(ZXObjectType::NewGachaTicket, 903748323), tickets + 1);
    engine::Object::FindFirst<FactionShopPopup>()->Get<engine::Popup>()->Close();
    RunUntilCalm();
    // The number on the screen is written with separators, so the expected one has to go through
    // the same formatting.
    EXPECT_EQ(engine::Object::Find("Shelf")->Part<engine::Text>("Tokens/Label").Content(),
              UtilityMethods::LocaliseNumberSeperators(left - 150))
        << "the screen below must show the new number of tokens";
    Press("Shelf");

    // A player with too few tokens is led back to the creatures, which bring some when they move in.
    DataLayer::Instance()->UserCurrencyData->FactionToken = 0;
    RunUntilCalm();
    ticket->PurchaseItem();
    RunUntilCalm();
    // The first "Confirm" accepts the purchase, which fails with no tokens. The second answers the
    // message about that and must close the shop.
    Press("Confirm");
    RunUntilCalm();
    TakePicture("houses_too_few_tokens");
    Press("Confirm");
    EXPECT_TRUE(RunUntil([] { return !engine::Object::FindFirst<FactionShopPopup>(); }));
}

// Taps the first tile of the list under each order and element, and compares what got selected
// with the candidates.
TEST_F(HousesTest, TheListFollowsTheChosenOrderAndElement) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::Conversion>();
    const engine::Object& moving = *ConversionSystem::Instance()->Content->GetObject()->Child("Moving");
    const auto tap = [](const engine::Object* object) {
        EXPECT_TRUE(engine::Finger::Tap(object));
        RunUntilCalm();
    };
    const auto first_in_list = [&] {  // a tap on the first creature selects it
        // The list needs a moment to lay out its rows after a change, or RowAt(0) could still be
        // the old first row.
        engine::Loop::RunFrames(2);
        const engine::Object* tile = moving.Part<engine::LongList>("Friends").RowAt(0)->Child("Tile");
        tap(tile);
        EXPECT_TRUE(tile->Child("Chosen")->ActiveInHierarchy()) << "the player must see who would leave for good";
        // Read between the two taps: the first selects the creature and the second releases it
        // again. Each call thus starts with nothing selected, and at(0) is the creature just
        // tapped.
        const ConversionSystem::Monsters selected = ConversionSystem::GetSelected();
        tap(tile);
        return selected.at(0);
    };
    const ConversionSystem::Monsters all = ConversionSystem::GetCandidates();
    const auto rarity = [](const auto& monster) { return *monster->Rarity; };
    const auto level = [](const auto& monster) { return *monster->Level; };
    const auto strength = [](const auto& monster) { return *monster->Rating; };
    auto& order = moving.Part<engine::Dropdown>("Order");
    // Values are compared and not creatures, because several can share the lowest rarity, and any
    // of them may come first. The list starts with the lowest rarity, order 1 with the lowest
    // level, and order 2 with the greatest strength.
    EXPECT_EQ(rarity(first_in_list()), std::ranges::min(all | std::views::transform(rarity)));
    order.SetValue(1);
    EXPECT_EQ(level(first_in_list()), std::ranges::min(all | std::views::transform(level)));
    order.SetValue(2);
    EXPECT_EQ(strength(first_in_list()), std::ranges::max(all | std::views::transform(strength)));
    // These names serve twice, as the names of the buttons and as those of the enum values, so
    // both must be spelled alike.
    for (const char* element : {"Fire", "Water", "Earth", "Light", "Dark"}) {
        tap(moving.Child("Elements/" + std::string(element)));
        EXPECT_EQ(std::string(engine::EnumName(*first_in_list()->Element)), element);
    }
}

TEST_F(HousesTest, ShopSellsBoostersOnceTheyCanBeUsed) {
    // Takes the progress of a plain TestPlayer in place of the experienced one's, whose victories
    // could already have unlocked the booster.
    player.user->BattleProgressT1 = TestPlayer().user->BattleProgressT1;
    // Wins battles 0 to 35. Battle 36 is left out, as it is the one that brings "SecondSack" into
    // the shop further down.
    for (int battle = 0; battle < 36; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Silver);
    StartGame();
    Open<State::Conversion>();
    RunUntilCalm();
    Press("Shelf");
    const engine::Ref<FactionShopPopup> shelf = engine::Object::FindFirst<FactionShopPopup>();
    ASSERT_TRUE(shelf);
    const auto is_sold = [&](const std::string& name) {
        return shelf->GetObject()->Child("Panel/Content/Goods/" + name)->ActiveSelf();
    };
    EXPECT_TRUE(is_sold("Keys"));
    EXPECT_FALSE(is_sold("SecondSack"));
    RunUntilCalm();
    TakePicture("houses_shelf_early");
    // Hidden by hand, so that the next press on "Shelf" shows the shop again and it has to decide
    // anew what to sell.
    shelf->GetObject()->SetActive(false);
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(36, BattleTier::Normal, true, MedalQuality::Silver);
    Press("Shelf");
    EXPECT_TRUE(is_sold("SecondSack"));
}

// Lets a creature move in from its details instead of the list of the house, and checks the
// collection, the stat and the points.
TEST_F(HousesTest, ACreatureCanMoveInFromItsDetails) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::Conversion>();
    RunUntilCalm();
    // Asks for the house and the month on each call, so the values before and after are read in
    // the same way.
    const auto points = [] {
        return DataLayer::Instance()->FactionData->GetPoints(DataLayer::Instance()->UserGameData->faction,
                                                             ContentFactionData::GetCurrentSeasonID());
    };
    const int points_before = points();
    Open<State::MonsterCollection>();
    const auto look_at = [](const std::shared_ptr<MonsterData>& monster) {
        GlobalMonsterInfo::Panel()->Show(monster, MonsterInfoPanel::InfoState::MonsterCollection,
                                         InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
        RunUntilCalm();
    };
    // Read before the attempt with the first creature. The later check for one creature less
    // therefore also fails if that one was let go.
    const int before = DataLayer::Instance()->PlayerMonsters.Count();
    look_at(MonsterCollection::Instance()->GetMonsterData(0));
    Press("MoveOut");
    RunUntilCalm();
    TakePicture("papers_first_stays");
    GlobalMonsterInfo::Panel()->Hide();
    RunUntilCalm();

    int moved_in = 0;  // creatures counted by the stat for quests
    // The handler writes to moved_in through a reference. guard is declared after it and so is
    // destroyed first.
    const engine::SubscriptionOwner guard;
    Stats::Instance()->StatLoggedEvent.Add(&guard, [&moved_in](const Stats::StatArgs& stat) {
        // Adds the reported value and doesn't count the events, so one event with the value 2
        // would fail the check as well.
        if (stat.Type == StatType::FactionDonate) moved_in += stat.Value;
    });
    const std::shared_ptr<MonsterData> leaving = ConversionSystem::GetCandidates().front();
    look_at(leaving);
    TakePicture("papers");
    Press("MoveOut");
    RunUntilCalm();
    TakePicture("papers_sure");
    Press("Confirm");
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before - 1);
    EXPECT_FALSE(MonsterCollection::Instance()->MonsterInCollection(leaving->MUID));
    EXPECT_EQ(moved_in, 1) << "the stat must count the creature";

    // The points are compared only after a return to the screen of the house.
    Open<State::Conversion>();
    RunUntilCalm();
    EXPECT_GT(points(), points_before) << "the house must get the points";
}

// The bars at the top and bottom still work while the confirmation is open. If it stayed open, the creature could wear
// another rune later, which the confirmation doesn't mention.
TEST_F(HousesTest, LeavingTheScreenClosesTheConfirmation) {
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::MonsterCollection>();
    // Opens the confirmation directly, without the details of a creature, as only its closing
    // matters here.
    ConversionSystem::AskToDonate({ConversionSystem::GetCandidates().front()});
    RunUntilCalm();
    TakePicture("houses_asked");
    // Keeps hold of this very confirmation, so that the check at the end can't look at another
    // one.
    const engine::Ref<engine::Object> question = engine::Object::FindFirst<FactionDonationConfirm>()->GetObject();
    Press("Hub");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); }));
    // Going back is the point of the test: a confirmation that had only been hidden along with its
    // screen would appear again here.
    Open<State::MonsterCollection>();
    RunUntilCalm();
    TakePicture("houses_asked_before");
    EXPECT_FALSE(question->ActiveInHierarchy());
}

// The reward for winning is below the player's house. A text says that only players who let a creature move in get it.
TEST_F(HousesTest, ScreenSaysWhoGetsWhatAtTheEndOfTheMonth) {
    // Set before the game starts, so that the screen is built for a player of this house.
    player.user->faction = ContentFactionData::FactionBPID;
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    Open<State::Conversion>();
    const engine::Object& screen = *ConversionSystem::Instance()->Content->GetObject();
    const auto words = [&] { return screen.Part<engine::Text>("Moving/Sum/Words").Content(); };
    // Positions count from 0, so the reward has to be the second child of "Ends".
    EXPECT_EQ(screen.Child("Ends/Won")->SiblingIndex(), 1);
    EXPECT_EQ(words(), Localise("LOC_HOUSES_TAKE_PART"));
    // Gives the player 20 points without a creature moving in, which is enough to count as taking
    // part. The request to do so must then give way to the other text.
    Dispatcher::Send(MFactionAddReputation::CMsg{.UserID = OrvaneAccounts::UserID(), .Amount = 20});
    RunUntilCalm();
    EXPECT_EQ(words(), Localise("LOC_FACTION_NONE_SELECTED_BODY"))
        << "the screen must no longer ask the player to take part";
}

TEST_F(HousesTest, TheEndOfAMonthIsShownAndPaidOnce) {
    StartGame();
    // The player must have points in the month that ends, or there would be no result to show.
    // While the month is still running, the check below must say no.
    Dispatcher::Send(MFactionAddReputation::CMsg{.UserID = OrvaneAccounts::UserID(), .Amount = 2000});
    RunUntilCalm();
    EXPECT_FALSE(ConversionSystem::Instance()->HasSeasonEndedWithParticipation());
    AdvanceTo(NextMonth().AddDays(1));
    // The standings are fetched explicitly, so the end of the month is known before the screen
    // opens.
    DataLayer::Instance()->Start(DataLayer::Instance()->RefreshFactionData());
    RunUntilCalm();
    ASSERT_TRUE(ConversionSystem::Instance()->HasSeasonEndedWithParticipation());
    // Read after the month has ended but before the screen opens, so the 40 gems are seen to come
    // with the screen.
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    Open<State::Conversion>();
    RunUntilCalm();
    TakePicture("houses_month_over");
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 40);
    // The payment must clear this flag, or the second visit below would pay another 40.
    EXPECT_FALSE(ConversionSystem::Instance()->HasSeasonEndedWithParticipation());
    Open<State::Map>();
    // The counter on the map has to agree with the record, so the new sum must have reached the
    // display too.
    EXPECT_EQ(TextOf("Gems"), std::to_string(gems + 40));
    Open<State::Conversion>();
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 40);
}

// The percentage is rounded down, so 50.9% reads "50%", although the house has won.
TEST_F(HousesTest, TheVerdictOfAMonthFitsItsNumbers) {
    StartGame();
    Open<State::Conversion>();
    const unsigned faction = DataLayer::Instance()->UserGameData->faction;
    const std::string month = ContentFactionData::GetPreviousSeasonID();
    struct Case {
        // The points of both houses add up to 1000 in each case, so 509 stands for 50.9%. That
        // reads "50" just like an even result, and only the verdict tells the two apart.
        int own, others;
        const char *score, *verdict;
    };
    for (const auto& [own, others, score, verdict] : std::initializer_list<Case>{
             {600, 400, "60", "LOC_HOUSES_WON"},
             {509, 491, "50", "LOC_HOUSES_WON_BY_LITTLE"},
             {500, 500, "50", "LOC_HOUSES_EVEN"},
             {499, 501, "49", "LOC_HOUSES_LOST"},
         }) {
        FactionData& standings = *DataLayer::Instance()->FactionData;
        // Both houses first get the points of the other side, and the loop below then replaces
        // those of the player's house. This way the test works for either house.
        standings.Seasons = {
            {.SeasonID = month,
             .FactionPoints = {{ContentFactionData::FactionAPID, others}, {ContentFactionData::FactionBPID, others}}}};
        for (PIDToCount& points : standings.Seasons[0].FactionPoints)
            if (points.PID == faction) points.Count = own;
        // Shows the page directly, without a change of month. WonSeason must be asked after the
        // standings are filled in, as it judges by them.
        ConversionSystem::Instance()->Content->ShowSeasonEnd(
            {.Won = standings.WonSeason(faction, month), .SeasonID = month});
        RunUntilCalm();
        TakePicture("houses_verdict_" + std::to_string(own));
        const engine::Object& page = *engine::Object::FindFirst<FactionSeasonRewards>()->GetObject()->Child("Panel");
        EXPECT_EQ(page.Part<engine::Text>("Content/Score").Content(), Localise("LOC_SEASON_FINAL_SCORE", score));
        EXPECT_EQ(page.Part<engine::Text>("Message").Content(), Localise(verdict)) << own;
        EXPECT_NE(page.Part<engine::Text>("Title").Content(), "") << "the title must say what the houses argued about";
        // Closes the page before the next case, so that the next search finds the new page and not
        // this one.
        Press("Confirm");
        RunUntilCalm();
    }
}

TEST_F(HousesTest, ClientAndServerAgreeAfterReportingPoints) {
    const auto month = std::make_shared<PlayerFactionData>();
    // The format gives the year followed directly by the full name of the month. The entry has to
    // carry the current month to count for the season that is running.
    month->Season = engine::FormatDate(engine::UtcNow(), "yyyyMMMM");
    month->PointsAdded = 20;
    // Nine points are still waiting to be reported when the game starts. Once they have been, both
    // sides must hold the same totals.
    month->PointsUnreported = 9;
    player.user->FactionPointsBySeason = {month};
    StartGame();
    Open<State::Conversion>();
    ExpectServerInSync();
}

// The month ends in front of the player here: after the jump in time nothing is pressed or
// reopened until the gems have arrived.
TEST_F(HousesTest, MonthThatEndsWhileTheScreenIsOpenIsPaid) {
    StartGame();
    Dispatcher::Send(MFactionAddReputation::CMsg{.UserID = OrvaneAccounts::UserID(), .Amount = 2000});
    RunUntilCalm();
    Open<State::Conversion>();
    // Read after the screen has opened and before the clock moves, so the 40 gems can only come
    // from the end of the month.
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    AdvanceTo(NextMonth());
    ASSERT_TRUE(RunUntil([=] { return DataLayer::Instance()->UserCurrencyData->HardCurrency == gems + 40; }));
    RunUntilCalm();
    TakePicture("houses_month_turns");
    Press("Confirm");
    EXPECT_FALSE(ConversionSystem::Instance()->HasSeasonEndedWithParticipation());
    // The chests come after the verdict has been confirmed, so waiting for them before the press
    // would be in vain.
    ASSERT_TRUE(RunUntil([] { return ChestSystem::Instance()->ChestsRef(); }));
    ChestSystem::Instance()->CleanUp();
}

TEST_F(HousesTest, TheEndOfAMonthIsShownEvenIfAPopUpIsOpen) {
    StartGame();
    Dispatcher::Send(MFactionAddReputation::CMsg{.UserID = OrvaneAccounts::UserID(), .Amount = 2000});
    RunUntilCalm();
    Open<State::Conversion>();
    Press("Shelf");
    // Two things are now open above the screen, the shop and the confirmation. The result of the
    // month must appear all the same, and the confirmation must go.
    ConversionSystem::AskToDonate({ConversionSystem::GetCandidates().front()});
    AdvanceTo(NextMonth());
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<FactionSeasonRewards>(); }));
    EXPECT_TRUE(RunUntil([] { return !engine::Object::FindFirst<FactionDonationConfirm>(); }));
    Press("Confirm");
    EXPECT_TRUE(RunUntil([] { return ChestSystem::Instance()->ChestsRef(); }));
}

TEST_F(HousesTest, ConfirmationFromLastMonthLetsNoCreatureMoveIn) {
    StartGame();
    Open<State::Conversion>();
    // Counted before the question is asked; since the donation has to be refused, the number must
    // be the same at the end.
    const size_t friends = DataLayer::Instance()->PlayerMonsters.List().size();
    ConversionSystem::AskToDonate({ConversionSystem::GetCandidates().front()});
    RunUntilCalm();
    AdvanceTo(NextMonth());
    // Calls the donation itself and taps no button, so it is the donation that has to notice the
    // new month. A hidden button would not be enough to pass.
    engine::Object::FindFirst<FactionDonationConfirm>()->DonateNoRunes();
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.List().size(), friends);
}

TEST_F(HousesTest, MonthThatEndsWhileAnotherScreenIsOpenIsPaid) {
    StartGame();
    Dispatcher::Send(MFactionAddReputation::CMsg{.UserID = OrvaneAccounts::UserID(), .Amount = 2000});
    RunUntilCalm();
    Open<State::Conversion>();  // the screen stays loaded from here on
    Open<State::Map>();
    // Read on the map before the month ends. The payment may come there or on the return to the
    // house, but it must be 40 in all and not 40 for each.
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    AdvanceTo(NextMonth());
    RunUntilCalm();
    Open<State::Conversion>();
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 40);
}

}  // namespace game
