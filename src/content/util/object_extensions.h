#pragma once
// Small operations on scene objects.

#include "engine/core/object.h"
#include "engine/ui/camera.h"
#include "engine/ui/scroll_view.h"

namespace game::ExtensionMethods {

// Of the object and everything below it. No object: nothing happens.
void SetLayerRecursively(engine::Object* object, int layer);
// Whether the bodies of the object and of everything active below it may turn. No object: nothing happens.
void Freeze2DRotationRecursively(engine::Object* object, bool freeze);

// How many pixels of the screen a unit takes at some distance from the camera; and how large a pixel is there.
inline float PixelsPerUnit(const engine::Camera& camera, float DistanceFromCamera) {
    return camera.PixelsPerUnit(DistanceFromCamera);
}
inline float WorldUnitsPerPixel(const engine::Camera& camera, float DistanceFromCamera) {
    return 1 / PixelsPerUnit(camera, DistanceFromCamera);
}

// Localises all texts below it once, inactive ones too. For screens that have just been made.
void LocaliseAllTexts(const engine::Object* object);
inline void LocaliseAllTexts(const engine::Component* component) {
    LocaliseAllTexts(component->GetObject());
}

// Scrolls until the target stands at the list's origin, or at an offset from it. A list that scrolls both ways moves
// sideways only.
void SnapTo(engine::ScrollView* scrollRect, const engine::RectTransform* target, engine::Vec2 offset = {});

}  // namespace game::ExtensionMethods
