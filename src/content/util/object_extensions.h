#pragma once
// Small functions for scene objects.

#include "engine/core/object.h"
#include "engine/ui/camera.h"
#include "engine/ui/scroll_view.h"

namespace game::ExtensionMethods {

// Sets the layer of the object and everything below it. Does nothing for null.
void SetLayerRecursively(engine::Object* object, int layer);
// Stops the rotation of all active bodies on and below the object, or allows it again. Does nothing for null.
void Freeze2DRotationRecursively(engine::Object* object, bool freeze);

// How many screen pixels a world unit covers at some distance from the camera, and the inverse.
inline float PixelsPerUnit(const engine::Camera& camera, float DistanceFromCamera) {
    return camera.PixelsPerUnit(DistanceFromCamera);
}
inline float WorldUnitsPerPixel(const engine::Camera& camera, float DistanceFromCamera) {
    return 1 / PixelsPerUnit(camera, DistanceFromCamera);
}

// Sets the text of every TextLocaliser on and below the object immediately, even of inactive ones. Otherwise they wait
// until they are active, and the game's texts are loaded.
void LocaliseAllTexts(const engine::Object* object);
inline void LocaliseAllTexts(const engine::Component* component) {
    LocaliseAllTexts(component->GetObject());
}

// Scrolls until the target is at the origin of the list, or at an offset from it. If the list scrolls in both
// directions, this only scrolls horizontally.
void SnapTo(engine::ScrollView* scrollRect, const engine::RectTransform* target, engine::Vec2 offset = {});

}  // namespace game::ExtensionMethods
