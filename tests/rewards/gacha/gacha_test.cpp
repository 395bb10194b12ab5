// The hatcheries in the whole game: what the next creature costs, and that the player gets the creature that has
// hatched on the screen.
#include <set>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "core/input_gate.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/stats.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "monsters/hatch/egg_hatch.h"
#include "monsters/hatch_system.h"
#include "monsters/view/monster_info_panel.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "rewards/gacha/gacha_carousel.h"
#include "rewards/gacha/gacha_content.h"
#include "rewards/gacha/gacha_drop_rates.h"
#include "rewards/gacha/gacha_system.h"
#include "server/core/player_records.h"
#include "server/server_test.h"
#include "services/ads.h"
#include "services/injected_fault.h"
#include "shop/ads.h"
#include "ui/popups/generic_popup_canvas.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

// Fixture for tests that run the whole game. A test first changes `player`, then calls Enter,
// which starts the game with those values. From then on it works through System() and Purse(),
// which reach the running game's own objects.
class GachaTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Many tests later expect exactly 5000 coins, which proves that a hatching was free or
        // paid for with an ad. A test that needs other amounts overwrites this before Enter.
        player.purse->SoftCurrency = 5000;
    }
    void Enter() {
        StartGame();
        // The available hatcheries are sorted by type: Daily goes to `village_`, Premium to
        // `good_`, and whatever remains to `today_`. If two share a slot, the later one wins.
        Open<State::Gacha>();
        for (const auto* gacha : GachaSystem::GetAvailableGachas())
            (gacha->Type == GachaType::Daily ? village_ : gacha->Type == GachaType::Premium ? good_ : today_) = gacha;
        // `today_` isn't demanded here, so a test must not rely on it without its own check. A
        // failed ASSERT leaves only Enter, and the calling test goes on.
        ASSERT_TRUE(village_ && good_);
    }
    static GachaSystem& System() { return *GachaSystem::Instance(); }
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    // Keeps stepping the game loop until the real clock has advanced by `seconds`, so animations
    // and requests go on during the wait. It overshoots by up to one frame, and zero seconds run
    // no frame.
    static void Wait(double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        while (engine::Clock::RealNow() < until) engine::Loop::Step();
    }
    // Hatches the pending creatures, and goes back to the hatcheries. Returns the species that were shown.
    static std::vector<unsigned> SeeItHatch() {
        // Callers may press a button and come here directly, because the change to the hatching
        // screen is awaited first.
        EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
        std::vector<unsigned> seen;
        // The TIDs are copied while the scene is still open, so the result doesn't depend on what
        // happens to the pending list after the exit.
        for (const auto& monster : HatchSystem::Instance()->PendingMonsters) seen.push_back(monster->TID);
        EggHatch& scene = *HatchSystem::Instance()->EggHatchRef;
        // The condition has a side effect: it taps each time it is checked, which hurries the
        // scene along until it allows the exit.
        EXPECT_TRUE(RunUntil([&] {
            scene.Get<engine::TapToHurry>()->OnClick({});
            return scene.CanExitNow;
        }));
        scene.Exit();
        // Being in the Gacha state isn't enough, as the change of screens may still be running.
        // Waiting for its end lets the caller open a hatchery straight away.
        EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Gacha>() && !StateManager::IsChangingState(); }));
        return seen;
    }
    // Loads the player's record of type T through the server's own records and returns it as JSON.
    // Tests compare this with the JSON of the client's copy, so a difference in any written field
    // fails, not just one in the field a test has in mind.
    template <class T>
    static std::string OnServer() {
        const PlayerRecords server(OrvaneAccounts::UserID());
        const auto record = server.LoadData<T>();
        EXPECT_TRUE(RunUntil([&] { return record.IsDone(); }));
        // The text is made before Rollback, which ends this read without storing anything.
        const std::string text = engine::ToJson(*record.Result());
        server.Rollback();
        return text;
    }

    const ContentGachaData *village_ = nullptr, *good_ = nullptr, *today_ = nullptr;
};

}  // namespace

