/*
 * Builds small scenes from JSON templates and checks how collectables break casings, come
 * unlinked, are counted, are spawned and ride on a piston. Static helpers turn JSON text into
 * objects and roll tables; the tests then call component methods directly or start their
 * coroutines. A coroutine that doesn't wait has done its work when Start returns, so many checks
 * follow at once, while tests that need physics run frames of the engine loop first. The counters
 * behind the template names are static and keep counting from test to test, so that names stay
 * unique.
 */
#include "board/claw/claw_collector.h"
#include "board/claw/claw_items.h"
#include "board/claw/cluster_spawner.h"
#include "board/claw/collectable_cluster.h"
#include "board/claw/collectable_count_limit.h"
#include "board/claw/collectable_link.h"
#include "board/claw/collectable_spawner.h"
#include "board/claw/collection_system.h"
#include "board/claw/piston_containers.h"
#include "engine/core/engine_test.h"
#include "engine/scene/template.h"

namespace game {

namespace {

class ClawTest : public EngineTest {
protected:
    // Defines the text under a new path each time, "claw_test/1", "claw_test/2" and so on, so that
    // a later scene can't replace the template of an earlier one.
    static engine::Object* Make(const std::string& text, engine::Vec3 place = {}) {
        static int count = 0;
        const std::string path = "claw_test/" + std::to_string(++count);
        return engine::CopyAt(engine::Template::Define(path, text), place);
    }
    static CollectableBase* Ball(engine::Vec3 place) {
        engine::Object* ball =
            Make(R"({"Collider2D": {"radius": 0.5}, "RigidBody2D": {}, "CollectableBase": {}})", place);
        return ball->Get<CollectableBase>();
    }
    // Returns a table of templates that all have the same chance.
    static std::shared_ptr<RollTableBase> Table(const std::vector<std::string>& templates) {
        auto table = std::make_shared<RollTableBase>("things");
        for (size_t i = 0; i < templates.size(); ++i) {
            // The template is defined under "Prefabs/" plus the id while the entry holds the bare
            // id, so both must come from the same string. With equal weights of 1, a table of five
            // templates gives each a chance of 1 in 5.
            const std::string id = "claw_test_" + std::to_string(count_++);
            engine::Template::Define("Prefabs/" + id, templates[i]);
            RollTableObjectBaseData data;
            data.ObjectID = id;
            data.DropWeight = 1;
            data.DropEnabled = true;
            table->AddEntry(std::make_shared<TemplateObject>(data));
        }
        return table;
    }
    // The raw string is interrupted in the middle of the effect name, so "Fire" becomes the
    // EffectType "Orb_Fire".
    static std::string Orb(const std::string& element) {
        return R"({"tag": "element", "OrbCollectable": {"CombatEffectReference": {"EffectType": "Orb_)" + element +
               R"("}}})";
    }
    static inline int count_ = 0;
};

// The test for gaps relies on exactly three parts: it expects 3 of them before the random removal
// and 0, 1 or 2 after it.
constexpr const char* kShell = R"({"CollectableCasing": {}, "children": [
    {"name": "A", "tag": "Casing", "Collider2D": {"size": [1, 1]}, "CollectableCasingPart": {"Collider": "."}},
    {"name": "B", "tag": "Casing", "Collider2D": {"size": [1, 1]}, "CollectableCasingPart": {"Collider": "."}},
    {"name": "C", "tag": "Casing", "Collider2D": {"size": [1, 1]}, "CollectableCasingPart": {"Collider": "."}}]})";

}  // namespace

TEST_F(ClawTest, AFastFallBreaksOnePartOfACasing) {
    struct Case {
        float speed;
        bool falls, breaks;
    };
    // The speeds are squares: the contact below gets their root as its velocity. 50 becomes about
    // 7.0711 and breaks the part, 49.9 becomes about 7.0640 and doesn't, so the limit lies between
    // them. The tiny amount added to the root keeps rounding from pushing the first case below 50.
    for (const auto& [speed, falls, breaks] : {Case{50, true, true}, {49.9f, true, false}, {80, false, false}}) {
        // The shell lies 20 units below the ball, so the single frame can't bring them together
        // and the contact made by hand is the one that counts.
        engine::Object* shell = Make(kShell, {0, -20});
        CollectableBase* ball = Ball({0, 0});
        engine::Loop::RunFrames(1);
        auto& part = *shell->Child("A")->Get<engine::Collider2D>();
        ball->CanBreakCasings = falls;
        ball->OnContact({*ball->Get<engine::Collider2D>(), part, {0, std::sqrt(speed) + 0.00001f}, true});
        EXPECT_EQ(part.Enabled(), !breaks) << speed;
        // A break uses up the ball's ability, so one fall costs a casing one part at most. A
        // contact that is too slow leaves the ability as it was.
        EXPECT_EQ(ball->CanBreakCasings, falls && !breaks);
    }
    // This casing part belongs to an object tagged as a claw. It must survive a contact of speed
    // 30, whose square of 900 is far above the limit.
    engine::Object* finger = Make(R"({"tag": "Claw", "Collider2D": {}, "RigidBody2D": {}, "children": [
        {"name": "Tip", "tag": "Casing", "Collider2D": {}, "CollectableCasingPart": {"Collider": "."}}]})");
    auto& tip = *finger->Child("Tip")->Get<engine::Collider2D>();
    CollectableBase* ball = Ball({0, 9});
    ball->CanBreakCasings = true;
    ball->OnContact({*ball->Get<engine::Collider2D>(), tip, {0, 30}, true});
    EXPECT_TRUE(tip.Enabled());
}

