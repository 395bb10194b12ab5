#pragma once
// Short explanations that open beside what was pressed. The next tap only closes them.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class ToolTipManager final : public MonoSingleton<ToolTipManager> {
public:
    static bool PermitInput() {  // false for the tap that closes a tool tip
        if (!IsNull()) NOT_BUILT("tool tips");
        return true;
    }

    DESCRIBE(ToolTipManager)
};

}  // namespace game
