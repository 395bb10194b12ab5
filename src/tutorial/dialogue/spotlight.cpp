#include "tutorial/dialogue/spotlight.h"

#include "engine/scene/template.h"
#include "ui/controls/small_controls.h"

namespace game {

REGISTER(Spotlight)

void Spotlight::Highlight(engine::Object* object, bool on) {
    std::vector<HighlightComponent*> lights = object->GetAllInChildren<HighlightComponent>(true);
    if (lights.empty() && on && object->Get<engine::RectTransform>()) {
        engine::Copy(engine::Template::Load("dialogue/spotlight"), object);
        return;
    }
    for (const HighlightComponent* light : lights) light->GetObject()->SetActive(on);
}

void Spotlight::OnEnable() {
    ++lit_;
    engine::Object* target = GetObject()->Parent();
    if (!target || target->Get<engine::Canvas>()) return;
    raised_ = target->Add<engine::Canvas>();
    raised_->SetSortingLayer("Foreground");
    raised_->SetSortingOrder(-5);  // between the veil and pop-ups
    raised_->SetHasOwnOrder(true);
}

void Spotlight::OnDisable() {
    --lit_;
    if (raised_) raised_->Destroy();
}

}  // namespace game
