/*
 * Checks a single block through its life: how its type selects the effect in the fight, how ice
 * and rocks break in stages, and how a collected block goes back to the pool. A DropBlock passes
 * its behaviour to its ActiveCollectable, which the tests drive by starting its coroutines. The
 * same DropBlock object is used again for other types, so many checks make sure that nothing of
 * the former type remains.
 */
#include "board/cells/block_kinds.h"
#include "board/fx/damageable_block.h"
#include "board/text_board.h"
#include "engine/core/engine_test.h"
#include "engine/scene/template.h"

namespace game {

class BlockTest : public EngineTest {
protected:
    // Starts the collection and runs the loop until the block reports that it has finished, within
    // a limit of 10, so a collection that hangs fails the test instead of blocking it.
    static void Collect(DropBlock* block) {
        block->ActiveCollectable->Start(block->ActiveCollectable->Collect());
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return !block->IsCollecting(); }, 10));
    }
    static EffectType EffectOf(const DropBlock* block) {
        return block->ActiveCollectable->CombatEffectReference->EffectType;
    }
};

TEST_F(BlockTest, TheEffectInTheFightDependsOnTheType) {
    const TextBoard board("F H G");
    DropBlock* block = board.At(0, 0);
    EXPECT_EQ(EffectOf(block), EffectType::Orb_Fire);
    EXPECT_EQ(EffectOf(board.At(1, 0)), EffectType::Heal);
    EXPECT_EQ(EffectOf(board.At(2, 0)), EffectType::HardCurrencyGain);
    // The object stays the same, but its effect and its name have to follow the new type.
    block->SetBlockType(BlockType::Water);
    EXPECT_EQ(EffectOf(block), EffectType::Orb_Water);
    EXPECT_EQ(block->Name(), "WaterBlock");
}

TEST_F(BlockTest, DrainingRemovesTheEffectButKeepsTheType) {
    const TextBoard board("F .");
    DropBlock* block = board.At(0, 0);
    int changes = 0;
    block->TypeChangedEvent.Add(board.board, [&](auto, const auto&) { ++changes; });
    // Drained isn't stored as the current type: the block stays Fire, so no change of type is
    // reported, and only its effect becomes Invalid.
    block->SetBlockType(BlockType::Drained);
    EXPECT_EQ(block->CurrentType(), BlockType::Fire);
    EXPECT_EQ(EffectOf(block), EffectType::Invalid);
    EXPECT_FALSE(block->CanTransition());
    EXPECT_FALSE(block->ActiveCollectable->CanDrain());
    EXPECT_EQ(changes, 0);

    // CurrentType is still Fire after draining, so the block goes through Inactive first, as it
    // would in the pool. Otherwise the request for Fire wouldn't change the type.
    block->SetBlockType(BlockType::Inactive);
    block->SetBlockType(BlockType::Fire);  // reused from the pool
    EXPECT_EQ(EffectOf(block), EffectType::Orb_Fire);
    EXPECT_TRUE(block->CanTransition());
}

TEST_F(BlockTest, IceBreaksInStagesAndFreesTheBlock) {
    const TextBoard board("d");
    DropBlock* block = board.At(0, 0);
    EXPECT_FALSE(block->CanTransition());
    // Ice can't be moved, but it matches by the colour inside, here dark.
    EXPECT_TRUE(board.Tile(0, 0)->IsElementalMatch(BlockType::Dark));
    // The ice has two stages: the first collection leaves the text at d, and the second frees the
    // dark block, which stays on the board.
    Collect(block);
    EXPECT_EQ(board.Text(), "d\n");
    Collect(block);
    EXPECT_EQ(board.Text(), "D\n");
    EXPECT_TRUE(block->CanTransition());
    EXPECT_EQ(EffectOf(block), EffectType::Orb_Dark);

    // Ice put on an existing block keeps the colour below it, which is why D comes back
    // afterwards.
    block->SetBlockType(BlockType::Ice);
    block->ActiveCollectable->Start(block->ActiveCollectable->EnterDangerZone());
    EXPECT_EQ(board.Text(), "D\n");  // the danger zone breaks all stages of the ice at once
}

