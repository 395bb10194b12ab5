// Badges, with the shipped content: what lights them, where they are shown, and when they go out.
#include <nlohmann/json.hpp>

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/types/states.h"
#include "data/records/player_incubator_data.h"
#include "data/records/season_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/platform/files.h"
#include "engine/scene/template.h"
#include "game_test.h"
#include "notify/ig_notification_badge.h"
#include "notify/ig_notification_system.h"
#include "online/analytics_system.h"
#include "online/clock/timer_manager.h"

using namespace game;

namespace {

// Starts the game with a player who has won the first few battles, changes records or raises
// events, and checks which badges light up. Two questions are kept apart: whether the notification
// system holds a type as active, and whether a badge component on a named button displays it. A
// type can be active while a button hides it behind a more important one or leaves it to a
// building. Facts about the player go into the player object before StartGame, and later changes
// go straight into the DataLayer records. Screen changes matter because they make badges appear,
// move or go out.
class BadgesTest : public GameTest {
protected:
    explicit BadgesTest(int last_won = 10) : last_won(last_won) {}
    void SetUp() override {
        GameTest::SetUp();
        // The bound is inclusive: the default of 10 marks eleven battles, 0 to 10.
        for (int battle = 0; battle <= last_won; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    }
    static IGNotificationSystem& Badges() { return *IGNotificationSystem::Instance(); }
    static bool IsLit(IGNType type) { return Badges().IsNotificationActive(type); }
    // Returns the badges that are shown on a button.
    static std::vector<IGNType> On(std::string_view button) {
        // The button must exist on the current screen, because the result of Find is used without
        // a check. Badges that are attached but hidden are left out, so an empty result means that
        // the button shows none.
        std::vector<IGNType> types;
        for (const auto* badge : engine::Object::Find(button)->GetAll<IGNotificationComponent>())
            if (badge->IsNotificationObjectActive()) types.push_back(badge->Type);
        return types;
    }

private:
    const int last_won;
};

class BeginnerBadgesTest : public BadgesTest {
protected:
    // Battles 0 to 3 are won, which leaves battle 4 as the next one. The test wins it later to
    // unlock quests.
    BeginnerBadgesTest() : BadgesTest(3) {}
};

TEST_F(BadgesTest, ArenaHasABadgeAfterTheEndOfASeason) {
    // This replaces the player that SetUp prepared, so the battles marked there play no part in
    // this test.
    player = TestPlayer::Experienced();
    StartGame();
    DataLayer& data = *DataLayer::Instance();
    ASSERT_TRUE(data.PvPData);
    data.PvPData->SeasonData.PlayFightInSeason = true;
    // The player fought in season 1, while the leaderboard below is already at season 2. The
    // difference means that season 1 is over and its rewards are still due.
    data.PvPData->SeasonData.Season.SeasonIndex = 1;
    data.GlobalSeasonLeaderboardData = std::make_shared<GlobalSeasonLeaderboardData>();
    data.GlobalSeasonLeaderboardData->SeasonIndex = 2;
    // Nothing calls Notify after the edits, so the game itself must discover the pending rewards
    // around this change of screen.
    Open<State::MonsterCollection>();
    EXPECT_TRUE(IsLit(IGNType::PendingPvPSeasonRewards)) << "the next visit to the arena pays the rewards";
}

// Earlier achievements get no banner: the player finds them in the list once quests are unlocked.
TEST_F(BeginnerBadgesTest, AchievementsShowABannerOnceQuestsAreUnlocked) {
    StartGame();
    Open<State::Map>();
    const unsigned deed = ContentLayer::GetTableContents<ContentAchievementData>().begin()->first;
    // Completes the same achievement at each call and reports whether its banner is up. The pop-up
    // may not exist yet, so the pointer is tested before its title is read.
    const auto banner_appears = [&] {
        DataLayer::Instance()->AchievementCompleteEvent.Raise({deed});
        // The pop-up is looked up straight afterwards, without running a frame, so a queued banner
        // has to come out here.
        Badges().ShowQueued();
        const engine::Object* banner = engine::Object::Find("(singleton) InformationPopUp");
        return banner && banner->Child("Group/Root/Title")->Get<engine::Text>()->Content() == "Noted";
    };
    EXPECT_FALSE(banner_appears());
    // The game is running, so the win goes into its live record and not into the player object.
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(4, BattleTier::Normal, true, MedalQuality::Gold);
    EXPECT_TRUE(banner_appears());

    Open<State::Hub>();  // shows the button of the lists, which has just been unlocked
    ASSERT_TRUE(banner_appears());
    const auto edges = [](const engine::Object* object) {
        return object->Get<engine::RectTransform>()->WorldCorners();
    };
    const auto badges = engine::Object::Find("Lists")->GetAllInChildren<IGNotificationBadge>();
    ASSERT_FALSE(badges.empty());
    // Corner 2 gives the right edge of the badge's counter and corner 0 the left edge of the
    // banner, so the counter must end before the banner begins.
    EXPECT_LT(edges(badges.front()->GetObject()->Child("Count"))[2].x,
              edges(engine::Object::Find("(singleton) InformationPopUp")->Child("Group/Root"))[0].x)
        << "the banner covers the badge that it speaks of";
}

TEST_F(BadgesTest, TownButtonHasABadgeForAHatchedEgg) {
    StartGame();
    Open<State::Hub>();
    auto incubator = std::make_shared<PlayerIncubatorData>();
    incubator->ID = 77;
    incubator->EggPID = 1;
    // An end time of 1 is long past, so the egg counts as hatched at once.
    incubator->EndTime = 1;
    DataLayer::Instance()->PlayerIncubators.Add(77, incubator);
    Badges().Notify(IGNType::IncubationFinished);
    EXPECT_TRUE(On("Hub").empty()) << "in the town, the badge must be on the building instead";
    Open<State::Map>();
    // Comparing the whole vector also proves that no second badge is shown.
    EXPECT_EQ(On("Hub"), std::vector{IGNType::IncubationFinished});

    Open<State::Incubation>();
    EXPECT_FALSE(IsLit(IGNType::IncubationFinished)) << "the player has just seen the nest";
    Open<State::Map>();
    // A few frames give the game time to look at the nest again and relight the badge that the
    // visit put out.
    engine::Loop::RunFrames(3);
    EXPECT_TRUE(IsLit(IGNType::IncubationFinished)) << "the creature is still in the nest";
    // Zero means that the nest holds no egg. The next visit then puts the badge out for good.
    incubator->EggPID = 0;
    Open<State::Incubation>();
    Open<State::Map>();
    engine::Loop::RunFrames(3);
    EXPECT_FALSE(IsLit(IGNType::IncubationFinished));
    EXPECT_EQ(On("Hub"), std::vector{IGNType::StashedReward}) << "keys that came with a letter wait in Lost Property";
}

TEST_F(BadgesTest, InTheTownNoBuildingRepeatsTheBadgeOfAButton) {
    StartGame();
    Open<State::Hub>();
    for (const char* button : {"Creatures", "Shop"}) {
        for (const auto* badge : engine::Object::Find(button)->GetAll<IGNotificationComponent>()) {
            // Clear changes the list of active types, so the loop runs over a copy. Afterwards the
            // type under test is the only one that can be lit.
            for (const IGNData& lit : std::vector(Badges().ActiveTypes())) Badges().Clear(lit.Type);
            Badges().Notify(badge->Type);
            const bool is_on_building =
                std::ranges::any_of(engine::Object::FindAll<BuildingNotification>(),
                                    [&](const auto* building) { return building->CurrentType == badge->Type; });
            // Two truth values that differ mean that exactly one place shows the badge. The check
            // fails if both do, and also if neither does.
            EXPECT_NE(badge->IsNotificationObjectActive(), is_on_building) << button << " " << int(badge->Type);
        }
    }
}

TEST_F(BadgesTest, BadgeForAFreeNestGoesOutWhenNoEggIsLeft) {
    StartGame();
    const auto* egg = UtilityMethods::FirstRecord<ContentSubCurrencyData>(
        [](const auto& item) { return item.SubCurrencyType == SubCurrencyType::Egg; });
    ASSERT_TRUE(egg);
    DataLayer::Instance()->UserCurrencyData->AddSubCurrency<ContentSubCurrencyData>(egg->PID, 1);
    // This nest gets no EggPID, so it is free, and the one egg added above could go into it.
    auto incubator = std::make_shared<PlayerIncubatorData>();
    incubator->ID = 77;
    DataLayer::Instance()->PlayerIncubators.Add(77, incubator);
    Open<State::MonsterCollection>();
    EXPECT_TRUE(IsLit(IGNType::CanIncubateEgg));
    DataLayer::Instance()->UserCurrencyData->RemoveSubCurrency<ContentSubCurrencyData>(egg->PID, 1);
    Open<State::Map>();
    EXPECT_FALSE(IsLit(IGNType::CanIncubateEgg));
}

TEST_F(BadgesTest, NextDaysFreeItemLightsTheBadgeWithoutAChangeOfScreen) {
    StartGame();
    // Marking slots 0 to 9 uses up the free item without the test knowing which slot holds it.
    for (int slot = 0; slot < 10; ++slot) DataLayer::Instance()->UserCurrencyData->MarkDailyItemPurchased(slot);
    Open<State::Map>();
    ASSERT_FALSE(IsLit(IGNType::NewShopItem)) << "the player already has today's free item";
    // A full day ahead crosses into the next day whatever the time is now. No screen is opened
    // after this, so the running frames must light the badge.
    AdvanceTo(TimerManager::UtcNow().AddDays(1));
    engine::Loop::RunFrames(2);
    EXPECT_TRUE(IsLit(IGNType::NewShopItem));
}

TEST_F(BadgesTest, CreaturesButtonHasABadgeWhileANewSpeciesCanBeSummoned) {
    constexpr unsigned kThistlewig = 1;
    player.purse->AddMonsterToken(kThistlewig, 500);
    StartGame();
    // Other badges on the button are ignored here. This test is only about the one for the
    // register.
    const auto shows = [] { return engine::Contains(On("Creatures"), IGNType::MonsterDexTab); };
    Open<State::Map>();
    EXPECT_TRUE(shows());
    Open<State::MonsterCollection>();
    Open<State::Map>();
    EXPECT_TRUE(shows());
    // The player now counts as a former owner, although no creature was added.
    DataLayer::Instance()->UserGameData->encyclopediaOwned->SetBit(int(kThistlewig));
    Open<State::Hub>();
    EXPECT_FALSE(shows()) << "the player has owned this species before";
    Open<State::MonsterCollection>();
    EXPECT_TRUE(IsLit(IGNType::MonsterDexTab)) << "the register also counts species that the player has owned";
}

TEST_F(BadgesTest, ButtonShowsItsMostImportantBadge) {
    StartGame();
    Open<State::Hub>();
    const auto shown = [] { return On("Creatures"); };
    Badges().Notify(IGNType::MonsterCanLevel);
    EXPECT_EQ(shown(), std::vector{IGNType::MonsterCanLevel});
    Badges().Notify(IGNType::NewMonsterAvailable);
    EXPECT_EQ(shown(), std::vector{IGNType::NewMonsterAvailable});
    // Repeating the less important notice must not push the more important one aside.
    Badges().Notify(IGNType::MonsterCanLevel);
    EXPECT_EQ(shown(), std::vector{IGNType::NewMonsterAvailable});
    Badges().Clear(IGNType::NewMonsterAvailable);
    EXPECT_EQ(shown(), std::vector{IGNType::MonsterCanLevel})
        << "the badge that the more important one had hidden must show again";
    Badges().Notify(IGNType::NewMonsterAvailable);
    // Visiting the collection puts out both badges, including the lesser one that was still lit
    // underneath.
    Open<State::MonsterCollection>();
    EXPECT_FALSE(IsLit(IGNType::NewMonsterAvailable));
    EXPECT_TRUE(shown().empty());
}

TEST_F(BadgesTest, DifficultyBadgeGoesOutWhenThatDifficultyIsChosen) {
    player.user->lvl = FeatureController::ExtremeModeUnlockLevel;
    StartGame();
    Open<State::WorldMap>();
    RunUntilCalm();
    EXPECT_TRUE(IsLit(IGNType::ExtremeDifficultyUnlocked));
    // Each press puts out the badge of the difficulty chosen, so both have to be pressed before
    // the two checks below.
    Press("Extreme");
    Press("Hard");
    Open<State::Map>();
    EXPECT_FALSE(IsLit(IGNType::ExtremeDifficultyUnlocked));
    EXPECT_FALSE(IsLit(IGNType::HardDifficultyUnlocked));
}

TEST_F(BadgesTest, CompletedQuestLightsABadge) {
    StartGame();
    // An event raised before anyone has subscribed would be lost, so the test waits for the
    // listener.
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->QuestCompleteEvent.HasSubscribers(); }));
    const auto& groups = QuestObjectiveDataTable::Instance()->Entries;
    ASSERT_FALSE(groups.Empty());
    DataLayer::Instance()->QuestCompleteEvent.Raise({unsigned(groups.begin()->second->objectives.at(0).PID)});
    EXPECT_TRUE(IsLit(IGNType::AchievementUnlocked));
    Open<State::Hub>();
    engine::Loop::RunFrames(5);
    TakePicture("errand_banner");
}

