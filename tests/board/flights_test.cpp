// Objects that fly from the board to the fight, with the templates of the game.
#include "board/fx/block_flights.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/fx/pattern_highlights.h"
#include "board/text_board.h"
#include "combat/effects/sparring.h"
#include "combat/hud/reward_drawer.h"
#include "engine/anim/animated.h"
#include "engine/scene/template.h"
#include "game_test.h"

using namespace game;
using engine::Object;

class FlightsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The tests look at flights on their way, for instance after 15 frames, so nothing may be
        // rushed to its end.
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    }
    // Copies just the flights from the board template of the game and hangs them on the test
    // board. The sprites have a single entry, for fire, so a test that needs an orb of another
    // element must add one.
    static ProceduralAnimPool* AddPool(const TextBoard& board) {
        const Object* original = engine::Template::Load("board/board")->Child("Field/Flights");
        auto* pool = engine::Copy(original, board.board->GetObject())->Get<ProceduralAnimPool>();
        pool->ElementSprites = {{ElementType::Fire, EffectType::Orb_Fire, {}}};
        pool->Initialise(&board.config);
        return board.board->AnimPool = pool;
    }
};

TEST_F(FlightsTest, FlyingObjectsBringTheirEffectToTheActingCreature) {
    const Sparring fight;
    // The target is far above the board, so a rising height shows that an object is on its way.
    fight.friends[0]->GetObject()->SetLocalPosition({0, 9});
    const TextBoard board("F\n-\nE");
    const ProceduralAnimPool* pool = AddPool(board);
    // Plays one flight and follows it from the pool to the target and back. The handler is added
    // before the start so that the arrival can't be missed.
    const auto fly = [&](BlockFlightCEPA* flight, EffectType brings) {
        SCOPED_TRACE(flight->GetObject()->Name());
        // A straight line makes progress even: after 15 frames the object has left the board but
        // hasn't arrived.
        flight->ProgressCurve = engine::Curve::Line(0, 0, 1, 1);
        int arrived = 0;
        flight->CEPACompleteEvent.Add(flight, [&](auto*, const CombatEffectProceduralAnimation::CEPAEventArgs& e) {
            EXPECT_EQ(e.EffectType, brings);
            ++arrived;
        });
        flight->Start(flight->PlayAnimation());
        // Kept here because the flight lets go of its object on arrival, while the last check
        // still needs it.
        const engine::Ref<Object> thing = flight->AnimatedObject;
        ASSERT_TRUE(thing);
        engine::Loop::RunFrames(15);
        EXPECT_EQ(arrived, 0);
        EXPECT_GT(thing->Position().y, 2);
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return arrived == 1; }, 60));
        EXPECT_FALSE(flight->AnimatedObject);
        EXPECT_EQ(thing->Parent(), pool->GetObject()) << "the object must return to the pool";
    };
    auto* orb = Object::Create("Orb")->Add<ElementalBlockCEPA>();
    orb->ElementType = ElementType::Fire;
    fly(orb, EffectType::Orb_Fire);
    // The orb brings an effect type that depends on its element; hearts and blows report Invalid.
    fly(Object::Create("Heart")->Add<HealthBlockCEPA>(), EffectType::Invalid);
    fly(Object::Create("Blow")->Add<DangerBlockCEPA>(), EffectType::Invalid);
}

TEST_F(FlightsTest, AllCoinsArriveInTheRewardDrawer) {
    const Sparring fight;
    auto* drawer = Object::Create("Drawer")->Add<RewardDrawer>();
    drawer->GetObject()->SetLocalPosition({0, 9});
    // The coins fly to the drawer known to the combat system, so it must be set before the coin is
    // collected.
    CombatSystemBase::Instance()->RewardsDrawer = drawer;
    // The block template of the game is needed because its coin has the visual controller that the
    // cast below asks for.
    const TextBoard board("S", engine::Template::Load("board/block")->Get<DropBlock>());
    AddPool(board);
    board.system->SCBlockIncrement = 23;

    const DropBlock* block = board.At(0, 0);
    BoardCollectableBase* coin = block->ActiveCollectable;
    auto* visual = dynamic_cast<CurrencyBlockVFXController*>(coin->VFXController.Get());
    ASSERT_TRUE(visual);
    coin->Start(coin->Collect());
    // The attractor appears some time after collecting has begun. The handler can be added from
    // then on, and it must be there before processing sends the coins off.
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return bool(visual->ParticleAttractor); }, 60));
    EXPECT_FALSE(coin->CollectableSprite->Enabled());
    int paid = 0;
    visual->ParticleAttractor->ParticleAtDestinationEvent.Add(visual, [&](auto*, const auto& e) {
        paid += e.template GetTypedParticleData<RewardDrawerParticleLerpAttractor::RewardParticleData>()->ParticleValue;
    });
    coin->Start(coin->ProcessCoroutine(true));
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return block->CurrentType() == BlockType::Inactive; }, 300));
    // The value of the block is spread over the particles, so the parts must add up to exactly 23,
    // however many coins there are.
    EXPECT_EQ(paid, 23);
}

