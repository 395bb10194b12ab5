// Moved.
#include "battle/select/battle_select_view.h"