TEST_F(BadgesTest, AnalyticsAreWrittenToALocalFile) {
    StartGame();
    std::string before;
    const auto new_lines = [&] {  // since the previous call
        const std::string lines = engine::PlayerData().Read("analytics.log").bytes;
        // The exchange stores the new text and yields the old one, whose length is where the new
        // part begins. With 100 characters read before and 160 now, the last 60 are returned. This
        // relies on the log only growing.
        return lines.substr(std::exchange(before, lines).size());
    };
    // Parsing fails if more than one JSON value follows, so this also checks that the launch wrote
    // a single event.
    EXPECT_EQ(engine::Json::parse(new_lines())["event"], "OnLaunch");
    AnalyticsSystem::TrackItemChanged({.RewardType = ZXObjectType::Key, .Quantity = 0});
    EXPECT_EQ(new_lines(), "") << "nothing was spent";
    RewardReceiver::ApplyReward(
        {.RewardType = ZXObjectType::SoftCurrency, .Quantity = -40, .TrackingSource = RewardSourceType::Shop});
    const engine::Json spent = engine::Json::parse(new_lines());
    EXPECT_EQ(spent["event"], "SpendCurrency");
    // The change of -40 is reported as a positive 40. Comparing the text also fixes the order of
    // the parameters.
    EXPECT_EQ(
        spent["parameters"].dump(),
        R"({"CurrencyName":"RewardSoftCurrency","Value":40,"ItemName":"Shop","source":"Shop","sourceData":"Shop"})");
}

}  // namespace
