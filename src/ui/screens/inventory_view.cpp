#include "ui/screens/inventory_view.h"

namespace game {

SYSTEM(InventoryView)

}  // namespace game
