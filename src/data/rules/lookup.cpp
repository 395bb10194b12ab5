/*
 * Reads the player's main record from the data layer, and answers null or 0 while there is none.
 */
#include "data/rules/lookup.h"

#include "data/layer/data_layer.h"

namespace game::UtilityMethods {

std::shared_ptr<UserData> User() {
    return DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserGameData;
}

unsigned ActiveSeasonalEvent() {
    const std::shared_ptr<UserData> user = User();
    return user ? unsigned(user->SeasonalEventData->ActiveSeasonalEvent) : 0;
}

}  // namespace game::UtilityMethods