TEST_F(GachaTest, PlayerGetsTheCreatureThatWasShown) {
    Enter();
    TakePicture("gacha_list");
    System().OpenGacha(*village_);
    Wait(1);
    TakePicture("gacha_one");
    Press("Preview3");
    Wait(2);
    TakePicture("gacha_another");
    Press("About");
    const GachaCarousel& previews = *engine::Object::FindFirst<GachaContent>()->SelectedSection.Previews;
    // The carousel counts from zero, so the button Preview3 leads to index 2.
    EXPECT_EQ(previews.Index(), 2);
    EXPECT_TRUE(GlobalMonsterInfo::Panel()->InfoShowing);
    const int kind = int(previews.Current()->MonsterData->PID);
    EXPECT_FALSE(DataLayer::Instance()->UserGameData->encyclopediaSeen->GetBit(kind))
        << "the player has only read about this species";
    GlobalMonsterInfo::Panel()->Hide();
    Wait(1);
    const int before = DataLayer::Instance()->PlayerMonsters.Count();
    Press("Single");
    const std::vector<unsigned> seen = SeeItHatch();
    ASSERT_EQ(seen.size(), 1u);
    ASSERT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before + 1);
    // This relies on the newest creature standing at the end of the list. Its TID must be the one
    // read from the hatching scene, so a creature of the same species wouldn't be enough.
    EXPECT_EQ(MonsterCollection::Instance()->GetMonstersList().back()->TID, seen[0]);
    EXPECT_EQ(Purse().SoftCurrency, 5000) << "the first hatching of a day is free";
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());

    // After a restart the count can only come from what was saved, so this fails if the creature
    // existed just in the client's memory.
    Restart();
    EXPECT_TRUE(RunUntil([&] { return DataLayer::Instance()->PlayerMonsters.Count() == before + 1; }));
}

TEST_F(GachaTest, BackLeadsFromAHatcheryToTheListFirst) {
    Enter();
    System().OpenGacha(*village_);
    Wait(1);
    Press("Back");
    Wait(1);
    // The first Back clears TargetGacha but keeps the Gacha state; only the second one leaves the
    // screen.
    EXPECT_TRUE(StateManager::IsState<State::Gacha>() && !System().TargetGacha);
    Press("Back");
    EXPECT_TRUE(RunUntil([] { return !StateManager::IsState<State::Gacha>(); }));
}

TEST_F(GachaTest, ClientAndServerRollTheSameCreatures) {
    // Sixty rounds need plenty of money. With too little, a round would stop at a question about
    // the price and SeeItHatch would wait in vain.
    player.purse->SoftCurrency = player.purse->HardCurrency = 1'000'000;
    Enter();
    // The capture has to exist before the first roll, because the check after the loop covers what
    // was logged during all the rounds.
    engine::LogCapture log;
    std::set<unsigned> kinds;
    for (int i = 0; i < 60; ++i) {
        // The two remainders mix hatchery and amount. Round 0 opens five at `good_`, round 1 one
        // at `village_`, round 3 one at `good_` and round 4 five at `village_`. The pattern
        // repeats after 12 rounds, so each combination occurs.
        System().OpenGacha(i % 3 ? *village_ : *good_);
        i % 4 ? System().SinglePressed() : System().MultiPressed();
        const std::vector<unsigned> seen = SeeItHatch();
        EXPECT_EQ(seen.size(), i % 4 ? 1u : 5u);
        kinds.insert(seen.begin(), seen.end());
    }
    // The rounds hatch 15 times five and 45 times one creature, 120 in all. More than 15 different
    // TIDs among them show that the rolls really vary; otherwise, agreement between client and
    // server would prove little.
    EXPECT_GT(kinds.size(), 15u);
    EXPECT_FALSE(log.Has("other creatures"));
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());
    // The purse shows only what was paid. The user's record is compared as well, so that other
    // changes made by a hatching also agree on both sides.
    EXPECT_EQ(engine::ToJson(*DataLayer::Instance()->UserGameData), OnServer<UserData>());
}

