#include "data/layer/data_layer.h"

#include "meta/faction_data.h"

namespace game {

SYSTEM(DataLayer)

DataLayer::DataLayer() : FactionData(std::make_shared<game::FactionData>()) {}

}  // namespace game
