#pragma once
// Small operations on scene objects.

#include "engine/core/object.h"
#include "engine/ui/scroll_view.h"

namespace game::ExtensionMethods {

// Of the object and everything below it. No object: nothing happens.
void SetLayerRecursively(engine::Object* object, int layer);

// Localises all texts below it once, inactive ones too. For screens that have just been made.
void LocaliseAllTexts(const engine::Object* object);
inline void LocaliseAllTexts(const engine::Component* component) {
    LocaliseAllTexts(component->GetObject());
}

// Scrolls until the target stands at the list's origin, or at an offset from it. A list that scrolls both ways moves
// sideways only.
void SnapTo(engine::ScrollView* scrollRect, const engine::RectTransform* target, engine::Vec2 offset = {});

}  // namespace game::ExtensionMethods
