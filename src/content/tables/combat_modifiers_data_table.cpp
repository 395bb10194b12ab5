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
            engine::LogError("Two rows for the modifier " + entry->TypeName + ": the first one counts");
}

const CombatModifiersDataTableEntry* CombatModifiersDataTable::GetModifierBaseData(ModifierType type) const {
    const auto* entry = ModifiersByType.Find(type);
    return entry ? *entry : nullptr;
}

}  // namespace game
