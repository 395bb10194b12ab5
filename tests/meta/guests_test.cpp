// The guests of seasonal and challenge events, with the content that ships. They come in turn without end, and wait for
// the player when their event is over. If they leave, they take tokens with them only if the player agrees.

#include "data/rules/guests.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/rules/stats.h"
#include "devtools/straight_to_screen.h"
#include "engine/ui/finger.h"
#include "frame/event_nec_popup.h"
#include "game_test.h"
#include "meta/events/challenge_event_system.h"
#include "meta/events/guest_stage.h"
#include "meta/events/seasonal_event_system.h"
#include "meta/quests/quest.h"
#include "meta/quests/quest_objective_constants.h"
#include "navigation/state_root_component.h"
#include "notify/ig_notification_system.h"
#include "online/orvane_accounts.h"
#include "rewards/chests/chest.h"
#include "rewards/chests/chest_system.h"
#include "shop/shop.h"
#include "ui/popups/generic_popup_canvas.h"

namespace game {

using engine::DateTime;

// The fixture plays whole visits: Begin fills the purse and starts the game, and Visit moves the
// clock and enters the map, where the tests expect events to have begun or to wait. Tests then
// press buttons, log stats or send messages, and compare the live records with what was there
// before. The clock runs forward within a test, so dates must be given in order.
class GuestsTest : public GameTest {
protected:
    // The purse is filled before StartGame, so the game starts with these amounts. The 1000 gems
    // and coins keep the tests from failing for lack of money; a test that needs an empty purse
    // must change it afterwards.
    void Begin(DateTime day, int invitations = 0, int charms = 0) {
        player = TestPlayer::Experienced();
        player.purse->SeasonalSummon = invitations;
        player.purse->SeasonalBoost = charms;
        player.purse->HardCurrency = 1000;
        player.purse->SoftCurrency = 1000;
        StartGame();
        Visit(day);
    }
    // The clock moves while the collection is open, so the map is entered after the change of date
    // even if the player was on the map before. Advancing on the map itself would leave out that
    // entry.
    static void Visit(DateTime time) {
        if (!StateManager::IsState<State::MonsterCollection>()) Open<State::MonsterCollection>();
        AdvanceTo(time);
        Open<State::Map>();
        RunUntilCalm();
    }
    // Logs enough actions to finish the tasks of the running challenge event, then waits until its
    // guest can be called. The element and block must be the ones that the event asks for, such as
    // Light on 27 March. A failed assertion here returns from this function only, and the calling
    // test goes on.
    static void DoAllTasks(ElementType element, BlockType block) {
        const std::string user = OrvaneAccounts::UserID();
        // The first pair names its type, and the braces after it take that type over. Without it
        // the list would not compile.
        for (const auto& [type, value] : {std::pair(StatType::UseSpecial, 6),
                                          {StatType::IncubateEgg, 2},
                                          {StatType::Gacha, 1},
                                          {StatType::UseBattleItem, 2},
                                          {StatType::LevelUpMonster, 5}})
            Stats::LogStat(user, type, value);
        Stats::LogStat(user, StatType::DefeatMonster, 25, {Stats::Element(element)});
        Stats::LogStat(user, StatType::DestroyBlock, 40, {Stats::Block(block)});
        Stats::LogStat(user, StatType::DefeatBattle, 2, {Stats::TeamElement(element)});
        ASSERT_TRUE(RunUntil([] { return ChallengeEventSystem::Instance()->IsReadyToSummon(); }));
    }
    static engine::Object* PageOfSeasons() {
        return StateManager::Instance()->GetRoot(State::SeasonalEvent())->ContentObject.Get();
    }
    // These three return references to live records, not copies. To compare with an earlier value,
    // a test must first store it in a variable, as with the coins below.
    static const UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static const PlayerSeasonalEventData& Season() { return **DataLayer::Instance()->UserGameData->SeasonalEventData; }
    static const UserChallengeEventData& Tasks() { return *DataLayer::Instance()->UserChallengeEventData; }
    static bool IsLit(IGNType badge) { return IGNotificationSystem::Instance()->IsNotificationActive(badge); }
};

// On each day of the next years, exactly one of the six guests is here.
TEST_F(GuestsTest, GuestsComeInTurnWithoutEnd) {
    Begin(DateTime::From(2027, 1, 4, 12));
    // Counts the events of both tables whose period contains the given time. Both limits are
    // exclusive, so an event isn't counted in the very second when it begins or ends; the tests
    // below ask at noon, or a minute before midnight.
    const auto count_guests = [](DateTime day) {
        int guests = 0;
        const double time = day.TotalSeconds();
        const auto count = [&](const auto& table) {
            for (const auto& [pid, event] : table)
                guests += event->_AvailableBegin < time && time < event->_AvailableEnd;
        };
        count(ContentLayer::GetTableContents<ContentSeasonalEventData>());
        count(ContentLayer::GetTableContents<ContentChallengeEventData>());
        return guests;
    };
    // Day 1 is the day on which the event begins, hence the minus one: a challenge with OpensOnDay
    // 3 must open 2 * 86400 = 172800 seconds after the event. A value of 0 sets no day and is
    // skipped.
    for (const auto& [pid, event] : ContentLayer::GetTableContents<ContentChallengeEventData>())
        for (const auto& challenge : event->Challenges)
            if (challenge.OpensOnDay > 0)
                ASSERT_EQ(challenge.AvailableBegin, event->_AvailableBegin + (challenge.OpensOnDay - 1) * 86400.0)
                    << pid << ": the challenges must open one by one on later visits, too";
    // The evening before the first event, nobody is here. So the count of one on the next day
    // isn't due to an event that has no real beginning.
    EXPECT_EQ(count_guests(DateTime::From(2027, 1, 3, 23, 59)), 0);
    // Looks at 3285 days, at noon. A gap between two events would give 0 and an overlap 2, and the
    // message names the day by its distance from 4 January 2027.
    for (int day = 0; day < 9 * 365; ++day)
        ASSERT_EQ(count_guests(DateTime::From(2027, 1, 4, 12).AddDays(day)), 1) << day;
    EXPECT_EQ(Season().ActiveSeasonalEvent, 910001000u);
    // Ends the first event as a player who has decided would. Otherwise its guest would still be
    // waiting on 30 March, and the other event could not become active.
    Dispatcher::Send(MConfirmedSeasonalEventEnd::CMsg{.UserID = OrvaneAccounts::UserID()});
    Visit(DateTime::From(2027, 3, 30, 12));
    EXPECT_EQ(SeasonalEventSystem::Instance()->ActiveSeasonalEventData->PID, 910001001u)
        << "the first guest must come again";
}

// Even when the next event has begun.
TEST_F(GuestsTest, SeasonalGuestWaitsUntilThePlayerDecides) {
    Begin(DateTime::From(2027, 1, 20, 12), 12, 35);
    // On 1 April the period of event 910001001 has begun already, yet the old guest must keep its
    // place and the invitations must stay untouched. The visits before it cover the time between.
    for (const auto& [month, day] : {std::pair(1, 31), {2, 2}, {4, 1}}) {
        Visit(DateTime::From(2027, month, day, 12));
        EXPECT_EQ(Season().ActiveSeasonalEvent, 910001000u);
        EXPECT_EQ(Purse().SeasonalSummon, 12);
    }
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    // Back doesn't leave the screen at once when the event is over. It asks first, and Confirm
    // gives up the guest.
    Press("Back");
    RunUntilCalm();
    Press("Confirm");
    RunUntilCalm();
    // No new visit and no change of date comes between, so giving up the old guest must itself let
    // the waiting event begin.
    EXPECT_EQ(Season().ActiveSeasonalEvent, 910001001u) << "the next guest must come at once";
    ExpectServerInSync();
}

TEST_F(GuestsTest, BoostingASeasonalGuestGivesAChest) {
    Begin(*DayFor(State::SeasonalEvent()), 40, 35);
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    TakePicture("season");
    // The second press comes while the first boost is under way and must buy nothing. The first
    // boost costs 10 of the 35 charms, which leaves 25. That would be enough for the next one at
    // 20, so a boost bought twice would show as 5 charms.
    Press("Use");
    Press("Use");
    ASSERT_TRUE(RunUntil([] { return Season().CurrentBoosts == 1; }));
    RunUntilCalm();
    EXPECT_EQ(Purse().SeasonalBoost, 25);
    EXPECT_EQ(engine::Object::Find("Use")->Part<engine::Text>("Price/Cost").Content(), "20")
        << "the button must show the price of the next boost";
    EXPECT_TRUE(RunUntil([] { return engine::Object::FindFirst<Chest>(); })) << "the present must be in a chest";
    RunUntilCalm();
    TakePicture("season_present");
    // The test doesn't open the chest by its buttons, so it is cleared away here.
    ChestSystem::Instance()->CleanUp();
}

// Attack and health are whole numbers, and small at first. Even so, each boost must raise them, since the player pays
// for it.
TEST_F(GuestsTest, EachBoostMakesASeasonalGuestStronger) {
    Begin(DateTime::From(2027, 1, 10, 12));
    for (const auto& [pid, season] : ContentLayer::GetTableContents<ContentSeasonalEventData>()) {
        // Builds the guest as it would be after the given number of boosts. The strength is a
        // percentage and the stage takes a factor, so 125 is handed over as 1.25.
        const auto guest = [&](int boosts) {
            return GuestStage::Make(season->SeasonalMonster,
                                    float(UtilityMethods::GetGuestStrength(*season, boosts)) / 100);
        };
        // Compares each number of boosts with the next, up to the last increment: with three
        // increments, 0 with 1, 1 with 2 and 2 with 3. Equal values fail too, so an increase that
        // is lost in rounding is found.
        for (int boosts = 0; boosts < int(season->BoostIncrements.size()); ++boosts) {
            EXPECT_LT(guest(boosts)->Attack, guest(boosts + 1)->Attack) << season->EventName << boosts;
            EXPECT_LT(guest(boosts)->Health, guest(boosts + 1)->Health) << season->EventName << boosts;
        }
    }
}

TEST_F(GuestsTest, LeavingTheSeasonalGuestOpensAPendingChestFirst) {
    Begin(DateTime::From(2027, 1, 10, 12), 0, 10);  // exactly the cost of one boost
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    Press("Use");
    // Waits just until the boost is counted. Waiting for calm could let the animation end and the
    // chest appear, and then Back would no longer be pressed while the chest is pending.
    ASSERT_TRUE(RunUntil([] { return Season().CurrentBoosts == 1; }));
    ASSERT_FALSE(engine::Object::FindFirst<Chest>()) << "the animation of the boost comes first";
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return engine::Object::FindFirst<Chest>(); }));
    // The chest must take the place of leaving: the screen is still the guest's, and no change to
    // another one has started.
    EXPECT_TRUE(StateManager::IsState<State::SeasonalEvent>() && !StateManager::IsChangingState());
}

