#pragma once
// The light around the one thing to press: that stands out before the veil of a conversation, in a pulsing ring.
// Objects can have a light of their own below them (HighlightComponent); all others get this one when they need it.

#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"

namespace game {

class Spotlight final : public engine::Component {
public:
    // Switches all lights of an object.
    static void Highlight(engine::Object* object, bool on);

    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

    DESCRIBE(Spotlight, base(Component))

private:
    void TakeShapeOf(const engine::Object& target);

    engine::Ref<engine::Canvas> raised_;  // what it lights up is drawn before the rest
};

}  // namespace game
