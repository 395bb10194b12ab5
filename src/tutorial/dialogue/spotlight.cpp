#include "tutorial/dialogue/spotlight.h"

#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "monsters/view/monster_info_panel.h"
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

// Rounds the corners of the ring like those of the object.
void Spotlight::TakeShapeOf(const engine::Object& target) {
    constexpr float kMargin = 22;
    const auto* theirs = target.Get<engine::Image>();
    auto* own = Get<engine::Image>();
    const engine::Sprite::Picture* picture = theirs ? theirs->Sprite().Content() : nullptr;
    if (!picture || !picture->IsShape() || !own || !own->Sprite().Content()) return;
    engine::Shape ring = own->Sprite().Content()->shape;
    ring.radius = picture->shape.radius + kMargin;
    own->SetSprite(engine::Sprite::Of(ring));
}

void Spotlight::OnEnable() {
    engine::Object* target = GetObject()->Parent();
    if (target) TakeShapeOf(*target);
    if (!target || target->Get<engine::Canvas>()) return;
    raised_ = target->Add<engine::Canvas>();
    raised_->SetSortingLayer("Foreground");
    raised_->SetSortingOrder(-5);  // above the dialogue and its veil (-10), below pop-ups
    raised_->SetHasOwnOrder(true);
}

// The player can open the page of a highlighted creature before choosing it. The page must then cover the creature.
void Spotlight::Update() {
    const MonsterInfoPanel* page = GlobalMonsterInfo::Panel();
    if (raised_) raised_->SetHasOwnOrder(!page || !page->InfoShowing);
}

void Spotlight::OnDisable() {
    if (raised_) raised_->Destroy();
}

}  // namespace game