// Invitations from quests can be in Lost Property, which opens on top of the guest's screen.
TEST_F(GuestsTest, InvitationsFromLostPropertyAreCountedAtOnce) {
    Begin(DateTime::From(2027, 1, 10, 12));
    Open<State::SeasonalEvent>();
    const auto says = [] { return PageOfSeasons()->Part<engine::Text>("Content/Invitation/Bar/Label").Content(); };
    const std::string before = says();
    // Plays the collecting of a present by hand: an entry waits in Lost Property, its 40
    // invitations are paid out, and then the entry is removed. The guest's screen isn't opened
    // again in between, so the label must follow by itself.
    DataLayer::Instance()->PendingRewards.Add("present", std::make_shared<PendingRewardsData>());
    RewardReceiver::ApplyReward({.RewardType = ZXObjectType::SeasonalSummon, .Quantity = 40});
    RemoveFromStash({"present"});
    EXPECT_NE(says(), before);
    EXPECT_TRUE(IsLit(IGNType::SeasonalSummonAvaliable));
}

TEST_F(GuestsTest, BoostingNeedsEnoughCharms) {
    // Five charms are half the price of the first boost. The popup must appear, and the charms
    // must not be taken in part.
    Begin(DateTime::From(2027, 1, 10, 12), 0, 5);
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    Press("Use");
    RunUntilCalm();
    TakePicture("season_too_little");
    EXPECT_TRUE(engine::Object::FindFirst<EventNECPopup>());
    EXPECT_EQ(Purse().SeasonalBoost, 5);
}

