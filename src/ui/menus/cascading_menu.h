#pragma once
// A menu that folds out of a button. Its entries can have submenus. A scene only nests the buttons;
// CascadingMenuGenerator creates the panels:
//
//   { "template": "frame/menu_entry", "name": "Letters", "Button.clicked": "/Bars.ToMessageMenu" }     an entry
//   { ..., "name": "More", "children": [ entries ] }                                      an entry with a submenu
//
// A tap on an entry without a submenu closes the whole menu. While a submenu is open, a tap on an entry behind it only
// closes the submenu.

#include <vector>

#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "navigation/state_components.h"

namespace game {

class CascadingMenuButton;

// The panel of a menu. It unfolds under its mask, and its entries appear one after another.
class CascadingMenu final : public engine::Component {
public:
    // Raised when the menu begins to open, and when it has folded up. Close(true) raises neither.
    engine::Event<> MenuOpenedEvent, MenuClosedEvent;

    int CollapsedHeight = 0, ExpandedlHeight = 0;
    std::vector<engine::Ref<CascadingMenuButton>> MenuButtonList;  // top to bottom
    engine::Ref<CascadingMenuButton> OpenSubMenuButton;            // the entry whose submenu is open
    bool IsOpen = false;                                           // fully open, and not closing
    bool HasFocus() const { return has_focus_; }                   // its entries can be pressed
    bool IsOpening() const { return bool(ExpandCoroutine); }

    void SetAnimationTimes(float expand, float collapse, float buttonAnimation);
    void InitialiseButtons();
    void RegisterMenuButton(CascadingMenuButton* newButton);
    void Expand();
    void Collapse();
    void Close(bool closeInstant);
    void CloseSubMenu();
    void SetMenuFocused(bool hasFocus);
    void SetMaskEnabled(bool enabled);
    void PlayButtonAnimation();
    void HandleSubMenuOpened(CascadingMenuButton* sender);

    DESCRIBE(CascadingMenu, base(engine::Component))

private:
    engine::Routine Unfold();
    engine::Routine Fold();
    engine::Routine ShowButtons();
    void Stretch(int from, int to, float way);

    float ExpandAnimationDuration = 0.2f, CollapseAnimationDuration = 0.2f, ButtonShowAnimationTime = 0.3f;
    engine::TaskHandle ExpandCoroutine, CollapseCoroutine, ButtonAnimationCoroutine;
    bool has_focus_ = false;
};

// An entry of a menu. CascadingMenuGenerator adds this component to its button.
class CascadingMenuButton final : public engine::Component, public engine::IClickHandler {
public:
    enum class AnimationState { AnimStateEnabled, AnimStateDisabled, AnimStateActive, AnimStateInactive };

    engine::Event<CascadingMenuButton*> MenuOpenedEvent;  // raised when its submenu opens

    bool Initialise(CascadingMenu* rootMenu, CascadingMenu* parentMenu, bool isTerminalButton);
    void SetChildMenu(CascadingMenu* subMenu);
    void CloseSubMenu(bool CloseInstant);
    void HandleButtonPress();  // opens or closes the submenu
    void SetActive(bool isActive, bool isInteractable);
    bool SetAnimState(AnimationState animState);  // returns false if there is no animator

    engine::Ref<CascadingMenu> RootMenu, ParentMenu, SubMenu;
    engine::Ref<engine::Button> ButtonComponent;
    engine::Ref<engine::Animator> AnimatorComponent;
    bool HasStateChage = false;  // the button leads to another screen
    bool IsTerminalButton = false;

    void OnClick(const engine::PointerEventData& event) override;

    DESCRIBE(CascadingMenuButton, base(engine::Component))

private:
    void HandleChildMenuClosed() { CloseSubMenu(true); }
    static engine::Routine CloseRoot(engine::Ref<CascadingMenu> root, bool instantly);
};

}  // namespace game
