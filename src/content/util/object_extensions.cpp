/*
 * Applies a change to a scene object and what lies below it, either through the engine or
 * component by component. SnapTo() scrolls by moving the content of the list, not the target.
 */
#include "content/util/object_extensions.h"

#include "content/localisation/text_localiser.h"
#include "engine/physics/rigid_body.h"
#include "engine/ui/layout.h"

namespace game::ExtensionMethods {

void SetLayerRecursively(engine::Object* object, int layer) {
    if (object) object->SetLayer(layer, true);
}

void Freeze2DRotationRecursively(engine::Object* object, bool freeze) {
    if (!object) return;
    for (engine::RigidBody2D* body : object->GetAllInChildren<engine::RigidBody2D>()) body->SetFreezesRotation(freeze);
}

void LocaliseAllTexts(const engine::Object* object) {
    for (TextLocaliser* localiser : object->GetAllInChildren<TextLocaliser>(true)) localiser->InitFromCode();
}

void SnapTo(engine::ScrollView* scrollRect, const engine::RectTransform* target, engine::Vec2 offset) {
    engine::RectTransform* content = scrollRect->Content().Get();
    if (!content) return;
    // The positions below are read from the scene, so pending layout changes have to be applied
    // first.
    engine::Layout::Update();
    const engine::Matrix to_list = scrollRect->GetObject()->WorldMatrix().Inverse();
    const auto place = [&](const engine::RectTransform* rect) {
        return (to_list * rect->GetObject()->Position()).XY();
    };
    // Both places are in the list's own space. With the content at x = 100 and the target at x =
    // 400, the content goes to -300, plus the offset.
    engine::Vec2 position = place(content) - place(target) + offset;
    if (scrollRect->Horizontal()) {
        position.y = content->AnchoredPosition().y;
    } else if (scrollRect->Vertical()) {
        position.x = content->AnchoredPosition().x;
    }
    content->SetAnchoredPosition(position);
}

}  // namespace game::ExtensionMethods