TEST_F(GuestsTest, SummoningASeasonalGuestEndsItsEvent) {
    Begin(DateTime::From(2027, 2, 10, 12), 44, 0);
    const int before = DataLayer::Instance()->PlayerMonsters.Count();
    // Completes today's quests, without collecting their rewards.
    for (const auto& quest : Quest::OfList(QuestGroupType::Daily))
        if (const StatType* stat = QuestObjectiveConstants::StatMapping.Find(quest.Objective->QuestType))
            Stats::LogStat(OrvaneAccounts::UserID(), *stat, 200);
    // Counts the waiting rewards that are invitations. Other rewards of the quests may stay in
    // Lost Property, so the whole list can't be counted instead.
    const auto invitations = [] {
        return std::ranges::count_if(DataLayer::Instance()->PendingRewards.List(), [](const auto& waiting) {
            return waiting->PendingReward.RewardType == ZXObjectType::SeasonalSummon;
        });
    };
    // Makes sure that invitations are waiting before the guest is called. Without this, finding
    // none at the end would prove nothing.
    ASSERT_TRUE(RunUntil([&] { return invitations() > 0; }));
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    TakePicture("season_2");
    Press("Call");
    RunUntilCalm();
    Press("Confirm");  // the warning that the guest could still be boosted
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before + 1);
    EXPECT_EQ(Purse().SeasonalSummon, 0) << "leftover invitations must end with the event";
    // The clock still stands within the period of the event, so the date alone would let it begin
    // again. That it was completed must prevent this.
    EXPECT_EQ(Season().ActiveSeasonalEvent, 0u) << "the same event must not begin again";
    EXPECT_EQ(invitations(), 0) << "uncollected invitations must end, too";
    ExpectServerInSync();
    // The condition also acts: it taps again on each try until the map is reached. So the test
    // needn't know how many steps the hatching has, or when the button can be tapped.
    ASSERT_TRUE(RunUntil([] {
        engine::Finger::Tap("Onwards");
        return StateManager::IsState<State::Map>() && !StateManager::IsChangingState();
    }));
}

