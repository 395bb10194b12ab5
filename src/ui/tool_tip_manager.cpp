#include "ui/tool_tip_manager.h"

namespace game {

SYSTEM(ToolTipManager)

}  // namespace game