TEST_F(BlockTest, ARockBreaksInStagesAndFreesItsTile) {
    // The rock finds its cracks through the name of the child object. Two damage states mean that
    // the first collection moves DamageState from 0 to 1 and the second destroys the rock.
    const engine::Ref<DropBlock> original = engine::Template::Define("test/rock", R"({
        "name": "Block", "DropBlock": {}, "BoardCollectableDud": { "Cracks": "Rock" },
        "children": [{ "name": "Rock", "DamageStateDisplay": { "DamageStates": ["circle:#888888", "circle:#444444"] } }]
    })")
                                                ->Get<DropBlock>();
    const TextBoard board("R", original);
    DropBlock* block = board.At(0, 0);
    const auto& cracks = *block->GetObject()->GetInChildren<DamageStateDisplay>(true);
    Collect(block);
    EXPECT_EQ(board.Text(), "R\n");
    EXPECT_EQ(cracks.DamageState, 1);
    Collect(block);
    EXPECT_EQ(board.Text(), ".\n");
    EXPECT_EQ(cracks.DamageState, 0) << "the next rock that reuses this block must be whole";
    EXPECT_EQ(block->ActiveCollectable->CurrentState, BoardItemState::Destroyed);
}

TEST_F(BlockTest, ACollectedBlockIsProcessedAndReturnsToThePool) {
    const TextBoard board("F");
    DropBlock* block = board.At(0, 0);
    ICollectable* processed = nullptr;
    block->ActiveCollectable->ProcessedEvent.Add(board.board, [&](auto, const auto& e) { processed = e.Collectable; });
    Collect(block);
    // The tile is free as soon as the collection ends, but the block becomes Inactive and
    // available to others only once it has been processed.
    EXPECT_EQ(board.Text(), ".\n");
    block->ActiveCollectable->Start(block->ActiveCollectable->ProcessCoroutine(true));
    EXPECT_EQ(processed, nullptr);  // reported only in the next frame
    engine::Loop::Step();
    EXPECT_NE(processed, nullptr);
    EXPECT_EQ(block->CurrentType(), BlockType::Inactive);
    EXPECT_EQ(board.board->RequestInactiveBlock(), block);
    // A block in the pool has no tile, which an X of -1 shows.
    EXPECT_EQ(block->X(), -1);
}

TEST_F(BlockTest, BlocksUseThePicturesOfTheirTemplate) {
    const engine::Ref<DropBlock> original = engine::Template::Define("test/block", R"({
        "name": "Block", "DropBlock": {}, "ElementalBlock": { "CollectableSprite": "Picture" },
        "children": [{ "name": "Picture", "SpriteRenderer": { "sprite": "circle:#ff0000 size:1x1" } }]
    })")
                                                ->Get<DropBlock>();
    const TextBoard board("F R", original);
    const engine::Object* picture = board.At(0, 0)->GetObject()->Child("Picture");
    EXPECT_TRUE(picture->ActiveInHierarchy());
    board.At(0, 0)->SetBlockType(BlockType::Water);
    EXPECT_TRUE(picture->ActiveInHierarchy());
    EXPECT_EQ(EffectOf(board.At(0, 0)), EffectType::Orb_Water);
    board.At(0, 0)->SetBlockType(BlockType::Inactive);
    // ActiveInHierarchy also covers a parent that is switched off. The check for the rock uses
    // ActiveSelf, because there the block itself is visible and only the picture must be off.
    EXPECT_FALSE(picture->ActiveInHierarchy());
    EXPECT_FALSE(board.At(1, 0)->GetObject()->Child("Picture")->ActiveSelf());  // this picture isn't for rocks
}

TEST_F(BlockTest, TheCentreOfACrossBurstsLikeOtherBlocks) {
    const engine::Ref<DropBlock> original = engine::Template::Define("test/burst", R"({
        "name": "Block", "DropBlock": {}, "ElementalBlock": { "CollectableSprite": "Picture", "VFXController": "Burst" },
        "children": [
            { "name": "Picture", "SpriteRenderer": { "sprite": "circle:#ff0000 size:1x1" } },
            { "name": "Burst", "CollectionVFXController": { "BlockSprite": "Picture" } }]
    })")
                                                ->Get<DropBlock>();
    const TextBoard board("F", original);
    DropBlock* block = board.At(0, 0);
    // The flag has to be set before the collection, which is when the burst plays and hides the
    // picture.
    block->FlagForPatternVFX(true, true);
    Collect(block);
    EXPECT_FALSE(block->GetObject()->Child("Picture")->ActiveSelf());
}

TEST_F(BlockTest, PatternsStrengthenTheEffect) {
    const TextBoard board("F");
    board.At(0, 0)->FlagForPatternModifier(false);
    board.At(0, 0)->FlagForPatternModifier(true);
    // Both kinds of pattern are flagged on the same block before the multiplier is read, so 8 is
    // the result of the two together.
    EXPECT_EQ(board.At(0, 0)->ActiveCollectable->CombatEffectReference->EffectModifierValueMultiplier, 8);
}

}  // namespace game
