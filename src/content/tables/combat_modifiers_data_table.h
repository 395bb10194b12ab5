#pragma once
// What can change the course of a battle: one row for each kind of modifier says when it acts, how several add up, and
// what is seen and heard of it. What a kind does is in src/combat/effects/modifier_kinds.cpp.

#include "content/tables/data_table.h"
#include "content/types/modifier_type.h"

namespace game {

struct CombatModifiersDataTableEntry : DataTableEntryBase {
    std::string TypeName, StackTypeName, PhaseName;
    bool AllowRuntimeValueModification = false;  // large matches and cascades make it stronger
    // Pictures are names of battle effects, sounds those of SoundEvent. Those that last have their own; a negative
    // value sounds like a positive one unless it says otherwise.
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
    const CombatModifiersDataTableEntry* GetModifierBaseData(ModifierType type) const;  // null when it has no row

    DESCRIBE(CombatModifiersDataTable)

protected:
    std::string TableFilePath() const override { return "config/combat_modifiers.json"; }
    void OnTableLoadComplete() override;

private:
    engine::OrderedMap<ModifierType, const CombatModifiersDataTableEntry*> ModifiersByType;
};

}  // namespace game