TEST_F(ClawTest, EveryNewCasingHasAGap) {
    std::set<size_t> left;
    // If 0, 1 and 2 were equally likely, 60 casings would miss one of them with a chance of about
    // 3 * (2/3)^60, which is less than one in a billion. A count of 3 would mean a casing without
    // a gap and fails the comparison.
    for (int i = 0; i < 60; ++i) {
        auto* casing = Make(kShell)->Get<CollectableCasing>();
        // Parts has to be filled before the removal, which takes the deactivated parts out of this
        // list.
        casing->CacheComponents();
        EXPECT_EQ(casing->Parts.size(), 3u);
        casing->DeactivateRandomNumberOfColliders();
        left.insert(casing->Parts.size());
    }
    EXPECT_EQ(left, (std::set<size_t>{0, 1, 2}));
}

TEST_F(ClawTest, ThingsAreLinkedUntilTheirJointBreaks) {
    CollectableBase *one = Ball({0, 0}), *other = Ball({2, 0});
    auto* joint = other->GetObject()->Add<engine::HingeJoint2D>();
    auto* link = one->GetObject()->Add<CollectableLink>();
    auto* back = other->GetObject()->Add<CollectableLink>();
    link->ConnectedCollectable = other, back->ConnectedCollectable = one;
    link->ConnectingJoint = back->ConnectingJoint = joint;
    // The break of a joint other than ConnectingJoint must leave the link alone.
    back->OnJointBreak(*one->GetObject()->Add<engine::HingeJoint2D>());
    EXPECT_TRUE(back->ConnectedCollectable);
    // The break is reported to one side, but both links must let go; otherwise the first thing
    // would still drag the second along.
    back->OnJointBreak(*joint);
    EXPECT_FALSE(back->ConnectedCollectable);
    EXPECT_FALSE(link->ConnectedCollectable);
    // Processing follows links, so the other ball staying unprocessed shows that the connection is
    // really gone.
    one->Start(one->ProcessCoroutine(true));
    EXPECT_FALSE(other->Processed);
}

TEST_F(ClawTest, AContainerIsRefilledWhenNearlyEmptyOrAfterThreeEmptyGrabs) {
    auto* limit = Make(R"({"Collider2D": {"size": [8, 8], "is_zone": true}, "CollectableCountLimit":
        {"MinCollectableCount": 1}})")
                      ->Get<CollectableCountLimit>();
    int refills = 0;
    limit->ContainerUnderLimitEvent.Add(limit, [&] { ++refills; });
    // The balls start inside the zone, which reaches from -4 to 4, and the frames below give it
    // time to notice them.
    CollectableBase* balls[] = {Ball({-2, 3}), Ball({0, 3}), Ball({2, 3})};
    engine::Loop::RunFrames(3);
    EXPECT_EQ(limit->CollectablesInTrigger.size(), 3u);
    // Going from 3 to 2 things isn't enough. The refill is asked for when the count reaches the
    // minimum of 1, not when it falls below it.
    balls[0]->Start(balls[0]->ProcessCoroutine(true));
    EXPECT_EQ(refills, 0);
    balls[1]->Start(balls[1]->ProcessCoroutine(true));
    EXPECT_EQ(refills, 1);
    // A grab with a result starts the count of empty ones again: 0, 0 makes two, 2 resets it, and
    // 0, 0 makes two once more. The next empty grab is the third in a row and asks for the refill.
    for (const int count : {0, 0, 2, 0, 0}) limit->ProcessingCollectables(count);
    EXPECT_EQ(refills, 1);
    limit->ProcessingCollectables(0);
    EXPECT_EQ(refills, 2);
}

