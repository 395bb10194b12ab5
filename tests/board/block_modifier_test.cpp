/*
 * Checks that each kind of block modifier changes the right fields of the collection system and
 * restores them when it is removed. The test creates each modifier from a data record, applies it
 * to one shared board and compares a short text of eleven fields with the expected one. Because
 * the board is shared, a value that a modifier leaves behind would also show up in the checks
 * after it.
 */
#include "board/cells/block_modifier.h"

#include "content/tables/combat_modifiers_data_table.h"
#include "engine/core/engine_test.h"

namespace game {

class BlockModifierTest : public EngineTest {};

// In the texts, x marks a changed value: first the chances of six kinds of blocks, then the strength of five.
TEST_F(BlockModifierTest, EachModifierChangesOnlyItsOwnBlocks) {
    auto* board = engine::Object::Create("Board")->Add<DropCollectionSystem>();
    const auto read = [board] {
        std::string text;
        // The record's 50 percent arrives as 0.5, which a float holds exactly, so comparing with
        // == works. A question mark reveals any other value, such as 50 when the division by 100
        // is missing.
        const auto add = [&](float value) { text += value == 0 ? '.' : value == 0.5f ? 'x' : '?'; };
        for (const BlockType type : {BlockType::Fire, BlockType::Earth, BlockType::Water, BlockType::Light,
                                     BlockType::Dark, BlockType::Healing})
            add(board->BlockChanceModifiers[size_t(type)]);
        text += ' ';
        for (const float value :
             {board->FireBlockEffectMultiplier, board->EarthBlockEffectMultiplier, board->WaterBlockEffectMultiplier,
              board->LightBlockEffectMultiplier, board->DarkBlockEffectMultiplier})
            add(value);
        return text;
    };
    using enum ModifierType;
    // Each type changes one field, except AllBlockBoost, which changes the strength of all five
    // elements but none of the chances.
    const std::pair<ModifierType, const char*> kinds[] = {
        {FireBlockChance, "x..... ....."},  {EarthBlockChance, ".x.... ....."}, {WaterBlockChance, "..x... ....."},
        {LightBlockChance, "...x.. ....."}, {DarkBlockChance, "....x. ....."},  {HealBlockChance, ".....x ....."},
        {FireBlockBoost, "...... x...."},   {EarthBlockBoost, "...... .x..."},  {WaterBlockBoost, "...... ..x.."},
        {LightBlockBoost, "...... ...x."},  {DarkBlockBoost, "...... ....x"},   {AllBlockBoost, "...... xxxxx"},
    };
    for (const auto& [type, changed] : kinds) {
        CombatModifiersDataTableEntry base;
        base.Type = type;
        CombatModifierInstanceData record;
        // The record only points to base, so base has to live as long as the modifiers made from
        // it.
        record.BaseData = &base;
        record.Levels = {{.Value = 50}};
        // These modifiers work with percentages only. With HealthMax the modifier is still
        // created, but applying it must leave all the fields at zero.
        for (const auto value_type : {ModifierValueType::Percentage, ModifierValueType::HealthMax}) {
            record.ValueType = value_type;
            const auto modifier = CombatEffectsDataTable::CreateModifierBaseInstance(record);
            ASSERT_TRUE(modifier) << engine::EnumName(type);
            modifier->CacheRecipient(board);
            modifier->ApplyInsantModifier();
            EXPECT_EQ(read(), value_type == ModifierValueType::Percentage ? changed : "...... .....")
                << engine::EnumName(type);
            modifier->ForceRemoveModifier();
            EXPECT_EQ(read(), "...... .....") << engine::EnumName(type);
        }
    }
}

}  // namespace game
