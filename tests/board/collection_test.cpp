/*
 * Checks the rules that collectables and containers share, using two tiny subclasses in place of
 * real game objects, and then the tutorial spawner and the start of the collector. Processing
 * spreads along links, and filling repeats passes until the container's limit reports that it has
 * been reached. Coroutines run up to their first wait inside Start, so the tests can look at the
 * state directly afterwards.
 */
#include "board/cells/block_modifier.h"
#include "board/claw/collectable_link.h"
#include "board/core/tutorial_spawner.h"
#include "board/text_board.h"
#include "engine/core/engine_test.h"

namespace game {

class CollectionTest : public EngineTest {};

namespace {

class Pearl final : public ICollectable {
public:
    engine::Routine Collect() override { co_return; }
};

// Each pass takes a frame, and the pass whose number equals room reports the limit. ContainerLimit
// must be set before filling starts, because it is used without a check for null.
class Basket final : public ICollectableContainer {
public:
    int passes = 0, room = 3;

protected:
    engine::Routine FillContainerInternalCoroutine() override {
        co_await engine::NextFrame();
        if (++passes == room) ContainerLimit->OnContainerAtLimit();
    }
};

}  // namespace

TEST_F(CollectionTest, LinkedCollectablesAreProcessedTogetherAndOnlyOnce) {
    Pearl* pearls[3];
    int processed = 0;
    for (Pearl*& pearl : pearls) {
        pearl = engine::Object::Create("Pearl")->Add<Pearl>();
        pearl->ProcessedEvent.Add(pearl, [&](auto, const auto&) { ++processed; });
    }
    // The ring 0, 1, 2, 0 has no end, so processing must stop at a pearl that has already been
    // processed or it would go round forever. The second run below must not raise the count above
    // 3 either.
    for (int i = 0; i < 3; ++i)  // linked in a ring
        pearls[i]->GetObject()->Add<CollectableLink>()->ConnectedCollectable = pearls[(i + 1) % 3];
    pearls[1]->Start(pearls[1]->ProcessCoroutine(true));
    pearls[1]->Start(pearls[1]->ProcessCoroutine(true));
    EXPECT_EQ(processed, 3);
}

TEST_F(CollectionTest, AContainerIsFilledUntilItsLimitIsReached) {
    auto* basket = engine::Object::Create("Basket")->Add<Basket>();
    basket->ContainerLimit = basket->GetObject()->Add<ColumnContainerLimit>();
    engine::Loop::Step();
    basket->Start(basket->FillContainerCoroutine());
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return basket->ContainerFull; }, 10));
    EXPECT_EQ(basket->passes, 3);
    // A full container returns at once and the pass count stays at 3.
    basket->Start(basket->FillContainerCoroutine());
    EXPECT_TRUE(basket->ContainerFull);  // without another pass
    EXPECT_EQ(basket->passes, 3);
    // Lifting the limit makes filling possible again. Three passes are done, so room becomes 4 to
    // end it with the next one; that pass first waits for a frame, which is why the container
    // isn't full right after Start.
    basket->ContainerLimit->OnContainerUnderLimit();
    basket->room = 4;
    basket->Start(basket->FillContainerCoroutine());
    EXPECT_FALSE(basket->ContainerFull);
}

TEST_F(CollectionTest, TheTutorialSpawnerCopiesItsTemplate) {
    auto* spawner = engine::Object::Create("Spawner")->Add<TutorialSpawner>();
    spawner->CountToSpawn = 3;
    // Starts at 9, a number that a spawner set to 3 doesn't deliver, so an unchanged value proves
    // that the callback wasn't called.
    size_t made = 9;
    const auto count = [&](const std::vector<engine::Object*>& objects) { made = objects.size(); };
    spawner->Start(spawner->Spawn(count));
    EXPECT_EQ(made, 9u);  // without a template the callback isn't called
    spawner->SpawnTemplate = engine::Object::Create("Pearl");
    spawner->SpawnLocation = engine::Object::Create("Place");
    spawner->SpawnLocation->SetPosition({1, 2, 0});
    spawner->Start(spawner->Spawn(count));
    EXPECT_EQ(made, 3u);
    EXPECT_EQ(spawner->SpawnObject()->Position(), engine::Vec3(1, 2, 0));
}

TEST_F(CollectionTest, TheCollectorOnlyStartsInTheIdleState) {
    const TextBoard board("F");
    board.system->CurrentState = CollectionSystemState::FillingContainers;
    board.system->ActivateCollector();
    EXPECT_EQ(board.system->CurrentState, CollectionSystemState::FillingContainers);
    board.system->CurrentState = CollectionSystemState::Idle;
    // Enabled first, so that the last check shows that the activation itself locks the player's
    // controls.
    board.controller->SetIsEnabled(true);
    board.system->ActivateCollector();
    EXPECT_NE(board.system->CurrentState, CollectionSystemState::Idle);
    EXPECT_FALSE(board.controller->IsEnabled());
}

}  // namespace game