// Including rarities that hatch only once in several hundred eggs.
TEST_F(GachaTest, ListShowsAllRaritiesThatCanHatch) {
    StartGame();
    // The five rate lines are made once and filled again for each hatchery. ShowShares must
    // therefore also hide lines that the previous hatchery had shown, which the ActiveSelf check
    // below would notice.
    std::vector<engine::Ref<GachaDropRate>> lines;
    for (int i = 0; i < 5; ++i)
        lines.emplace_back(engine::Copy(engine::Template::Load("gacha/rate"))->Get<GachaDropRate>());
    // This walks the whole catalogue, so hatcheries that aren't available today are checked too.
    for (const auto& [pid, gacha] : ContentLayer::GetTableContents<ContentGachaData>()) {
        const RarityShares shares = GetRarityShares(gacha->StandardRoll.Reward.Reward);
        ShowShares(shares, lines);
        int listed = 0;  // "under 1%" counts as 1
        for (size_t i = 0; i < shares.size(); ++i) {
            const engine::Object& line = *lines[i]->GetObject();
            EXPECT_EQ(line.ActiveSelf(), shares[i] > 0) << gacha->InterfaceName << ", rarity " << i;
            // The text is read even for a hidden line, but it is only judged where the share is
            // above zero.
            const std::string says = line.Child("Rate")->Get<engine::Text>()->Content();
            if (shares[i] > 0) EXPECT_EQ(says.starts_with("under"), shares[i] < 0.01f) << says << " for " << shares[i];
            // std::stoi reads the digits at the start and ignores what follows. Lines that begin
            // with 60 and 39 and one that begins with "under" add up to 60 + 39 + 1 = 100.
            if (shares[i] > 0) listed += says.starts_with("under") ? 1 : std::stoi(says);
        }
        EXPECT_EQ(listed, 100) << gacha->InterfaceName << ": the list says \"Out of a hundred eggs\"";

        // The rarities must also hatch as often as the list says.
        constexpr int kEggs = 1000;
        // A fixed seed makes the rolls the same on each run, so the tolerance below can't fail by
        // bad luck now and then. It starts anew for each hatchery, so their order doesn't matter.
        engine::Random chance(7);
        // The rarity's number is the index, as in `shares`. A rarity beyond the fifth makes at()
        // throw instead of being lost.
        std::array<int, 5> hatched{};
        for (int egg = 0; egg < kEggs; ++egg)
            for (const RewardData& reward : gacha->StandardRoll.Reward.GetRewards({.rng = &chance}))
                for (const auto& monster : GetMonstersOfReward(reward))
                    ++hatched.at(size_t(monster->Content()->Rarity));
        // A share of 0.30 passes with about 250 to 350 creatures out of 1000. Chance alone rarely
        // strays that far, as the standard deviation is at most about 0.016. For a very rare
        // rarity the check is weak: a share of 0.002 also passes if none hatched.
        for (size_t i = 0; i < shares.size(); ++i)
            EXPECT_NEAR(float(hatched[i]) / kEggs, shares[i], 0.05) << gacha->InterfaceName << ", rarity " << i;
    }
}

TEST_F(GachaTest, PreviewsIncludeTheMostLikelyRarity) {
    Enter();
    for (const auto& [pid, gacha] : ContentLayer::GetTableContents<ContentGachaData>()) {
        const RarityShares shares = GetRarityShares(gacha->StandardRoll.Reward.Reward);
        // The position of the largest share is the number of the rarity. With shares of 0.2, 0.5,
        // 0.3, 0 and 0 that is 1. If two are equally large, the first counts.
        const auto likely = ContentRarity(std::ranges::max_element(shares) - shares.begin());
        EXPECT_TRUE(std::ranges::any_of(gacha->PreviewMonsters, [&](const auto& preview) {
            return ContentLayer::GetDataObject<ContentMonsterData>(preview.PID)->Rarity == likely;
        })) << gacha->InterfaceName;
    }
}

