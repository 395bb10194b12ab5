// A creature is won during a scripted scene. If its species is new, the scene waits for the player.
#include "monsters/hatch/egg_reward.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "data/records/monster_init_data.h"
#include "engine/core/engine_test.h"
#include "engine/scene/template.h"
#include "game_test.h"

using namespace game;

namespace {

// Plays a short scene and checks when an egg reward halts its director. The setup adds species 3
// to the content, builds the scene from JSON and gives the egg a record of that species. The track
// starts at second 1 and lasts 2 seconds. RunFor steps the loop by the engine's clock, so a test
// can stop inside the track and look.
class EggRewardTest : public EngineTest {
protected:
    static constexpr unsigned kKind = 3;

    void SetUp() override {
        EngineTest::SetUp();
        SignIn();
        ContentLayer::Instance()->AddTable<ContentMonsterData>().Add(kKind);
        scene_ = engine::Copy(engine::Template::Define("reward_scene", R"({
            "name": "Scene", "SequenceDirector": {},
            "EggRewardActivationTrack": { "Start": 1, "Duration": 2, "Reward": "Egg" },
            "children": [{
                "name": "Egg", "EggReward": { "NewRevealRoot": "New", "NewRevealAnimRoot": "New/Anim", "ExisitingRevealRoot": "Old", "NewEggHolder": "New/Holder" },
                "children": [{ "name": "New", "children": [{ "name": "Anim", "active": false }, { "name": "Holder", "active": false }] }, { "name": "Old" }]
            }]
        })"));
        egg_ = scene_->GetInChildren<EggReward>();
        director_ = scene_->Get<SequenceDirector>();
        auto record = std::make_shared<MonsterInitData>();
        record->tid = kKind;
        egg_->Start(egg_->Initialise(record));
    }
    static void RunFor(double seconds) {
        const double until = engine::Clock::Now() + seconds;
        while (engine::Clock::Now() < until) engine::Loop::Step();
    }

    engine::Object* scene_ = nullptr;
    EggReward* egg_ = nullptr;
    SequenceDirector* director_ = nullptr;
};

}  // namespace

TEST_F(EggRewardTest, ANewSpeciesPausesTheScene) {
    int begun = 0;
    egg_->ActivatedEvent.Add(egg_, [&] { ++begun; });
    // Second 2 lies inside the track, which runs from 1 to 3, so the egg has been activated by
    // then.
    RunFor(2);
    EXPECT_EQ(begun, 1);
    EXPECT_TRUE(director_->IsPaused());
    EXPECT_TRUE(egg_->GetObject()->Child("New/Anim")->ActiveSelf());
    egg_->DeactivateEggReveal();
    EXPECT_FALSE(director_->IsPaused());
    // Closing the reveal moves the director to the end of the track, 1 + 2 = 3. Running on from
    // there must not activate the egg again, so the count stays at 1.
    EXPECT_EQ(director_->Time(), 3);
    EXPECT_FALSE(egg_->GetObject()->Child("New/Anim")->ActiveSelf());
    RunFor(1);
    EXPECT_EQ(begun, 1);
}

TEST_F(EggRewardTest, KnownSpeciesAndHiddenEggsDontPauseTheScene) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    // The species must be owned before the egg is initialised again, because the setup prepared it
    // while the species was new.
    user.SetMonsterOwned(int(kKind), false);
    auto record = std::make_shared<MonsterInitData>();
    record->tid = kKind;
    egg_->Start(egg_->Initialise(record));
    RunFor(2);
    EXPECT_FALSE(director_->IsPaused());

    // Goes back to before the track, whose start at second 1 is passed again within the next 1.5
    // seconds.
    director_->SetTime(0);
    egg_->GetObject()->SetActive(false);
    RunFor(1.5);
    EXPECT_FALSE(director_->IsPaused());
}
