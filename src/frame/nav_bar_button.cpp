/*
 * Redraws a button of the bottom bar at each screen change, so that it looks highlighted while the
 * name of the current screen equals its State.
 */
#include "frame/nav_bar_button.h"

#include "navigation/state_manager.h"

namespace game {

REGISTER(NavBarButton)

void NavBarButton::OnListenerAwake() {
    if (Image) InitialLocalPosition = Image->GetRect()->AnchoredPosition();
}

bool NavBarButton::IsCurrent() const {
    return StateManager::CurrentState().Name() == State;
}

void NavBarButton::OnEnterState(State::All, State::Type previousState) {
    const bool current = IsCurrent();
    if (Label) Label->GetObject()->SetActive(current || State == "Invalid");
    if (BGImage) BGImage->SetSprite(current ? ActiveBG : InactiveBG);
    if (Image) {
        if (ActiveIcon) Image->SetSprite(current ? ActiveIcon : DefaultIcon);
        // Starts from the position stored in OnListenerAwake(), not from the current one, so the
        // offset doesn't add up over several screen changes.
        Image->GetRect()->SetAnchoredPosition(InitialLocalPosition + engine::Vec2{0, current ? ImageYOffset : 0});
    }
    if (Layout) Layout->SetFlexibleWidth(current ? LayoutWidthExpanded : 1);
}

void NavBarButton::ActivateAnimation() {
    if (AnimatorComponent && IsCurrent()) AnimatorComponent->Trigger("ButtonPressed");
}

}  // namespace game
