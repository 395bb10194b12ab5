// The screens of the arena, played with the server and the content that ship: whatever is won or lost there stands in
// the player's records here and in the cloud alike, once.

#include "arena/arena_view.h"
#include "arena/battle_vs_screen.h"
#include "arena/name_region_menu.h"
#include "arena/pvp_arena_system.h"
#include "arena/pvp_battle_data.h"
#include "arena/pvp_post_battle_screen.h"
#include "arena/pvp_team_combat_system.h"
#include "battle/pvp_battle_loader.h"
#include "core/input_gate.h"
#include "data/records/user_pvp_data.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "persistence/remote_data_saver.h"
#include "persistence/server_wait.h"
#include "start/game_base_loader.h"

namespace game {

class ArenaScreensTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = MadeUpPlayer::Experienced();
    }

    static UserPvPData& Profile() { return *DataLayer::Instance()->PvPData; }
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static ArenaView& Arena() { return *PvPArenaSystem::Instance()->ArenaView; }
    static BattleVsScreen& Versus() { return *Arena().BattleVsScreen; }
    static bool IsFree() { return !StateManager::IsChangingState() && !ServerWait::Showing(); }
    static bool IsInArena() { return StateManager::IsState<State::PvPArena>() && IsFree(); }

    void EnterArena(int trophies, engine::DateTime day = engine::DateTime::From(2027, 1, 6, 10)) {
        player.trophies = trophies;
        StartGame();
        GoTo(day);
        Open<State::PvPArena>();
        ASSERT_TRUE(Run(&IsInArena));
    }
    static void FindOpponent() {
        Press("Search");
        ASSERT_TRUE(Run([] { return Versus().IsActive() && IsFree(); }));
    }
    static void SitDown() {
        Press("Go");
        ASSERT_TRUE(Run([] {
            return StateManager::IsState<State::BattlePvP>() && IsFree() && !PvPBattleLoader::IsNull() &&
                   PvPBattleLoader::Instance()->IsPostBattleInitialized;
        }));
        engine::Loop::RunFrames(10);
    }
    static PvPTeamCombatSystem& Fight() { return *PvPTeamCombatSystem::TypedInstance(); }
    static bool IsResultShown() { return Fight().PostBattleScreen->Root->ActiveSelf(); }
    static void Win() {
        for (int round = 0; round < 2 && !IsResultShown(); ++round) {
            const int index = Fight().CurrentRoundIndex;
            for (const auto& one : Fight().RightTeam()->Combatants) one->SetCurrentHealth(0);
            Fight().ForceProcess();
            ASSERT_TRUE(Run([&] { return IsResultShown() || Fight().CurrentRoundIndex > index; }));
            engine::Loop::RunFrames(200);
        }
        ASSERT_TRUE(Run(&IsResultShown));
        engine::Loop::RunFrames(150);
    }
    static void GiveUp() {
        Fight().EndBattle();
        ASSERT_TRUE(Run(&IsResultShown));
        engine::Loop::RunFrames(150);
    }

    template <class T>
    static std::shared_ptr<T> InCloud() {
        auto loading = RemoteDataSaver::Instance()->LoadData<T>();
        EXPECT_TRUE(Run([&] { return loading.IsDone(); }));
        return loading.Result();
    }
    static void ExpectSameInCloud(const std::string& when) {
        ASSERT_TRUE(Run([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        const auto profile = InCloud<UserPvPData>();
        EXPECT_EQ(*profile->Trophies, *Profile().Trophies) << when;
        EXPECT_EQ(*profile->CurrentLeaugePID, *Profile().CurrentLeaugePID) << when;
        EXPECT_EQ(*profile->Teams, *Profile().Teams) << when;
        EXPECT_EQ(engine::ToJson(profile->SeasonData), engine::ToJson(Profile().SeasonData)) << when;
        EXPECT_EQ(engine::ToJson(*profile->RewardStatus), engine::ToJson(*Profile().RewardStatus)) << when;
        EXPECT_EQ(*InCloud<UserCurrencyData>()->SoftCurrency, *Purse().SoftCurrency) << when;
        EXPECT_EQ(*InCloud<UserCurrencyData>()->HardCurrency, *Purse().HardCurrency) << when;
    }
};

TEST_F(ArenaScreensTest, SomebodyIsFoundFoughtAndBeaten) {
    EnterArena(780);
    TakePicture("arena");
    EXPECT_TRUE(Profile().IsSeasonExist());
    FindOpponent();
    engine::Loop::RunFrames(120);
    TakePicture("versus");
    const int trophies = Profile().Trophies, coins = Purse().SoftCurrency;
    const std::string promised = TextOf("Cups"), opponent = PvPBattleData::Instance()->PlayerName;
    SitDown();
    EXPECT_LT(InCloud<UserPvPData>()->TrophyToLoseIfClose, 0) << "whoever leaves now has lost";
    Win();
    TakePicture("victory");
    EXPECT_EQ("+" + std::to_string(Profile().Trophies - trophies), promised);
    EXPECT_EQ(Purse().SoftCurrency - coins, 160);
    ExpectSameInCloud("after a victory");

    Press("Home");  // but first he sees the next storey
    ASSERT_TRUE(engine::Object::FindFirst<LeagueUpgradeScreen>());
    engine::Loop::RunFrames(180);
    TakePicture("league");
    Press("Onwards");
    ASSERT_TRUE(Run(&IsInArena));
    EXPECT_FALSE(PvPBattleData::Instance()->HaveBattleData(3));
    EXPECT_EQ(TextOf("Storey"), "The Stairs");
    FindOpponent();
    EXPECT_NE(PvPBattleData::Instance()->PlayerName, opponent) << "nobody twice in an evening";
}

TEST_F(ArenaScreensTest, WhoeverHasFoughtStandsOnTheBoards) {
    EnterArena(620);
    FindOpponent();
    SitDown();
    Win();
    Press("Home");
    ASSERT_TRUE(Run(&IsInArena));
    Press("ToBoards");
    ASSERT_TRUE(Run([] { return IsFree() && engine::Object::Find("Own"); }));
    engine::Loop::RunFrames(60);
    TakePicture("boards");
    for (const char* tab : {"WorldTab", "RegionTab"}) {
        Press(tab);
        ASSERT_TRUE(Run(&IsFree));
        engine::Loop::RunFrames(60);
        TakePicture(tab);
    }
    Press("SeasonTab");
    Press("AllRewards");
    engine::Loop::RunFrames(60);
    TakePicture("rewards");
}

TEST_F(ArenaScreensTest, GiftsOfTheRoadAreTakenOnce) {
    EnterArena(620);
    Press("ToRoad");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::TrophyRoad>() && IsFree(); }));
    engine::Loop::RunFrames(60);
    const int gems = Purse().HardCurrency, coins = Purse().SoftCurrency;
    Press("All");
    engine::Finger::Tap("All");  // impatient
    ASSERT_TRUE(Run(&IsFree));
    engine::Loop::RunFrames(30);
    EXPECT_EQ(Purse().HardCurrency - gems, 15);
    EXPECT_EQ(Purse().SoftCurrency - coins, 600);
    ExpectSameInCloud("on the road");
    EXPECT_EQ(std::ranges::count(*Profile().RewardStatus, std::string("Complete"), &TrophyRoadRewardStatus::Status), 7);
    Press("Back");
    ASSERT_TRUE(Run(&IsInArena));
    EXPECT_FALSE(engine::Object::Find("ToRoad")->Child("Badge")->ActiveSelf());
}

