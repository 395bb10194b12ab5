#include "content/tables/combat_modifiers_data_table.h"

namespace game {

SYSTEM(CombatModifiersDataTable)

void CombatModifiersDataTableEntry::ReadNames() {
    Type = engine::ParseEnum(TypeName, ModifierType::Invalid);
    StackType = engine::ParseEnum(StackTypeName, ModifierStackType::Highest);
    Phase = engine::ParseEnum(PhaseName, ModifierLifetimePhase::Invalid);
}

void CombatModifiersDataTable::OnTableLoadComplete() {
    ModifiersByType.Clear();
    for (const auto& [pid, entry] : Data)
        if (entry->Type != ModifierType::Invalid && !ModifiersByType.TryAdd(entry->Type, entry.get()))
            engine::LogError("The modifier " + entry->TypeName + " has two rows: the first one is used");
}

const CombatModifiersDataTableEntry* CombatModifiersDataTable::GetModifierBaseData(ModifierType type) const {
    const auto* entry = ModifiersByType.Find(type);
    return entry ? *entry : nullptr;
}

}  // namespace game
