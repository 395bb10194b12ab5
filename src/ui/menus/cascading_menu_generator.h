#pragma once
// Creates a menu that folds out of a button, from the button's child buttons. See cascading_menu.h.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "ui/menus/cascading_menu.h"

namespace game {

class CascadingMenuGenerator final : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    // How the panel of a submenu is aligned with its entry.
    enum class VerticalAnchoringType { AnchorTop, AnchorCentre, AnchorBottom };

    engine::Ref<engine::Object> BaseMenuButton;  // the button that opens the menu
    engine::Ref<CascadingMenu> BaseMenu;         // the first panel of the menu, created in OnStart()

    void GenerateMenu(engine::Object* targetObject, bool IsBase);
    void HandleButtonPress();
    void HandleBaseMenuClosed();
    void SetMenuButtonHidden(bool hidden);
    void ForceClose(bool instantClose);
    void HandleFingerDown();  // called for a touch beside the menu

    void OnStart() override;
    void OnDisable() override { CloseAtOnce(); }
    void OnExitState(State::All, State::Type nextState) override { CloseAtOnce(); }

    DESCRIBE(CascadingMenuGenerator, base(engine::Component),
             fields(BaseMenuButton, MenuPrefab, Blocker, AnchoringType, VerticalPadding, HorizontalPadding,
                    ButtonSpacing, HorizontalOffset, ExpandAnimationDuration, CollapseAnimationDuration,
                    ButtonShowAnimationTime),
             optional(MenuBackground, DebugItems), method(HandleFingerDown))

private:
    void CloseAtOnce();  // an open menu would take the taps of the next screen
    CascadingMenu* MakePanel(engine::Object* target, bool is_base);
    void PlacePanel(engine::RectTransform& panel, bool is_base) const;
    void LayOut(CascadingMenu& panel, const std::vector<engine::Object*>& entries) const;

    engine::Ref<CascadingMenu> MenuPrefab;
    engine::Ref<engine::Object> Blocker;  // takes the taps beside the open menu
    engine::Ref<engine::Image> ButtonImageComponent, MenuBackground;
    VerticalAnchoringType AnchoringType = VerticalAnchoringType::AnchorTop;
    int VerticalPadding = 14, HorizontalPadding = 14, ButtonSpacing = 10, HorizontalOffset = 10;
    float ExpandAnimationDuration = 0.2f, CollapseAnimationDuration = 0.2f, ButtonShowAnimationTime = 0.3f;
    std::vector<engine::Ref<engine::Object>> DebugItems;  // placeholders in the scene; destroyed at the start
    std::vector<CascadingMenu*> MenuList;                 // only used while the menu is created
};
DESCRIBE_ENUM(CascadingMenuGenerator::VerticalAnchoringType, AnchorTop, AnchorCentre, AnchorBottom)

}  // namespace game
