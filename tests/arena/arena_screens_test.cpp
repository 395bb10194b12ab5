// The screens of the arena, played with the server and the content that ship: whatever is won or lost there stands in
// the player's records here and in the cloud alike, once.

#include "arena/arena_view.h"
#include "arena/battle_vs_screen.h"
#include "arena/pvp_arena_system.h"
#include "arena/pvp_battle_data.h"
#include "arena/pvp_post_battle_screen.h"
#include "arena/pvp_team_combat_system.h"
#include "battle/pvp_battle_loader.h"
#include "core/input_gate.h"
#include "data/records/user_pvp_data.h"
#include "game_test.h"
#include "persistence/remote_data_saver.h"
#include "persistence/server_wait.h"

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

}  // namespace game