TEST_F(GachaTest, RerollShowsTheHatchingOnceMore) {
    Enter();
    System().OpenGacha(*village_);
    System().SinglePressed();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    // This hatchery exists only in the test, to give the reroll a known price. PendingGachaData
    // points at this local object, so it is set back to `village_` before the hatching is
    // finished.
    ContentGachaData priced;
    priced.RerollCostType = Kind::HardCurrency;
    priced.RerollCostValue = 30;
    System().PendingGachaData = &priced;
    EggHatch& scene = *HatchSystem::Instance()->EggHatchRef;
    // Like the loop in SeeItHatch, but without the exit, because the scene must stay open for the
    // reroll.
    const auto see = [&] {
        return RunUntil([&] {
            scene.Get<engine::TapToHurry>()->OnClick({});
            return scene.CanExitNow;
        });
    };
    ASSERT_TRUE(see());
    Wait(0.6);
    TakePicture("hatch_reroll");
    EXPECT_EQ(TextOf("Reroll"), "30");
    Press("Reroll");
    scene.Exit();  // ignored while the screen is covered
    // CanExitNow was true a moment ago. That it is false again shows that the hatching has started
    // over, and the next see() waits for its second end.
    EXPECT_FALSE(scene.CanExitNow);
    ASSERT_TRUE(see());
    System().PendingGachaData = village_;
    // The scene is still open and may be left, so this call mainly does the exit and waits for the
    // hatcheries.
    SeeItHatch();
}

TEST_F(GachaTest, TicketsAreUsedFirstThenCoinsThenGems) {
    // One egg costs 500 coins, so 520 pay for exactly one and leave 20. The third egg then lacks
    // 480, which is what leads to the offer to use gems.
    player.purse->SoftCurrency = 520;
    player.purse->HardCurrency = 100;
    Enter();
    const unsigned paper = village_->StandardRoll.TicketCost.CostType;
    const auto tickets = [&] { return Purse().GetCurrency(Kind::NewGachaTicket, paper); };
    // The ticket is added to the client's purse here and to the server's below. Both must hold it,
    // or the two would disagree about how the egg is paid for.
    Purse().AddSubCurrency<ContentSubCurrencyData>(paper, 1);
    const PlayerRecords server(OrvaneAccounts::UserID());
    const auto purse = server.LoadData<UserCurrencyData>();
    ASSERT_TRUE(RunUntil([&] { return purse.IsDone(); }));
    purse.Result()->AddSubCurrency<ContentSubCurrencyData>(paper, 1);
    // Today's free hatching has been used, and so has the one for an ad.
    const auto day = std::int64_t(TimerManager::StartOfDay());
    // Both copies get the same single entry for this hatchery, so client and server agree that
    // today's free ways are gone. Assigning the list replaces earlier entries.
    for (UserCurrencyData* each : {&Purse(), purse.Result().get()})
        *each->GachaRollTimes = {{village_->PID, day, std::int64_t(TimerManager::GetTime()), day}};
    // The push comes after all changes to the server's purse, and the hatchery is opened only once
    // it is done. Otherwise the server could still judge by the old purse.
    const auto saved = server.PushData();
    ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));

    System().OpenGacha(*village_);
    // The same label shows the price in whichever currency is next in turn: here 1 ticket, later
    // 500 coins.
    EXPECT_EQ(TextOf("Cost"), "1");
    Press("Single");
    SeeItHatch();
    EXPECT_EQ(tickets(), 0);
    EXPECT_EQ(Purse().SoftCurrency, 520);

    System().OpenGacha(*village_);
    Wait(1);
    TakePicture("gacha_paid");
    EXPECT_EQ(TextOf("Cost"), "500");
    Press("Single");
    SeeItHatch();
    EXPECT_EQ(Purse().SoftCurrency, 20);

    // The missing coins can be bought for gems. If the player declines, nothing hatches, and they can try again.
    System().OpenGacha(*village_);
    Press("Single");
    Wait(1);
    TakePicture("gacha_too_dear");
    // A purchase counts as running while the question is open. Cancel must end it, or the next
    // press of the same button would do nothing.
    EXPECT_TRUE(System().IsPurchasing());
    Press("Cancel");
    EXPECT_FALSE(System().IsPurchasing());
    Press("Single");
    Wait(0.5);
    Press("Confirm");
    SeeItHatch();
    // The 20 coins that were left are spent too, and gems cover the rest. The test fixes no rate
    // of exchange; it only expects fewer gems than before.
    EXPECT_EQ(Purse().SoftCurrency, 0);
    EXPECT_LT(Purse().HardCurrency, 100);
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());
}

