#pragma once
// A button of the bottom bar. It leads to a screen, and is highlighted while the player is there.

#include "core/base/listeners.h"
#include "data/rules/feature_controller.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"

namespace game {

class NavBarButton final : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    std::string State = "Invalid";  // the name of its screen; Invalid: none
    Feature RequiredUnlock = Feature::None;

    void ActivateAnimation();  // no-op unless the player is on its screen

    int StateListenerPriority(State::All) const override { return 1; }  // runs before NavBarView
    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(NavBarButton, base(engine::Component),
             fields(State, Label, RequiredUnlock, BGImage, Image, ImageYOffset, Layout, LayoutWidthExpanded, ActiveBG,
                    InactiveBG, ActiveIcon, DefaultIcon, AnimatorComponent))

private:
    void OnListenerAwake() override;
    bool IsCurrent() const;

    engine::Ref<engine::Text> Label;
    engine::Ref<engine::Image> BGImage, Image;
    float ImageYOffset = 0;  // units by which the icon is raised while the button is highlighted
    engine::Ref<engine::LayoutElement> Layout;
    float LayoutWidthExpanded = 1;  // relative width while the button is highlighted; the others have 1
    engine::Sprite ActiveBG, InactiveBG, ActiveIcon, DefaultIcon;
    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Vec2 InitialLocalPosition;
};

}  // namespace game
