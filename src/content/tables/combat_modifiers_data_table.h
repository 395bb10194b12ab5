#pragma once
// The kinds of modifiers, which change the course of a battle. Each row says when a kind acts, how several of them add
// up, and which pictures and sounds belong to it. What a kind does is in src/combat/effects/modifier_kinds.cpp, or for
// the puzzle board in src/board/cells/block_modifier.h.

#include "content/tables/data_table.h"
#include "content/types/modifier_type.h"

namespace game {

struct CombatModifiersDataTableEntry : DataTableEntryBase {
    std::string TypeName, StackTypeName, PhaseName;
    bool AllowRuntimeValueModification = false;  // its value can be multiplied, for example after cascades
    // Names of visual effects and SoundEvents. Lasting modifiers use the Lifetime... fields. Without a sound for
    // negative values, modifiers use the one for positive values.
    std::string InstantApplicationFX, InstantApplicationSoundFX, InstantApplicationSoundFXNegative;
    std::string LifetimeApplicationFX, LifetimeApplicationSoundFX, LifetimeApplicationSoundFXNegative;

    ModifierType Type = ModifierType::Invalid;
    ModifierStackType StackType = ModifierStackType::Highest;
    ModifierLifetimePhase Phase = ModifierLifetimePhase::Invalid;

    DESCRIBE(CombatModifiersDataTableEntry, base(DataTableEntryBase),
             fields(TypeName, StackTypeName, PhaseName, AllowRuntimeValueModification, InstantApplicationFX,
                    InstantApplicationSoundFX, InstantApplicationSoundFXNegative, LifetimeApplicationFX,
                    LifetimeApplicationSoundFX, LifetimeApplicationSoundFXNegative),
             after_read(ReadNames))

private:
    void ReadNames();
};

class CombatModifiersDataTable final
    : public SimpleDataTableBase<CombatModifiersDataTable, CombatModifiersDataTableEntry> {
public:
    const CombatModifiersDataTableEntry* GetModifierBaseData(ModifierType type) const;  // null if there is no row

    DESCRIBE(CombatModifiersDataTable)

protected:
    std::string TableFilePath() const override { return "config/combat_modifiers.json"; }
    void OnTableLoadComplete() override;

private:
    engine::OrderedMap<ModifierType, const CombatModifiersDataTableEntry*> ModifiersByType;
};

}  // namespace game