// The button that welcomes a new creature leads back to the hatchery, which has its own buttons at the same place.
TEST_F(GachaTest, TapsOnTheWelcomeButtonDontPayForTheNextCreature) {
    player = TestPlayer::Experienced();  // with tickets for more than one creature
    Enter();
    System().OpenGacha(*good_);
    // The button needs a few frames to take its place before it is measured.
    engine::Loop::RunFrames(5);
    const auto& five = *engine::RectTransform::Of(engine::Object::Find("Multi"));
    const engine::Rect area = five.Area();
    // The point lies 30% across the button for five eggs and halfway up. It is worked out once, as
    // later taps must hit the same spot on whichever screen is showing.
    const engine::Vec2 place = five.ScreenPoint({area.x + area.width * 0.3f, area.y + area.height / 2});
    const auto tap = [place] {
        engine::Input::Press(place);
        engine::Input::Release(place);
    };
    const int gems = Purse().HardCurrency;
    // One pause is shorter than the double tap time of 0.4 seconds set below and one is longer, so
    // both hasty and slower tapping are covered.
    for (const double pause : {0.15, 0.5}) {
        Press("Single");
        ASSERT_TRUE(RunUntil([] {
            // Find gives null until the button exists, so that is checked before CanTap.
            const engine::Object* welcome = engine::Object::Find("Onwards");
            return welcome && engine::Finger::CanTap(welcome);
        }));
        // Here the animations take their normal time, because the taps have to fall into the
        // moments between the screens. Hurry and double tap time are set back before the next
        // Press.
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        engine::Input::double_tap_time = 0.4;
        double stops = INFINITY;  // the taps end half a second after the return to the hatchery
        while (engine::Clock::RealNow() < stops) {
            tap();
            Wait(pause);
            // The end is set only once, when `stops` is still infinite. If the return is noticed
            // at second 12, the taps go on until 12.5. Without that condition each tap in the
            // hatchery would move the end further away and the loop would never finish.
            if (stops == INFINITY && StateManager::IsState<State::Gacha>() && !StateManager::IsChangingState())
                stops = engine::Clock::RealNow() + 0.5;
        }
        engine::Input::double_tap_time = 0;
        engine::Animated::SetHurry(engine::Animated::Hurry::Everything);
        EXPECT_TRUE(StateManager::IsState<State::Gacha>() && !System().IsPurchasing()) << pause;
        EXPECT_EQ(Purse().HardCurrency, gems) << pause;
        Wait(1);
    }
    // The same tap, made after a pause, does buy five creatures. This proves that the spot is on
    // the button and that the earlier taps were ignored rather than missing it.
    tap();
    EXPECT_EQ(SeeItHatch().size(), 5u);
    EXPECT_LT(Purse().HardCurrency, gems);
}

TEST_F(GachaTest, EggsRollPastBeforeEveryHatching) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Enter();
    // The second round shows that the eggs also appear after the scene has been used once.
    for (int time = 0; time < 2; ++time) {
        System().OpenGacha(*village_);
        Press("Single");
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>() && engine::Object::Find("Eggs"); }));
        Wait(1);
        // After a second of normal animation, each egg must be active along with its parents and
        // fully opaque.
        for (const auto& egg : engine::Object::Find("Eggs")->Children())
            EXPECT_TRUE(egg->ActiveInHierarchy() && egg->PoseAlpha() == 1) << time;
        SeeItHatch();
    }
}

TEST_F(GachaTest, NextEggCanBeBoughtAtOnce) {
    player = TestPlayer::Experienced();
    Enter();
    System().OpenGacha(*good_);
    engine::Loop::RunFrames(5);
    const int gems = Purse().HardCurrency;
    // With the double tap time in force, quick but deliberate presses must still count. This is
    // the counterpart of the test above, where unintended taps must not.
    engine::Input::double_tap_time = 0.4;
    for (const char* button : {"Single", "Onwards", "Multi"}) {
        ASSERT_TRUE(RunUntil([button] { return engine::Finger::CanTap(engine::Object::Find(button)); })) << button;
        // At 0.35 seconds the pause is a little shorter than the double tap time of 0.4.
        Wait(0.35);  // until the player has seen the button
        Press(button);
    }
    engine::Input::double_tap_time = 0;
    // Five creatures show that the last press reached Multi; the single egg was already seen and
    // left through Onwards.
    EXPECT_EQ(SeeItHatch().size(), 5u);
    EXPECT_LT(Purse().HardCurrency, gems);
}

