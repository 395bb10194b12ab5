#pragma once
// Highlights an object that the player should tap: raises it above the veil of a dialogue, in a pulsing ring. Some
// objects have a highlight of their own as a child (HighlightComponent); others get this one on demand.

#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"

namespace game {

class Spotlight final : public engine::Component {
public:
    // Switches the highlights of an object on or off. A UI element without any gets a Spotlight.
    static void Highlight(engine::Object* object, bool on);

    void OnEnable() override;
    void Update() override;
    void OnDisable() override;

    DESCRIBE(Spotlight, base(Component))

private:
    void TakeShapeOf(const engine::Object& target);

    engine::Ref<engine::Canvas> raised_;  // draws the highlighted object above the rest
};

}  // namespace game
