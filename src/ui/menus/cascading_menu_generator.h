#pragma once
// Makes a menu that folds out of a button, from the buttons that hang below it: see cascading_menu.h.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "ui/menus/cascading_menu.h"

namespace game {

class CascadingMenuGenerator final : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    // Where a menu hangs on its entry.
    enum class VerticalAnchoringType { AnchorTop, AnchorCentre, AnchorBottom };

    engine::Ref<engine::Object> BaseMenuButton;  // the button that opens it all
    engine::Ref<CascadingMenu> BaseMenu;         // made from there

    void GenerateMenu(engine::Object* targetObject, bool IsBase);
    void HandleButtonPress();
    void HandleBaseMenuClosed();
    void SetMenuButtonHidden(bool hidden);
    void ForceClose(bool instantClose);
    void HandleFingerDown();  // beside it

    void OnStart() override;
    void OnDisable() override { CloseAtOnce(); }
    void OnExitState(State::All, State::Type nextState) override { CloseAtOnce(); }

    DESCRIBE(CascadingMenuGenerator, base(engine::Component),
             fields(BaseMenuButton, MenuPrefab, Blocker, MenuBackground, AnchoringType, VerticalPadding,
                    HorizontalPadding, ButtonSpacing, HorizontalOffset, ExpandAnimationDuration,
                    CollapseAnimationDuration, ButtonShowAnimationTime, DebugItems),
             method(HandleFingerDown))

private:
    void CloseAtOnce();  // left open, it would take the taps of the next screen
    CascadingMenu* MakePanel(engine::Object* target, bool is_base);
    void PlacePanel(engine::RectTransform& panel, bool is_base) const;
    void LayOut(CascadingMenu& panel, const std::vector<engine::Object*>& entries) const;

    engine::Ref<CascadingMenu> MenuPrefab;
    engine::Ref<engine::Object> Blocker;  // shown while the menu is open: takes the taps beside it
    engine::Ref<engine::Image> ButtonImageComponent, MenuBackground;
    VerticalAnchoringType AnchoringType = VerticalAnchoringType::AnchorTop;
    int VerticalPadding = 14, HorizontalPadding = 14, ButtonSpacing = 10, HorizontalOffset = 10;
    float ExpandAnimationDuration = 0.2f, CollapseAnimationDuration = 0.2f, ButtonShowAnimationTime = 0.3f;
    std::vector<engine::Ref<engine::Object>> DebugItems;  // of the editor; they go
    std::vector<CascadingMenu*> MenuList;                 // only while it is made
};
DESCRIBE_ENUM(CascadingMenuGenerator::VerticalAnchoringType, AnchorTop, AnchorCentre, AnchorBottom)

}  // namespace game
