/*
 * Runs the panels of a menu and the entries on them, which steer each other. A press on an entry
 * activates and expands its submenu, and MenuOpenedEvent makes the parent panel close the submenu
 * that was open before and remember the new one. A fold ends in MenuClosedEvent, which the entry
 * answers with an instant Close() that resets the height and deactivates the panel. Unfolding and
 * folding are routines that both set the height, so each start stops the other first.
 */
#include "ui/menus/cascading_menu.h"

#include "engine/base/number.h"

using engine::Routine;

namespace game {

REGISTER(CascadingMenu)
REGISTER(CascadingMenuButton)

// ---- A panel ----

void CascadingMenu::SetAnimationTimes(float expand, float collapse, float buttonAnimation) {
    ExpandAnimationDuration = expand;
    CollapseAnimationDuration = collapse;
    ButtonShowAnimationTime = buttonAnimation;
}

// Needs the complete MenuButtonList. Until it has run, ButtonComponent is null and SetActive()
// changes only the animator.
void CascadingMenu::InitialiseButtons() {
    for (const auto& entry : MenuButtonList) entry->ButtonComponent = entry->Get<engine::Button>();
}

void CascadingMenu::RegisterMenuButton(CascadingMenuButton* newButton) {
    MenuButtonList.emplace_back(newButton);
    if (!newButton->IsTerminalButton) newButton->MenuOpenedEvent.Add(this, &CascadingMenu::HandleSubMenuOpened);
}

void CascadingMenu::HandleSubMenuOpened(CascadingMenuButton* sender) {
    // The earlier submenu vanishes without folding. An event from the same entry must not close
    // the submenu that it has just expanded.
    if (OpenSubMenuButton && OpenSubMenuButton != sender) OpenSubMenuButton->CloseSubMenu(true);
    OpenSubMenuButton = sender;
}

void CascadingMenu::Expand() {
    SetMaskEnabled(true);
    SetMenuFocused(true);
    MenuOpenedEvent.Raise();
    for (const auto& entry : MenuButtonList) {
        entry->CloseSubMenu(true);
        entry->SetActive(true, true);
    }
    OpenSubMenuButton = nullptr;
    // A fold that went on would end in MenuClosedEvent and hide the panel while it unfolds.
    CollapseCoroutine.Stop();
    ExpandCoroutine.Stop();
    ExpandCoroutine = Start(Unfold());
    PlayButtonAnimation();
}

void CascadingMenu::Stretch(int from, int to, float way) {
    Get<engine::RectTransform>()->SetSize(engine::Axis::Vertical,
                                          float(engine::ToInt(engine::Lerp(float(from), float(to), way))));
}

Routine CascadingMenu::Unfold() {
    Stretch(CollapsedHeight, ExpandedlHeight, 0);
    for (float remaining = ExpandAnimationDuration; remaining > 0;) {
        co_await engine::NextFrame();
        remaining -= engine::Clock::Delta();
        Stretch(CollapsedHeight, ExpandedlHeight, 1 - remaining / ExpandAnimationDuration);
    }
    // The panels of submenus lie below the entries, so the mask would clip them too if it stayed
    // on.
    SetMaskEnabled(false);
    IsOpen = true;
}

void CascadingMenu::Collapse() {
    ButtonAnimationCoroutine.Stop();
    for (const auto& entry : MenuButtonList)
        entry->SetAnimState(CascadingMenuButton::AnimationState::AnimStateDisabled);
    SetMaskEnabled(true);
    // Otherwise Unfold() would go on and set IsOpen in a closing menu.
    ExpandCoroutine.Stop();
    CollapseCoroutine.Stop();
    CollapseCoroutine = Start(Fold());
}

Routine CascadingMenu::Fold() {
    // The current height, not ExpandedlHeight, because Collapse() can interrupt Unfold() halfway.
    const int from = engine::ToInt(Get<engine::RectTransform>()->Size().y);
    for (float remaining = CollapseAnimationDuration; remaining > 0;) {
        co_await engine::NextFrame();
        remaining -= engine::Clock::Delta();
        Stretch(from, CollapsedHeight, 1 - remaining / CollapseAnimationDuration);
    }
    SetMaskEnabled(false);
    MenuClosedEvent.Raise();  // a listener hides the panel
}

void CascadingMenu::Close(bool closeInstant) {
    IsOpen = false;
    // A panel that is hidden, by itself or through a parent, takes the instant way even if a fold
    // was asked for.
    if (!closeInstant && GetObject()->ActiveInHierarchy()) return Collapse();
    Stretch(CollapsedHeight, CollapsedHeight, 1);
    GetObject()->SetActive(false);
}

void CascadingMenu::CloseSubMenu() {
    if (!OpenSubMenuButton || !OpenSubMenuButton->SubMenu || !OpenSubMenuButton->SubMenu->GetObject()->ActiveSelf())
        return;
    CascadingMenuButton* opened = OpenSubMenuButton;
    OpenSubMenuButton = nullptr;
    SetMenuFocused(true);
    opened->CloseSubMenu(false);
}

void CascadingMenu::SetMenuFocused(bool hasFocus) {
    has_focus_ = hasFocus;
    // Without focus, only the entry of the open submenu stays interactable, so that another press
    // can close it.
    for (const auto& entry : MenuButtonList) entry->SetActive(hasFocus, entry == OpenSubMenuButton);
}

void CascadingMenu::SetMaskEnabled(bool enabled) {
    if (auto* mask = Get<engine::Mask>()) mask->SetEnabled(enabled);
}

void CascadingMenu::PlayButtonAnimation() {
    ButtonAnimationCoroutine.Stop();
    ButtonAnimationCoroutine = Start(ShowButtons());
}

// Starts the entries' animations at even intervals. After an entry without an animator, the next one starts a frame
// later.
Routine CascadingMenu::ShowButtons() {
    // With 4 entries and 0.3 seconds, step is 0.25 and the entries start after about 0, 0.075,
    // 0.15 and 0.225 seconds. The minimum of 1 avoids a division by zero in an empty menu.
    const float step = 1 / float(std::max<size_t>(MenuButtonList.size(), 1));
    float remaining = ButtonShowAnimationTime, next = 0;
    for (size_t shown = 0; remaining > 0;) {
        co_await engine::NextFrame();
        remaining -= engine::Clock::Delta();
        const float way = 1 - remaining / ButtonShowAnimationTime;
        while (shown < MenuButtonList.size() && next < way) {
            if (!MenuButtonList[shown++]->SetAnimState(CascadingMenuButton::AnimationState::AnimStateEnabled)) break;
            next += step;
        }
    }
}

// ---- An entry ----

bool CascadingMenuButton::Initialise(CascadingMenu* rootMenu, CascadingMenu* parentMenu, bool isTerminalButton) {
    RootMenu = rootMenu;
    ParentMenu = parentMenu;
    IsTerminalButton = isTerminalButton;
    HasStateChage = Get<StateChanger>();
    AnimatorComponent = Get<engine::Animator>();
    return true;
}

void CascadingMenuButton::SetChildMenu(CascadingMenu* subMenu) {
    SubMenu = subMenu;
    subMenu->MenuClosedEvent.Add(this, &CascadingMenuButton::HandleChildMenuClosed);
}

void CascadingMenuButton::CloseSubMenu(bool CloseInstant) {
    if (SubMenu) SubMenu->Close(CloseInstant);
}

void CascadingMenuButton::HandleButtonPress() {
    if (!SubMenu) return;
    // IsOpen is false during unfolding and folding, so a press then starts the unfolding again
    // from CollapsedHeight.
    if (SubMenu->IsOpen) {
        if (ParentMenu) return ParentMenu->CloseSubMenu();
        return SubMenu->Close(false);
    }
    SubMenu->GetObject()->SetActive(true);
    SubMenu->Expand();
    // Raised before the parent loses the focus: its handler sets OpenSubMenuButton, by which
    // SetMenuFocused() finds the entry that stays interactable.
    MenuOpenedEvent.Raise(this);
    if (ParentMenu) ParentMenu->SetMenuFocused(false);
}

void CascadingMenuButton::SetActive(bool isActive, bool isInteractable) {
    // The entry of an open submenu gets (false, true): it looks inactive but can be pressed.
    if (ButtonComponent) ButtonComponent->SetInteractable(isActive || isInteractable);
    if (!AnimatorComponent) return;
    AnimatorComponent->SetBool("Inactive", !isActive);
    AnimatorComponent->SetBool("Active", isActive);
}

bool CascadingMenuButton::SetAnimState(AnimationState animState) {
    static constexpr const char* kFlags[] = {"PlayEnter", "PlayExit", "Active", "Inactive"};
    if (!AnimatorComponent) return false;
    if (size_t(animState) >= std::size(kFlags)) return true;
    // Relies on the order of AnimationState, where opposites are neighbours: for
    // AnimStateDisabled, 1 ^ 1 = 0 clears PlayEnter, then PlayExit is set.
    AnimatorComponent->SetBool(kFlags[size_t(animState) ^ 1], false);  // the opposite flag
    AnimatorComponent->SetBool(kFlags[size_t(animState)], true);
    return true;
}

// One tap can reach both this method and HandleButtonPress(). The check of IsOpening() keeps a
// submenu that the same tap has just opened from being closed here.
void CascadingMenuButton::OnClick(const engine::PointerEventData& event) {
    if (!ParentMenu) return;
    if (ParentMenu->HasFocus() && IsTerminalButton && GetObject()->ActiveInHierarchy())
        RootMenu->Start(CloseRoot(RootMenu, HasStateChage));
    else if (!SubMenu || !SubMenu->IsOpening())
        ParentMenu->CloseSubMenu();
}

// Waits a frame, so that the button's own action runs first.
Routine CascadingMenuButton::CloseRoot(engine::Ref<CascadingMenu> root, bool instantly) {
    co_await engine::NextFrame();
    root->Close(instantly);
}

}  // namespace game