TEST_F(ArenaScreensTest, ASeasonEndsOnceHoweverLongHeWasAway) {
    EnterArena(620);
    FindOpponent();
    SitDown();
    Win();
    Press("Home");
    ASSERT_TRUE(Run(&IsInArena));
    // Tomorrow the chest is full, also while he looks on.
    GoTo(engine::DateTime::From(2027, 1, 7, 0, 1));
    ASSERT_TRUE(Run([] { return !Profile().PendingDailyDaysRewards.empty(); }));
    ASSERT_TRUE(Run(&IsFree));
    TakePicture("chest");
    const int coins = Purse().SoftCurrency;
    Press("Chest");
    ASSERT_TRUE(Run([] { return Profile().PendingDailyDaysRewards.empty() && IsFree(); }));
    EXPECT_EQ(Purse().SoftCurrency - coins, 500);
    Press("Chest");  // says how long it takes
    ExpectSameInCloud("after a day");

    GoTo(engine::DateTime::From(2027, 3, 2, 8));
    ASSERT_TRUE(Run([] { return Arena().SeasonFinishedReward.has_value(); }));
    ASSERT_TRUE(Run(&IsFree));
    engine::Loop::RunFrames(90);
    TakePicture("season_end");
    EXPECT_EQ(Profile().SeasonIndex(), 5);
    EXPECT_EQ(TextOf("Place"), "Place 97") << "thirty trophies aren't many";
    ExpectSameInCloud("after a season");
    Press("Take");
    ASSERT_TRUE(Run([] { return !Arena().SeasonFinishedReward; }));
}

