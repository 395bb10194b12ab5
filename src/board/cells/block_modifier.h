#pragma once
// Effects of the fight that act on the board: some blocks become more frequent or stronger, or the whole board changes.

#include <vector>

#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_modifier.h"

namespace game {

class BlockModifier : public CombatModifierBaseGeneric<DropCollectionSystem> {
public:
    using CombatModifierBaseGeneric::CombatModifierBaseGeneric;
};

// Adds its value to some of the board's factors, if it is a number or a percentage. The board regularly resets these
// factors to 0, so a removal only subtracts what was added since the last reset.
class AddingBlockModifier : public BlockModifier {
public:
    using BlockModifier::BlockModifier;

protected:
    virtual std::vector<float*> Targets(DropCollectionSystem& board) const = 0;
    virtual int Resets(const DropCollectionSystem& board) const = 0;
    void ApplyModifierInternal(DropCollectionSystem& board) override;
    void ForceRemoveModifierInternal(DropCollectionSystem& board) override;

private:
    bool CanAdd() const { return ValueType == ModifierValueType::Number || ValueType == ModifierValueType::Percentage; }
    // Resets() at the last addition, and how many additions since that reset are still in effect.
    int resets_ = -1, times_ = 0;
};

// Makes a type of block more frequent: 0.5 raises its weight by half.
template <BlockType type>
class BlockChanceModifier : public AddingBlockModifier {
public:
    using AddingBlockModifier::AddingBlockModifier;

protected:
    std::vector<float*> Targets(DropCollectionSystem& board) const override {
        return {&board.BlockChanceModifiers[size_t(type)]};
    }
    int Resets(const DropCollectionSystem& board) const override { return board.ChanceResets; }
};
using FireBlockChanceModifier = BlockChanceModifier<BlockType::Fire>;
using WaterBlockChanceModifier = BlockChanceModifier<BlockType::Water>;
using EarthBlockChanceModifier = BlockChanceModifier<BlockType::Earth>;
using LightBlockChanceModifier = BlockChanceModifier<BlockType::Light>;
using DarkBlockChanceModifier = BlockChanceModifier<BlockType::Dark>;
using HealBlockChanceModifier = BlockChanceModifier<BlockType::Healing>;

// Strengthens the blocks of one or more elements.
template <float DropCollectionSystem::*... multipliers>
class BlockPotencyModifier : public AddingBlockModifier {
public:
    using AddingBlockModifier::AddingBlockModifier;

protected:
    std::vector<float*> Targets(DropCollectionSystem& board) const override { return {&(board.*multipliers)...}; }
    int Resets(const DropCollectionSystem& board) const override { return board.StrengthResets; }
};
using FireBlockPotencyModifier = BlockPotencyModifier<&DropCollectionSystem::FireBlockEffectMultiplier>;
using WaterBlockPotencyModifier = BlockPotencyModifier<&DropCollectionSystem::WaterBlockEffectMultiplier>;
using EarthBlockPotencyModifier = BlockPotencyModifier<&DropCollectionSystem::EarthBlockEffectMultiplier>;
using LightBlockPotencyModifier = BlockPotencyModifier<&DropCollectionSystem::LightBlockEffectMultiplier>;
using DarkBlockPotencyModifier = BlockPotencyModifier<&DropCollectionSystem::DarkBlockEffectMultiplier>;
using AllBlockPotencyModifier = BlockPotencyModifier<
    &DropCollectionSystem::FireBlockEffectMultiplier, &DropCollectionSystem::EarthBlockEffectMultiplier,
    &DropCollectionSystem::WaterBlockEffectMultiplier, &DropCollectionSystem::LightBlockEffectMultiplier,
    &DropCollectionSystem::DarkBlockEffectMultiplier>;

// ---- One-time changes, which can't be removed ----

class ElementSwapModifier final : public BlockModifier {
public:
    using BlockModifier::BlockModifier;

protected:
    void ApplyModifierInternal(DropCollectionSystem& board) override { board.ConsumableSwapElements(); }
    void ForceRemoveModifierInternal(DropCollectionSystem&) override {}
};

class NewBoardModifier final : public BlockModifier {
public:
    using BlockModifier::BlockModifier;

protected:
    void ApplyModifierInternal(DropCollectionSystem& board) override {
        if (ValueType == ModifierValueType::Number) board.ConsumableNewBoard(int(Value()));
    }
    void ForceRemoveModifierInternal(DropCollectionSystem&) override {}
};

class BoardClearModifier final : public BlockModifier {
public:
    using BlockModifier::BlockModifier;

protected:
    void ApplyModifierInternal(DropCollectionSystem& board) override { board.ConsumableBoardClear(); }
    void ForceRemoveModifierInternal(DropCollectionSystem&) override {}
};

}  // namespace game
