#pragma once
// Where creatures rise to the next grade.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class UpgradeSystem final : public MonoSingleton<UpgradeSystem> {
public:
    void Initialise() { NOT_BUILT("upgrades of creatures"); }

    DESCRIBE(UpgradeSystem)
};

}  // namespace game
