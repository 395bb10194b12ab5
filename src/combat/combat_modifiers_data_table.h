#pragma once
// What can change the course of a battle, and how it adds up.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class CombatModifiersDataTable final : public MonoSingleton<CombatModifiersDataTable> {
public:
    void LoadTableAsync() { NOT_BUILT("the modifiers of battles"); }

    DESCRIBE(CombatModifiersDataTable)
};

}  // namespace game