// He may be anywhere on his way to a fight, or out of it, when the game ends: nothing counts twice, and no screen stays
// shut.
TEST_F(ArenaScreensTest, TheGameCanEndAtAnyMoment) {
    EnterArena(900);
    const auto start_again = [](const std::string& when) {
        const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
        GameBaseLoader::Instance()->ReloadGame();
        ASSERT_TRUE(Run([&] {
            return !before && !StateManager::IsNull() && !StateManager::IsChangingState() &&
                   StateManager::Instance()->HasScreen(StateManager::CurrentState());
        })) << when;
        EXPECT_TRUE(EventSystemSingleton::Instance()->GlobalEventSystem->Enabled()) << when;
        ExpectSameInCloud(when);
        Open<State::PvPArena>();
        ASSERT_TRUE(Run(&IsInArena)) << when;
    };
    for (int moment = 0; moment < 6; ++moment) {
        Press("Search");
        engine::Loop::RunFrames(moment * 4);
        start_again("searching, " + std::to_string(moment));
    }
    FindOpponent();
    for (int moment = 0; moment < 4; ++moment) {
        const int trophies = Profile().Trophies;
        if (!Versus().IsActive()) FindOpponent();
        Press("Go");
        engine::Loop::RunFrames(moment * 30);
        start_again("sitting down, " + std::to_string(moment));
        EXPECT_LE(Profile().Trophies, trophies);
        EXPECT_GE(Profile().Trophies, trophies - 40);
    }
    FindOpponent();
    SitDown();
    const int trophies = Profile().Trophies;
    Fight().EndBattle();
    ASSERT_TRUE(Run(&IsResultShown));
    const int lost = trophies - Profile().Trophies;
    EXPECT_GT(lost, 0);
    start_again("after the result");
    EXPECT_EQ(trophies - Profile().Trophies, lost);
}

TEST(ArenaName, FollowsItsRules) {
    const auto is_fine = [](const char* name) {
        return NameRegionMenu::IsNameValid(name) && !NameRegionMenu::HaveAnySpecialCharacter(name);
    };
    for (const char* name : {"Anna", "Jörg Ägidius", " Anna ", "20270104", "Эмилия", "a_b-c d"}) {
        const bool has_few = std::string(name) != "a_b-c d";
        EXPECT_EQ(is_fine(name), has_few) << name;
    }
    for (const char* name : {"", "Ann", "    ", "  Ann  ", "Thirteenchars", "Anna.", "<b>Anna", "a b c d"})
        EXPECT_FALSE(is_fine(name)) << name;
    using Words = std::vector<std::string>;
    EXPECT_EQ(NameRegionMenu::GetStringsForProfanityCheck("12345678"), Words{""});
    EXPECT_EQ(NameRegionMenu::GetStringsForProfanityCheck("Anna1234xy"), Words{"Anna"});
}

}  // namespace game