TEST_F(GachaTest, OnlyOneHatchingIsFreeEvenLateInTheDay) {
    // The clock starts at 23:00 and moves on with the real time. It has to be set before Enter, so
    // that the game starts in that hour.
    engine::SetDeviceClock([] {
        return engine::DateTime::From(2026, 5, 6, 23) + engine::TimeSpan::FromSeconds(engine::Clock::RealNow());
    });
    for (int battle = 0; battle < 10; ++battle)  // so that the map has a button for the hatcheries
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    Enter();
    System().OpenGacha(*village_);
    EXPECT_EQ(TextOf("Cost"), "Free");
    Press("Single");
    SeeItHatch();
    System().CloseGacha();
    EXPECT_EQ(TextOf("Free"), "For a film") << "the hatchery's sign in the list must offer the next egg for an ad";
    EXPECT_EQ(Purse().SoftCurrency, 5000);
    EXPECT_NE(Purse().CanPlayGacha(*village_), GachaCanPlayResult::Free);
    // From 23:00 to midnight it is 3600 seconds. The tolerance of 60 allows for the time the test
    // has taken so far.
    EXPECT_NEAR(Purse().TimeUntilDailyGachaRefresh(village_->PID), 3600, 60) << "the next free one comes at midnight";
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());
    Open<State::Map>();
    EXPECT_EQ(TextOf("Free"), "Film") << "the sign on the map's button must offer the next egg for an ad";
    TakePicture("gacha_way_film");
}

TEST_F(GachaTest, SecondHatchingTakesAnAdThatWasWatchedToItsEnd) {
    Enter();
    const auto ready = [&] { return Ads::Instance()->IsReady(AdPlacementID::DailyGacha); };
    System().OpenGacha(*village_);
    Press("Single");
    SeeItHatch();
    // Counted after the free hatching, so the difference at the end comes from the ad alone.
    const int before = DataLayer::Instance()->PlayerMonsters.Count();

    System().OpenGacha(*village_);
    ASSERT_TRUE(RunUntil(ready));
    Wait(0.5);
    TakePicture("gacha_film");
    {
        // The fault lasts until the closing brace. The press after it therefore gets an ad that
        // plays to its end.
        const services::InjectedFault trouble(services::Ads::Instance(), {.player_cancels = true});
        Press("Single");
        // The cancelled ad is used up, so the next one must be ready before the state is judged
        // and the button pressed again.
        ASSERT_TRUE(RunUntil(ready));
        EXPECT_FALSE(System().IsPurchasing());
        EXPECT_TRUE(StateManager::IsState<State::Gacha>());
    }
    Press("Single");
    EXPECT_TRUE(System().IsPurchasing());
    SeeItHatch();
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before + 1);
    EXPECT_EQ(Purse().SoftCurrency, 5000);
    EXPECT_EQ(Purse().CanPlayGacha(*village_), GachaCanPlayResult::Skip) << "only one ad a day";
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());
}

TEST_F(GachaTest, AdThatEndsAfterMidnightCounts) {
    // Half a minute before midnight leaves time for the free hatching and for an ad to load before
    // the day ends.
    engine::SetDeviceClock([] {
        return engine::DateTime::From(2026, 5, 6, 23, 59, 30) + engine::TimeSpan::FromSeconds(engine::Clock::RealNow());
    });
    Enter();
    System().OpenGacha(*village_);
    Press("Single");
    SeeItHatch();
    System().OpenGacha(*village_);
    ASSERT_TRUE(RunUntil([] { return GachaSystem::CheckAdsReady(); }));
    const engine::DateTime today = TimerManager::UtcNow().Date();
    const auto left = [&] { return (today.AddDays(1) - TimerManager::UtcNow()).TotalSeconds(); };
    // Makes sure that the wait below is longer than a second. With 20 seconds left it lasts 18,
    // and the button is pressed about 2 seconds before midnight.
    ASSERT_GT(left(), 3);
    Wait(left() - 2);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);  // so that the ad takes its full time
    Press("Single");
    EXPECT_TRUE(System().IsPurchasing());
    EXPECT_EQ(SeeItHatch().size(), 1u);
    // Without this check the test could pass although the ad had ended before midnight.
    EXPECT_GT(TimerManager::UtcNow().Date(), today);
    EXPECT_EQ(Purse().SoftCurrency, 5000);
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());
}