TEST_F(GuestsTest, GuestsTakeTokensOnlyIfThePlayerAgrees) {
    Begin(DateTime::From(2027, 1, 21, 23, 59), 12, 35);
    Open<State::SeasonalEvent>();
    AdvanceTo(DateTime::From(2027, 1, 22, 0, 1));  // the event ends while the screen is open
    EXPECT_TRUE(RunUntil([] { return engine::Object::Find("Full"); })) << "the last chance must begin";
    // Leaves by opening another screen directly, without Back and so without the question. That
    // isn't a decision, so the guest and the tokens must stay. Each round ends on the guest's
    // screen, where the next round and the steps after the loop start.
    for (const State::Type screen : {State::Type(State::Map()), State::Type(State::Gacha())}) {
        Open(screen);
        RunUntilCalm();
        EXPECT_EQ(Purse().SeasonalSummon, 12) << screen.Name();
        EXPECT_EQ(Season().ActiveSeasonalEvent, 910001000u);
        Open<State::SeasonalEvent>();
    }
    RunUntilCalm();
    TakePicture("season_over");
    Press("Back");
    RunUntilCalm();
    TakePicture("season_warning");
    // The warning appears on top of the guest's screen. The state must not have changed yet, or
    // the player would be asked after leaving.
    EXPECT_EQ(StateManager::CurrentState(), State::SeasonalEvent());
    Press("Cancel");  // the player doesn't decide yet
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsState<State::SeasonalEvent>(); }));
    RunUntilCalm();
    EXPECT_EQ(Purse().SeasonalSummon, 12);
    EXPECT_EQ(Season().ActiveSeasonalEvent, 910001000u);
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    // The full price is that of all 40 invitations. The 12 in the purse must not lower it here,
    // since the text shows the price before any reduction.
    const int all = UtilityMethods::SeasonalSummonToHard(40);
    EXPECT_EQ(TextOf("Full"), Localise("LOC_MONTHEVENT_FULL_PRICE", all));
    Press("Back");
    RunUntilCalm();
    Press("Confirm");
    RunUntilCalm();
    // Agreeing takes both kinds of tokens, the 12 invitations and the 35 charms, and enters the
    // event once in the list of completed ones.
    EXPECT_EQ(Purse().SeasonalSummon, 0);
    EXPECT_EQ(Purse().SeasonalBoost, 0);
    EXPECT_EQ(Season().ActiveSeasonalEvent, 0u);
    EXPECT_EQ(Season().CompletedSeasonEvents->size(), 1u);
    // The screen can also be opened when no guest is here. It must then show neither the title nor
    // the timer of the guest who has just left.
    Open<State::SeasonalEvent>();
    const engine::Object* top = engine::Object::Find("Guest")->Child("Top");
    EXPECT_EQ(top->Part<engine::Text>("Title").Content(), "") << "without a guest, the title must be empty";
    EXPECT_FALSE(top->Child("Timer")->ActiveSelf());
}