TEST_F(ClawTest, OrbsFillTheirPlacesInOrderAndHaveAtMostThreeElements) {
    auto* spawner = engine::Object::Create("Spawner")->Add<CollectableSpawner>();
    spawner->ElementsInUse = {ElementType::Fire};
    spawner->DefaultSpawnTable = Table({Orb("Dark"), Orb("Light"), Orb("Fire"), Orb("Water"), Orb("Earth")});
    spawner->TableRollsPerSpawn = 3;
    for (int i = 0; i < 2; ++i) {
        engine::Object* place = engine::Object::Create("Place");
        place->SetPosition({float(i), 4, 0});
        spawner->ElementSpawnPositions.emplace_back(place);
    }
    std::set<EffectType> seen;
    for (int i = 0; i < 40; ++i) {
        spawner->Start(spawner->Spawn([&](const std::vector<engine::Object*>& made) {
            // Inside a lambda a failed ASSERT leaves just the lambda, so the loop over the 40
            // rounds goes on. The table is rolled three times, yet the two places limit the result
            // to two orbs.
            ASSERT_EQ(made.size(), 2u);  // one for each place
            EXPECT_EQ(made[0]->Position().x, 0);
            EXPECT_EQ(made[1]->Position().x, 1);
            for (engine::Object* orb : made) {
                seen.insert(orb->Get<OrbCollectable>()->CombatEffectReference->EffectType);
                orb->Destroy();
            }
        }));
    }
    // Water and Earth have the same weight as the others but must not show up in 80 orbs, because
    // Fire is the element in use. Dark and Light come through without being listed there.
    EXPECT_EQ(seen, (std::set{EffectType::Orb_Dark, EffectType::Orb_Light, EffectType::Orb_Fire}));
}

TEST_F(ClawTest, AClusterIsFilledWithGemsAndCollectedAsAWhole) {
    const std::string cluster = R"({"tag": "cluster", "CollectableCluster": {"CollectableTransforms": ["A", "B", "C"],
        "SingleElement": true}, "children": [{"name": "A"}, {"name": "B"}, {"name": "C", "position": [1, 0]}]})";
    auto* spawner = engine::Object::Create("Spawner")->Add<ClusterSpawner>();
    spawner->DefaultSpawnTable = Table({cluster});
    spawner->GemSpawnTable = Table({Orb("Fire"), Orb("Water")});
    for (float x : {0.0f, 5.0f}) {
        engine::Object* point = engine::Object::Create("Point");
        point->SetPosition({x, 0, 0});
        spawner->SpawnLocations.emplace_back(point->Add<TriggerSpawnPoint>());
    }
    std::vector<size_t> sizes;  // of the lists that the callback gets
    CollectableCluster* last = nullptr;
    spawner->Start(spawner->Spawn([&](const std::vector<engine::Object*>& made) {
        // The callback runs once for each finished cluster and gets the list made so far, so its
        // sizes are 1 and 2 and the last call leaves the second cluster in the variable below.
        sizes.push_back(made.size());
        last = made.back()->Get<CollectableCluster>();
    }));
    EXPECT_EQ(sizes, (std::vector<size_t>{1, 2}));
    ASSERT_EQ(last->Collectables.size(), 3u);
    // The second spawn point is at x = 5 and the child C sits 1 to the right of its cluster, which
    // gives 6.
    EXPECT_EQ(last->Collectables[2]->GetObject()->Position().x, 6);
    const auto effect = [&](size_t i) {
        return dynamic_cast<OrbCollectable*>(last->Collectables[i].Get())->CombatEffectReference->EffectType;
    };
    // With SingleElement set, all three gems share one element although the table offers two.
    EXPECT_EQ(effect(0), effect(1));
    EXPECT_EQ(effect(0), effect(2));
    last->Start(last->ProcessCoroutine(true));
    EXPECT_TRUE(last->Processed && last->Collectables[0]->Processed && last->Collectables[2]->Processed);
}

TEST_F(ClawTest, APistonLiftsItsLoadThroughTheFloorAndReturns) {
    // Delivers one ball at y = -2, which is above the plate at -3 and below the floor at 0, so the
    // ball has to pass through the floor to reach its final place.
    struct Spawner final : ICollectableSpawner {
        engine::Routine Spawn(SpawnCallback callback) override {
            callback({Ball({0, -2})->GetObject()});
            co_return;
        }
    };
    Make(R"({"Collider2D": {"size": [9, 0.2], "lets_through": 16}})");
    engine::Object* plate =
        Make(R"({"Collider2D": {"size": [3, 0.2]}, "RigidBody2D": {"kind": "Kinematic"}})", {0, -3});
    auto* container = engine::Object::Create("Container")->Add<PistonClusterContainer>();
    container->CollectableSpawners.emplace_back(container->GetObject()->Add<Spawner>());
    container->Piston = plate->Get<engine::RigidBody2D>();
    container->PistonYExtents = {-3, 0};
    container->PistonRaiseSpeed = 3;
    container->Start(container->FillContainerCoroutine());
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return container->ContainerFull; }, 60));
    // The container counts as full before everything has come to rest; these frames let the plate
    // go back down and the ball settle.
    engine::Loop::RunFrames(60);
    EXPECT_EQ(plate->Position().y, -3);
    const engine::Object* ball = container->SpawnedCollectables->at(0);
    // The floor is 0.2 thick and centred on 0, so its top is at 0.1. A ball of radius 0.5 resting
    // on it has its centre at 0.6.
    EXPECT_NEAR(ball->Position().y, 0.6f, 0.05f);
    EXPECT_EQ(ball->Layer(), 13);
}

}  // namespace game