// The client offers an ad, but the server knows of a ticket that has to be used first.
TEST_F(GachaTest, RefusedHatchingShowsAMessageAndTheGameGoesOn) {
    Enter();
    System().OpenGacha(*village_);
    Press("Single");
    SeeItHatch();
    const int before = DataLayer::Instance()->PlayerMonsters.Count();
    const unsigned ticket = village_->StandardRoll.TicketCost.CostType;
    {
        const PlayerRecords server(OrvaneAccounts::UserID());
        const auto purse = server.LoadData<UserCurrencyData>();
        ASSERT_TRUE(RunUntil([&] { return purse.IsDone(); }));
        // Only the server's purse gets the ticket. The client isn't told, so it still offers an ad
        // and its request is refused.
        purse.Result()->AddSubCurrency<ContentSubCurrencyData>(ticket, 1);
        purse.Result()->SetDirty();
        const auto saved = server.PushData();
        ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));
    }
    System().OpenGacha(*village_);
    ASSERT_TRUE(RunUntil([] { return GachaSystem::CheckAdsReady(); }));
    Press("Single");
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("SystemMessageOK")); }));
    // The message has to stay until the player answers it, and the hatching screen must not close
    // by itself behind it.
    Wait(5);
    TakePicture("gacha_refused");
    EXPECT_TRUE(StateManager::IsState<State::Hatch>());
    Press("SystemMessageOK");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hub>() || StateManager::IsState<State::Map>(); }));
    // Any name will do here: the point is that the input gate is open again after the refusal.
    ASSERT_TRUE(RunUntil([] { return EventSystemSingleton::PermitInput("Anything"); }));
    EXPECT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before);
    EXPECT_EQ(Purse().GetCurrency(Kind::NewGachaTicket, ticket), 1) << "the client knows of the ticket now";
}

TEST_F(GachaTest, HatcheryOfTheDayLeavesTheListAtMidnight) {
    engine::SetDeviceClock([] {
        return engine::DateTime::From(2026, 5, 6, 23, 59, 30) + engine::TimeSpan::FromSeconds(engine::Clock::RealNow());
    });
    Enter();
    const ContentGachaData* today = GachaSystem::CurrenctElementalGacha();
    ASSERT_TRUE(today);
    const engine::DateTime date = TimerManager::UtcNow().Date();
    // The hatchery is open now, so the next time for its elements is the start of the current day
    // and not a later one.
    for (const ElementType element : today->IncludedElements)
        EXPECT_EQ(GachaSystem::NextElementalGachaWithElementTime(element), date);
    const std::string panel = "GachaPanel_" + engine::ToText(today->PID);
    EXPECT_TRUE(engine::Object::Find(panel));
    // The clock was at 23:59:30 or later, so a minute surely leads past midnight.
    Wait(60);
    EXPECT_FALSE(engine::Object::Find(panel));
    EXPECT_NE(GachaSystem::CurrenctElementalGacha(), today);
}