TEST_F(GuestsTest, LastChanceCanBePaidWithGemsThatWereBoughtForIt) {
    Begin(DateTime::From(2027, 1, 21, 23, 59), 12);
    Open<State::SeasonalEvent>();
    AdvanceTo(DateTime::From(2027, 1, 22, 0, 1));
    Open<State::Map>();
    EXPECT_TRUE(IsLit(IGNType::SeasonalEventEnd));
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    // A reference to the live record, so the assignments below change the purse itself. It is set
    // to 0 only now, so that Call meets an empty purse.
    auto& gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    gems = 0;
    Press("Call");
    RunUntilCalm();
    gems = 1000;
    // Stands in for a finished purchase: the gems are added first, then the shop reports success.
    // The order matters, as whoever listens must find the gems in the purse. Confirm must then be
    // there without a second press of Call.
    Shop::Instance()->TransactionComplete.Raise({.Success = true});
    RunUntilCalm();
    Press("Confirm");  // pays for the missing invitations
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
}

// Nothing is left to pay for, so the button has a text in place of the price.
TEST_F(GuestsTest, LastChanceIsFreeIfNothingIsMissing) {
    // 33 invitations are fewer than the 40 of the full price, yet nothing may be missing. So this
    // also checks that the last chance asks for fewer invitations.
    Begin(DateTime::From(2027, 1, 21, 23, 59), 33);
    AdvanceTo(DateTime::From(2027, 1, 22, 0, 1));
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    TakePicture("season_over_and_invited");
    EXPECT_EQ(TextOf("Call"), Localise("LOC_MONTHEVENT_CALL"));
    Press("Call");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    RunUntilCalm();

    // The same for a guest of a challenge event: the tasks are done in time, but the guest is
    // called only after the event has ended.
    Visit(DateTime::From(2027, 3, 27, 12));
    DoAllTasks(ElementType::Light, BlockType::Light);
    AdvanceTo(DateTime::From(2027, 3, 29, 0, 1));
    Open<State::ChallengeEvent>();
    RunUntilCalm();
    TakePicture("tasks_over_and_done");
    EXPECT_FALSE(engine::Object::Find("Headline")) << "it says how to bring a guest who is at the door already";
    Press("Door");
    RunUntilCalm();
    TakePicture("tasks_farewell_when_done");
    // With the tasks done, Confirm in the farewell calls the guest rather than sending it away, so
    // its text must say so.
    EXPECT_EQ(TextOf("Confirm"), Localise("LOC_MONTHEVENT_CALL"));
    Press("Confirm");
    ASSERT_TRUE(RunUntil([] { return Tasks().ActiveChallengeEvent == 0u; }));
}

// Otherwise the guest would go to Lost Property, and the player would look for it in the collection.
TEST_F(GuestsTest, GuestsAreOnlySummonedIfTheCollectionHasRoom) {
    Begin(DateTime::From(2027, 1, 10, 12), 40);
    // Only the stored count is raised to the limit, with no monsters added. That is enough to make
    // the collection count as full.
    DataLayer::Instance()->UserGameData->monster_count = Global::GConfig->MonsterStorageLimit;
    Open<State::SeasonalEvent>();
    RunUntilCalm();
    Press("Call");
    RunUntilCalm();
    TakePicture("season_without_room");
    EXPECT_TRUE(GenericPopupCanvas::Instance()->IsShown());
    EXPECT_EQ(Purse().SeasonalSummon, 40);
}

// An event can be removed from the content while it is active.
TEST_F(GuestsTest, EventThatWasRemovedFromTheContentEndsOnce) {
    // Begin can't be used here: it replaces the player and starts the game at once, but the
    // unknown event must be in the record before the start.
    player = TestPlayer::Experienced();
    player.user->SeasonalEventData->ActiveSeasonalEvent = 4711;
    StartGame();
    // The first visit must end the event and the second must not end it again, which would show as
    // 4711 twice in the list.
    for (int day = 1; day <= 2; ++day) Visit(DateTime::From(2027, 1, day, 12));  // no other event has begun yet
    EXPECT_EQ(Season().ActiveSeasonalEvent, 0u);
    EXPECT_EQ(*Season().CompletedSeasonEvents, std::vector<int>{4711});
}

