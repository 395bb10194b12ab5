#include "map/worldmap/world_map_view.h"

namespace game {

SYSTEM(WorldMapView)

}  // namespace game
