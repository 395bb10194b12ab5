#pragma once
// The back button, Escape on a desk: it closes what was opened last.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class SystemButtonEventHandlerStack final : public MonoSingleton<SystemButtonEventHandlerStack> {
public:
    bool SystemButtonEnabled = false;  // from the end of the first loading screen on

    DESCRIBE(SystemButtonEventHandlerStack)
};

}  // namespace game
