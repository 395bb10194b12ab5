// The displays in scenes/spoils.json. They show the results of a battle, but no screen of the game uses them.

#include "core/input_gate.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "devtools/console/debug_console.h"
#include "devtools/spoils_bench.h"
#include "game_test.h"

namespace game {
namespace {

class SpoilsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        for (int battle = 0; battle < 80; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Hard, true, MedalQuality::Bronze);
        StartGame();
        DebugConsole::Instance()->Run("scene spoils");
        ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<SpoilsBench>(); }));
        engine::Loop::RunFrames(30);
        bench_ = engine::Object::FindFirst<SpoilsBench>();
    }
    SpoilsBench* bench_ = nullptr;
};

TEST_F(SpoilsTest, BarsLevelsAndNewCreaturesAreShown) {
    // The creature's bar starts again at each new level. The bar of a completed task stays full.
    const auto shown = [](const FillBar& bar) { return bar.FillBarImage->FillAmount(); };
    for (int time = 0; time < 2; ++time) {
        EXPECT_LT(shown(*bench_->Task), 0.9f);
        engine::Loop::RunFrames(240);
        EXPECT_NEAR(shown(*bench_->Creature), 80 / 150.0f, 0.001f);
        EXPECT_EQ(shown(*bench_->Task), 1);
        if (time == 0) TakePicture("spoils");
        Press("FillBars");
    }
    EXPECT_FLOAT_EQ(shown(*bench_->Film), 0.75f) << "an animation of its own moves this bar";

    // Difficulties open one after the other.
    EXPECT_TRUE(bench_->Battles[1]->OptionButton->Interactable());
    EXPECT_FALSE(bench_->Battles[2]->OptionButton->Interactable());

    const auto& first = *bench_->Team->monster1;
    const int level = MonsterCollection::Instance()->GetMonsterData(first.MonsterDataUID)->Level;
    Press("GrowUp");
    EXPECT_EQ(first.InitialLevel, level - 2);
    EXPECT_TRUE(RunUntil([&] { return first.InitialLevel == level; }));
    Press("RattleChest");
    Press("WinStones");
    EXPECT_TRUE(EventSystemSingleton::Instance()->InputLimited) << "the stones are still flying";
    EXPECT_TRUE(EventSystemSingleton::PermitInput("GrowUp")) << "other buttons can be used meanwhile";

    // The animation waits until the player welcomes a new creature. For a known one, it doesn't stop.
    Press("WinSomebody");
    ASSERT_TRUE(RunUntil([&] { return bench_->Welcome->ActiveSelf(); }));
    engine::Loop::RunFrames(90);
    TakePicture("spoils_won");
    const auto& film = *engine::Object::FindFirst<SequenceDirector>();
    EXPECT_TRUE(film.IsPaused());
    Press("WelcomeHim");
    EXPECT_FALSE(film.IsPaused());
    EXPECT_TRUE(engine::Object::Find("Holder"));
    Press("WinAgain");
    engine::Loop::RunFrames(90);
    EXPECT_FALSE(engine::Object::FindFirst<SequenceDirector>()->IsPaused());
    EXPECT_TRUE(engine::Object::Find("Known"));
    EXPECT_FALSE(bench_->Welcome->ActiveSelf());
    TakePicture("spoils_again");
}

}  // namespace
}  // namespace game