TEST_F(GuestsTest, EachChallengeIsRewardedOnce) {
    Begin(DateTime::From(2027, 2, 20, 12));
    ASSERT_EQ(Tasks().ActiveChallengeEvent, 920002000u);
    const std::string user = OrvaneAccounts::UserID();
    // Six defeated Fire monsters and six specials complete the first challenge of this event, and
    // nothing claims its reward yet.
    Stats::LogStat(user, StatType::DefeatMonster, 6, {Stats::Element(ElementType::Fire)});
    Stats::LogStat(user, StatType::UseSpecial, 6);
    RunUntilCalm();
    const auto& event = *ChallengeEventSystem::Instance()->ActiveChallengeEventData;
    EXPECT_TRUE(ChallengeEventSystem::ChallengeReadyToClaim(event.Challenges[0]));
    Open<State::Hub>();
    EXPECT_TRUE(IsLit(IGNType::ChallengeEventChallengeToClaim));
    Open<State::ChallengeEvent>();
    RunUntilCalm();
    TakePicture("tasks");
    const int coins = Purse().SoftCurrency;
    EXPECT_EQ(TextOf("Note"), Localise("LOC_CHALLENGEEVENT_DONE"));
    Press("Fetch");
    RunUntilCalm();
    // The coins are in the purse before the chest is opened, so skipping the chest below must not
    // change the amount.
    EXPECT_EQ(Purse().SoftCurrency, coins + 400);
    Press("OpenChestButton");
    Press("SkipChestButton");
    EXPECT_TRUE(RunUntil([] { return !ChestSystem::Instance()->ChestsRef(); }));
    EXPECT_EQ(TextOf("Note"), Localise("LOC_CHALLENGEEVENT_PAID"));
    // Claims the same challenge again by a message, without the screen and its buttons. The rule
    // must hold there too, and the coins must stay at 400 more than before, not 800.
    Dispatcher::Send(MClaimChallengeEventChallenge::CMsg{.UserID = user, .ChallengePID = 1});
    RunUntilCalm();
    EXPECT_EQ(Purse().SoftCurrency, coins + 400);
    Open<State::Map>();
    EXPECT_FALSE(IsLit(IGNType::ChallengeEventChallengeToClaim));

    // The reward has been claimed, so it must not go to Lost Property when the guest leaves.
    const int stashed = DataLayer::Instance()->PendingRewards.Count();
    Dispatcher::Send(MEndChallengeEvent::CMsg{.UserID = user});
    RunUntilCalm();
    EXPECT_EQ(Tasks().ActiveChallengeEvent, 0u);
    EXPECT_EQ(DataLayer::Instance()->PendingRewards.Count(), stashed);
}

TEST_F(GuestsTest, ChallengeGuestCanBeSummonedWhenAllTasksAreDone) {
    Begin(DateTime::From(2027, 3, 27, 12));
    const int before = DataLayer::Instance()->PlayerMonsters.Count();
    DoAllTasks(ElementType::Light, BlockType::Light);
    Dispatcher::Send(MClaimChallengeEventChallenge::CMsg{.UserID = OrvaneAccounts::UserID(), .ChallengePID = 1});
    RunUntilCalm();
    int coins = Purse().SoftCurrency;  // expected at the end; the claimed reward isn't paid again
    // Adds up the coins of the challenges that are done but not claimed. Calling the guest must
    // pay them, too, directly into the purse. Challenge 1 is left out because its coins are in the
    // starting amount already.
    for (const auto& step : ChallengeEventSystem::Instance()->ActiveChallengeEventData->Challenges)
        for (const RewardData& reward : step.ChallengeReward.GetRewards(RewardSourceType::ChallengeEvent))
            if (step.PID != 1 && reward.RewardType == ZXObjectType::SoftCurrency) coins += reward.Quantity;
    Open<State::ChallengeEvent>();
    RunUntilCalm();
    TakePicture("tasks_done");
    EXPECT_FALSE(engine::Object::Find("Headline")) << "it says how to bring a guest who only has to be called";
    ASSERT_TRUE(ChallengeEventSystem::Instance()->IsReadyToSummon());
    Press("Call");
    ASSERT_TRUE(RunUntil([] { return Tasks().ActiveChallengeEvent == 0u; }));
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before + 1);
    EXPECT_EQ(Purse().SoftCurrency, coins);
}