// Between two uses of a block the animator of its effect is disabled.
TEST_F(FlightsTest, AReusedBlockBurstsAgain) {
    TextBoard board("F", engine::Template::Load("board/block")->Get<DropBlock>());
    for (int life = 0; life < 3; ++life) {
        DropBlock* block = board.Put(0, 0, 'F');
        BoardCollectableBase* fire = block->ActiveCollectable;
        const engine::Animator* burst = dynamic_cast<AnimationDrivenVFXController&>(*fire->VFXController).FXAnimator;
        // Each life has to begin with the effect switched off, including those after the block has
        // been through the pool.
        EXPECT_FALSE(burst->Enabled()) << life;
        fire->Start(fire->Collect());
        engine::Loop::RunFrames(2);
        EXPECT_TRUE(burst->IsIn("PlayAnim")) << life;
        // Processing follows when collecting has ended, and the block must be inactive again
        // before the next life puts one on the tile.
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return !fire->IsCollecting; }, 30));
        fire->Start(fire->ProcessCoroutine(true));
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return block->CurrentType() == BlockType::Inactive; }, 60));
        engine::Loop::RunFrames(3);
    }
    auto& late = dynamic_cast<AnimationDrivenVFXController&>(*board.Put(0, 0, 'F')->ActiveCollectable->VFXController);
    late.PlayCollectionVFXDelayed(0.2f);
    engine::Loop::RunFrames(3);
    // While the delay runs, the effect hasn't begun and must not hold up the board.
    EXPECT_FALSE(late.BlockingBoardUpdate);
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return late.FXAnimator->IsIn("PlayAnim"); }, 30));
}

TEST_F(FlightsTest, ANewWordHidesThePreviousOne) {
    auto* words = engine::Copy(engine::Template::Load("board/board")->Child("Field/Words"))->Get<SpecialFlyingTexts>();
    const auto &square = words->SquareStrikeFXs.front(), &cross = words->CrossCutFXs.front();
    words->PlaySquareStrikeFX({});
    engine::Loop::RunFrames(3);
    EXPECT_TRUE(square->IsIn("Play"));
    words->PlayCrossCutFX({});
    engine::Loop::RunFrames(3);
    // Starting the second word sends the first back to Idle, so the two don't cover each other.
    EXPECT_TRUE(square->IsIn("Idle"));
    EXPECT_TRUE(cross->IsIn("Play"));
}

TEST_F(FlightsTest, AllKindsOfBlocksAreVisibleAndFadeInDebugRendering) {
    // One letter for each kind, all in a single row, so the index of a letter is also its column.
    const std::string kinds = "FWELDCHRSGO";
    const TextBoard board(kinds, engine::Template::Load("board/block")->Get<DropBlock>());
    for (size_t i = 0; i < kinds.size(); ++i) {
        const engine::SpriteRenderer& picture = *board.At(int(i), 0)->ActiveCollectable->CollectableSprite;
        EXPECT_TRUE(picture.Enabled() && picture.GetObject()->ActiveInHierarchy())
            << "this kind of block is invisible: " << kinds[i];
    }
    // The second pass switches debug rendering off again and makes sure that the blocks get their
    // full opacity back.
    for (const bool debug : {true, false}) {
        board.board->SetDebugBlockRendering(debug);
        for (const int column : {0, 1}) {
            EXPECT_FLOAT_EQ(board.At(column, 0)->ActiveCollectable->CollectableSprite->Color().a, debug ? 0.15f : 1);
            EXPECT_EQ(board.Tile(column, 0)->ShowDebugRendering, debug);
        }
    }
}
