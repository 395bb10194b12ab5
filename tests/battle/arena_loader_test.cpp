// Into a battle of the arena and out of it. The fight is a stand-in, the board the real one.

#include "arena/pvp_team_combat_system.h"
#include "battle/pvp_battle_loader.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "content/global.h"
#include "game_test.h"

namespace game {
namespace {

// Checks how the loader brings an arena fight and its board together and takes them apart again. A
// scene source puts a fight of the test's own in place of the real one, and this fight does little
// more than append a word here for each call it gets. The tests compare the resulting text, so
// both the calls and their order matter. The string is shared by all tests and has to be emptied
// before each.
std::string happened;  // "effects banner exit"

void Note(const char* what) {
    happened += (happened.empty() ? "" : " ") + std::string(what);
}

class ArenaFight final : public PvPTeamCombatSystem {
public:
    void BeginCombatSequence(IGameController*) override {}
    void HandleCollectionReward(const RewardData&) override {}
    engine::Object* GetLeftAnchor() const override { return nullptr; }
    engine::Object* GetRightAnchor() const override { return nullptr; }
    void AddInitialCombatEffects() override { Note("effects"); }
    engine::Routine PlayRoundBanner() override {
        // The banner has to play before the fight counts as loaded. Otherwise the other words end
        // up in the text and the comparison fails.
        Note(IsLoaded() ? "too early" : "banner");
        co_return;
    }
    engine::Routine PlayBannerExit() override {
        Note("exit");
        co_return;
    }
    void TearDownTeams() override { Note("teams"); }
    void PlayerProcessStarted(CollectionSystemBase*, const CollectionEventArgs&) override { Note("move"); }
};

class ArenaLoaderTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = MadeUpPlayer::Experienced();
        // The source is added only once, however many tests run, because a static local is
        // initialised a single time. The comma expression merely supplies its value. The number of
        // rounds is read when the scene is made, so Enter() can still choose it.
        static const bool known = (engine::Scene::AddSource([](std::string_view name, engine::Scene& scene) {
                                       if (name != "CombatPvPTeam") return false;
                                       engine::Object::Create("Arena", scene)->Add<ArenaFight>()->RoundsInFight =
                                           rounds;
                                       return true;
                                   }),
                                   true);
        ASSERT_TRUE(known);
        happened.clear();
    }
    void TearDown() override {
        Global::BattleMode = BattleModeType::Regular;
        GameTest::TearDown();
    }

    void Enter(int rounds_in_fight) {
        // Must be set before the change of state, which leads to the making of the fight.
        rounds = rounds_in_fight;
        StartGame();
        Global::BattleMode = BattleModeType::PvP;
        StateManager::ChangeState<State::BattlePvP>();
        ASSERT_TRUE(Run([] {
            return !StateManager::IsChangingState() && !PvPBattleLoader::IsNull() &&
                   PvPBattleLoader::Instance()->IsPostBattleInitialized;
        }));
    }

    static inline int rounds = 1;
};

TEST_F(ArenaLoaderTest, TheFirstMoveIsOpenAndTheBoardKnowsTheFight) {
    Enter(1);
    // A single round is not announced, so neither the banner nor its exit may appear.
    EXPECT_EQ(happened, "effects");
    CollectionSystemBase& board = *CollectionSystemBase::Instance();
    EXPECT_TRUE(board.InputController->IsEnabled());
    // Raises the board's event by hand. The word "move" appears only if the loader has connected
    // the fight to this board.
    board.PlayerCollectionStartedEvent.Raise(&board, {});
    EXPECT_EQ(happened, "effects move");
    TakePicture("arena");

    StateManager::ChangeState<State::Map>();
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    EXPECT_FALSE(engine::Scene::Find("CombatPvPTeam"));
    EXPECT_FALSE(engine::Scene::Find("CollectionMonsterDrop"));
    EXPECT_TRUE(CombatSystemBase::IsNull() && CollectionSystemBase::IsNull());
}

TEST_F(ArenaLoaderTest, SeveralRoundsAreAnnounced) {
    Enter(3);
    EXPECT_EQ(happened, "effects banner exit");
    PvPBattleLoader& loader = *PvPBattleLoader::Instance();
    // Runs the unloading as a task of its own, whose handle turns false when it is done.
    const engine::TaskHandle going = loader.Start(loader.UnloadCollectionScene());
    ASSERT_TRUE(Run([&] { return !going; }));
    EXPECT_TRUE(CollectionSystemBase::IsNull());
    // Only the board goes away, while the fight stays for its further rounds.
    EXPECT_TRUE(engine::Scene::Find("CombatPvPTeam"));
}

}  // namespace
}  // namespace game