// Tasks must not ask for battles that the player can't win yet, or that are much too easy.
TEST_F(GuestsTest, TasksFitThePlayersProgress) {
    Begin(*DayFor(State::ChallengeEvent()));
    // Checks the running event: every challenge must have two tasks that count, and challenge 2
    // must have the expected type in second place, challenge 5 in first place. The number is
    // asserted first, because the indices below rely on it.
    const auto expect = [](QuestType second, QuestType last) {
        const auto* event = ChallengeEventSystem::Instance()->ActiveChallengeEventData;
        ASSERT_TRUE(event);
        for (const auto& step : event->Challenges) {
            std::vector<QuestType> tasks;
            for (const auto& task : step.Tasks)
                if (!ChallengeEventSystem::IsIgnored(task)) tasks.push_back(task.Type);
            ASSERT_EQ(tasks.size(), 2u) << step.PID;
            if (step.PID == 2) EXPECT_EQ(tasks[1], second);
            if (step.PID == 5) EXPECT_EQ(tasks[0], last);
        }
    };
    expect(QuestType::DefeatMonsters, QuestType::DefeatMonsters);
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Progress is written straight into the live record, before the next visit, so the next event
    // is met with it. Hard progress turns both checked tasks into battles; Extreme progress
    // further down turns the last one into an arena battle.
    user.SetBattleProgressBit(9, BattleTier::Hard, true, MedalQuality::Bronze);
    // Ends the running event before the clock moves. Its guest would otherwise wait, and the check
    // would see the tasks of the old event again.
    const auto visit_next = [](DateTime day) {
        Dispatcher::Send(MEndChallengeEvent::CMsg{.UserID = OrvaneAccounts::UserID()});
        Visit(day);
    };
    visit_next(DateTime::From(2027, 2, 20, 12));
    expect(QuestType::Battle, QuestType::Battle);
    user.SetBattleProgressBit(9, BattleTier::Extreme, true, MedalQuality::Bronze);
    visit_next(DateTime::From(2027, 3, 20, 12));
    expect(QuestType::Battle, QuestType::ArenaBattle);
}

TEST_F(GuestsTest, ChallengeGuestWaitsAfterTheEndOfItsEvent) {
    Begin(DateTime::From(2027, 2, 28, 23, 59));
    const std::string user = OrvaneAccounts::UserID();
    Stats::LogStat(user, StatType::DefeatMonster, 6, {Stats::Element(ElementType::Fire)});
    Stats::LogStat(user, StatType::UseSpecial, 6);
    RunUntilCalm();
    Open<State::ChallengeEvent>();
    AdvanceTo(DateTime::From(2027, 3, 1, 0, 1));  // the event ends while the screen is open
    Stats::LogStat(user, StatType::IncubateEgg, 2);
    RunUntilCalm();
    TakePicture("tasks_over");
    // The price is 48 where the full price is 60, so a fifth is taken off: 60 - 12 = 48.
    EXPECT_EQ(ChallengeEventSystem::Instance()->LastChanceCostDiscounted(), 48);
    EXPECT_EQ(TextOf("Full"), Localise("LOC_CHALLENGEEVENT_FULL_PRICE", 60));
    Press("Back");
    RunUntilCalm();
    TakePicture("tasks_farewell");
    EXPECT_EQ(StateManager::CurrentState(), State::ChallengeEvent());
    // The buttons differ from the seasonal warning. Here Close puts the decision off and Cancel
    // sends the guest away; there Cancel puts it off and Confirm sends the guest away.
    Press("Close");
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsState<State::ChallengeEvent>(); }))
        << "the player can leave without a decision";
    EXPECT_EQ(Tasks().ActiveChallengeEvent, 920002000u);

    Open<State::ChallengeEvent>();
    RunUntilCalm();
    Press("Back");
    RunUntilCalm();
    // Both numbers are taken while the farewell is open, just before the decision, so that only
    // its effects are measured.
    const int coins = Purse().SoftCurrency, stashed = DataLayer::Instance()->PendingRewards.Count();
    Press("Cancel");
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsState<State::ChallengeEvent>(); }));
    RunUntilCalm();
    EXPECT_EQ(Tasks().ActiveChallengeEvent, 0u);
    EXPECT_EQ(Tasks().CompletedChallengeEvents->size(), 1u);
    // When the guest is sent away, the unclaimed reward isn't paid into the purse, as it is when
    // the guest is called. It becomes one entry in Lost Property, for the one challenge that was
    // completed.
    EXPECT_EQ(Purse().SoftCurrency, coins);
    EXPECT_EQ(DataLayer::Instance()->PendingRewards.Count(), stashed + 1)
        << "the earned reward must be in Lost Property";
}

}  // namespace game
