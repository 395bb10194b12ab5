/*
 * Builds the layer with an empty faction record, and calls `Instance()` when the wrappers aren't
 * there yet.
 */
#include "data/layer/data_layer.h"

#include "data/records/faction_data.h"

namespace game {

SYSTEM(DataLayer)

DataLayer::DataLayer() : FactionData(std::make_shared<game::FactionData>()) {}

DataTypeWrappers* DataTypeWrappers::GetOrCreate() {
    if (!Current()) DataLayer::Instance();
    return Current();
}

}  // namespace game
