/*
 * Lets an activator show or hide its object by its feature, leaving it alone until the player's
 * data is loaded.
 */
#include "ui/feature_components.h"

#include "data/layer/data_layer.h"

namespace game {

REGISTER(FeatureButton)
REGISTER(FeatureComponentActivator)

void FeatureComponentActivator::ForceFeatureCheck() {
    if (DataLayer::IsNull() || !DataLayer::UserDataInitialised) return;
    GetObject()->SetActive(FeatureController::IsFeatureUnlocked(Feature) != inverse);
}

}  // namespace game