TEST_F(GachaTest, FiveCreaturesNeedRoomForFive) {
    Enter();
    System().OpenGacha(*village_);
    // Sets the limit to the present number of creatures plus `room`, asks for five, and returns
    // the first text in the popup. The purchase must have ended by the time MultiPressed returns.
    const auto said_with_room_for = [&](int room) {
        Global::GConfig->MonsterStorageLimit = DataLayer::Instance()->UserGameData->monster_count + room;
        System().MultiPressed();
        EXPECT_FALSE(System().IsPurchasing());
        RunUntilCalm();
        TakePicture("room_for_" + std::to_string(room));
        return GenericPopupCanvas::Instance()->GetObject()->GetInChildren<engine::Text>()->Content();
    };
    EXPECT_EQ(said_with_room_for(0), Localise("LOC_MONSTERCOLLECTIONFULL_TITLE"));
    EXPECT_EQ(said_with_room_for(2), LocaliseCount("LOC_BARN_HAS_ROOM", 2));
    EXPECT_EQ(said_with_room_for(4), LocaliseCount("LOC_BARN_HAS_ROOM", 4));
    GenericPopupCanvas::Instance()->Hide();
    // The last call left room for four. One more makes exactly five, the smallest room that must
    // be enough.
    ++Global::GConfig->MonsterStorageLimit;
    System().MultiPressed();
    EXPECT_EQ(SeeItHatch().size(), 5u);
}

// After the free hatching, the cheapest way is offered first: the player's tickets, then an ad, then money.
TEST_F(GachaTest, AdIsOfferedOnlyIfItIsReadyAndThereIsNoTicket) {
    Enter();
    System().OpenGacha(*village_);
    Press("Single");
    SeeItHatch();
    // The ad must be ready first. Only then does the price of 1 show that a ticket goes before an
    // ad, and not merely that there was no ad.
    ASSERT_TRUE(RunUntil([] { return GachaSystem::CheckAdsReady(); }));
    const unsigned paper = village_->StandardRoll.TicketCost.CostType;
    // Only the client's purse gets this ticket. That is enough, because it is taken away again
    // before anything is bought.
    Purse().AddSubCurrency<ContentSubCurrencyData>(paper, 1);
    System().OpenGacha(*village_);
    EXPECT_EQ(TextOf("Cost"), "1");
    Purse().RemoveSubCurrency<ContentSubCurrencyData>(paper, 1);
    // Opening the hatchery again makes it work out the offer anew after the purse has changed.
    System().OpenGacha(*village_);
    EXPECT_EQ(TextOf("Cost"), "For a film");
    {
        const services::InjectedFault trouble(services::Ads::Instance(),
                                              {.failure = "It is raining into the projector"});
        Press("Single");
        ASSERT_TRUE(RunUntil([] { return !System().IsPurchasing(); }));
    }
    // Once the ad has failed, the offer falls back to coins without the hatchery being opened
    // again.
    EXPECT_EQ(TextOf("Cost"), "500");
    EXPECT_EQ(System().FreeSpinsAvailable(village_), 0);
    System().CloseGacha();
    EXPECT_FALSE(engine::Object::Find("Free")) << "no sign promises a free hatching";
}

TEST_F(GachaTest, CreatureHatchedInTheMarketIsCountedOnceItWasShown) {
    player.AddMonster(2, 1);
    Enter();
    Open<State::Shop>();
    std::vector<unsigned> counted;
    // Declared after `counted`, so it is destroyed first and the list outlives the owner of the
    // subscription that writes to it.
    const engine::SubscriptionOwner guard;
    Stats::Instance()->StatLoggedEvent.Add(&guard, [&](const Stats::StatArgs& deed) {
        if (deed.Type == StatType::GetItem) counted.push_back(unsigned(deed.Params[0].Value));
    });
    const auto monster = MonsterCollection::Instance()->GetMonstersList().front();
    // A creature the player already has is shown, so nothing is bought. SeeItHatch can't be used,
    // as it expects to return to the hatcheries and not to the shop.
    HatchSystem::Instance()->PendingMonsters = {monster};
    StateManager::ChangeState<State::Hatch>();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    EggHatch& scene = *HatchSystem::Instance()->EggHatchRef;
    ASSERT_TRUE(RunUntil([&] {
        scene.Get<engine::TapToHurry>()->OnClick({});
        return scene.CanExitNow;
    }));
    EXPECT_TRUE(counted.empty());
    scene.Exit();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>() && !StateManager::IsChangingState(); }));
    EXPECT_TRUE(RunUntil([&] { return !Dispatcher::Instance()->IsServerBusy(); }));
    // The whole list is compared, so a creature that was counted twice would fail as well.
    EXPECT_EQ(counted, std::vector{unsigned(monster->TID)});
}
