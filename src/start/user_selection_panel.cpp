#include "start/user_selection_panel.h"

namespace game {

REGISTER(UserSelectionPanel)

}  // namespace game
