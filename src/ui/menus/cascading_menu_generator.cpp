/*
 * Builds the menu once from the nested buttons of the scene, then opens and closes its first
 * panel. GenerateMenu() works from the top down: it makes a panel below a button, moves the child
 * buttons into it and calls itself for each of them. Later, a press on the base button shows the
 * blocker and expands the first panel; the end of its fold comes back through MenuClosedEvent and
 * restores the button. Submenus are left to the panels and entries.
 */
#include "ui/menus/cascading_menu_generator.h"

#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/scene/template.h"
#include "ui/zx_audio_manager.h"

using engine::Axis;
using engine::Object;
using engine::RectTransform;
using engine::Vec2;

namespace game {

REGISTER(CascadingMenuGenerator)

namespace {

int HeightOf(const Object& object) {
    return engine::ToInt(object.Get<RectTransform>()->Size().y);
}

// Returns a separate list, because LayOut() moves these children to another parent while it goes
// through them. Inactive children and those without a Button don't become entries.
std::vector<Object*> ButtonsBelow(const Object& target) {
    std::vector<Object*> buttons;
    for (Object* child : target.Children())
        if (child->ActiveSelf() && child->Get<engine::Button>()) buttons.push_back(child);
    return buttons;
}

}  // namespace

void CascadingMenuGenerator::OnStart() {
    auto* button = BaseMenuButton ? BaseMenuButton->Get<engine::Button>() : nullptr;
    if (!button)
        return engine::LogError(
            "Menu generator has no valid button reference set; Please set a reference to the Pop "
            "out menu's base button");
    for (const engine::Ref<Object>& item : std::exchange(DebugItems, {}))
        if (item) item->Destroy();

    ButtonImageComponent = BaseMenuButton->Get<engine::Image>();
    button->Clicked.Add(this, &CascadingMenuGenerator::HandleButtonPress);
    GenerateMenu(BaseMenuButton, true);
    // Only now are all entries registered. The exchange leaves MenuList empty.
    for (CascadingMenu* panel : std::exchange(MenuList, {})) panel->InitialiseButtons();
}

// ---- Creating the panels ----

void CascadingMenuGenerator::GenerateMenu(Object* targetObject, bool IsBase) {
    if (!targetObject) return;
    auto* button = targetObject->Get<engine::Button>();
    const std::vector<Object*> entries = ButtonsBelow(*targetObject);
    if (!button && entries.empty()) return;
    // LayOut() has already moved an entry into its panel, so its parent object is the panel that
    // it belongs to.
    auto* parent = targetObject->Parent() ? targetObject->Parent()->Get<CascadingMenu>() : nullptr;

    CascadingMenuButton* entry = nullptr;
    // A base button with children gets no entry component, since the generator's own
    // HandleButtonPress() serves it.
    if (button && (entries.empty() || !IsBase)) {
        entry = targetObject->Add<CascadingMenuButton>();
        entry->Initialise(BaseMenu, parent, entries.empty());
        if (parent) parent->RegisterMenuButton(entry);
    }
    if (entries.empty()) return;
    if (entry) button->Clicked.Add(entry, &CascadingMenuButton::HandleButtonPress);

    CascadingMenu* panel = MakePanel(targetObject, IsBase);
    if (!panel) return;
    if (entry) entry->SetChildMenu(panel);
    LayOut(*panel, entries);
    MenuList.push_back(panel);
    for (Object* below : entries) GenerateMenu(below, false);
    panel->GetObject()->SetActive(false);
}

CascadingMenu* CascadingMenuGenerator::MakePanel(Object* target, bool is_base) {
    CascadingMenu* panel = engine::Copy(MenuPrefab, target);
    // Without a copy the entry has no SubMenu, and its HandleButtonPress() does nothing.
    if (!panel) return nullptr;
    panel->GetObject()->SetActive(true);  // the template may be inactive, but entries only wake up in an active panel
    panel->SetAnimationTimes(ExpandAnimationDuration, CollapseAnimationDuration, ButtonShowAnimationTime);
    if (is_base) {
        // Set before the recursion reaches the entries, which get it as their RootMenu.
        BaseMenu = panel;
        panel->MenuClosedEvent.Add(this, &CascadingMenuGenerator::HandleBaseMenuClosed);
    }
    if (auto* rect = panel->Get<RectTransform>()) PlacePanel(*rect, is_base);
    panel->CollapsedHeight = HeightOf(*panel->GetObject());
    return panel;
}

void CascadingMenuGenerator::PlacePanel(RectTransform& panel, bool is_base) const {
    struct Place {
        Vec2 anchor, pivot, position;
    };
    // The first panel unfolds downwards at the button that opens it. The panel of a submenu lies over its entry,
    // shifted by HorizontalOffset.
    static constexpr Place kBase{{0.5f, 0}, {0.5f, 1}, {0.5f, 128}};
    // Indexed by VerticalAnchoringType, so the order must match. The pivot lies at the same height
    // as the anchor: with AnchorTop the panel grows downwards, with AnchorBottom upwards, with
    // AnchorCentre both ways.
    static constexpr Place kPlaces[] = {
        {{0.5f, 1}, {0.5f, 1}, {0, 1}}, {{0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0.5f}}, {{0.5f, 0}, {0.5f, 0}, {0, 0}}};
    const Place& place = is_base ? kBase : kPlaces[size_t(AnchoringType)];
    panel.GetObject()->SetLocalScale({1, 1, 1});
    panel.SetAnchors(place.anchor, place.anchor);
    panel.SetPivot(place.pivot);
    panel.SetAnchoredPosition(place.position);
    if (is_base) return;
    // With the default values, AnchorTop moves the panel up by 10 and AnchorBottom moves it down
    // by 14 + 10 = 24.
    const float up = AnchoringType == VerticalAnchoringType::AnchorTop      ? float(ButtonSpacing)
                     : AnchoringType == VerticalAnchoringType::AnchorBottom ? -float(VerticalPadding + ButtonSpacing)
                                                                            : 0;
    const engine::Vec3 local = panel.GetObject()->LocalPosition();
    panel.GetObject()->SetLocalPosition({float(HorizontalOffset), local.y + up});
}

// With the default values and two entries of height 40, the entries lie at -14 and -64, y ends at
// 114, and the open height is 114 - 10 + 14 = 118, without the gap after the last entry. The list
// must not be empty, which GenerateMenu() ensures.
void CascadingMenuGenerator::LayOut(CascadingMenu& panel, const std::vector<Object*>& entries) const {
    int y = VerticalPadding;
    float widest = 0;
    for (Object* entry : entries) {
        entry->SetParent(panel.GetObject());
        auto* rect = entry->Get<RectTransform>();
        entry->SetLocalScale({1, 1, 1});
        rect->SetAnchors({0.5f, 1}, {0.5f, 1});
        rect->SetPivot({0.5f, 1});
        rect->SetAnchoredPosition({0, float(-y)});
        y += HeightOf(*entry) + ButtonSpacing;
        widest = std::max(widest, rect->Size().x);
    }
    panel.Get<RectTransform>()->SetSize(Axis::Horizontal, widest + float(2 * HorizontalPadding));
    panel.ExpandedlHeight = y - ButtonSpacing + VerticalPadding;
}

// ---- Opening and closing ----

void CascadingMenuGenerator::HandleButtonPress() {
    if (!BaseMenu || BaseMenu->IsOpen) return;
    if (Blocker) Blocker->SetActive(true);
    // Has to come before Expand(), which starts its routines on the panel.
    BaseMenu->GetObject()->SetActive(true);
    SetMenuButtonHidden(true);
    BaseMenu->Expand();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void CascadingMenuGenerator::HandleBaseMenuClosed() {
    if (Blocker) Blocker->SetActive(false);
    BaseMenu->GetObject()->SetActive(false);
    SetMenuButtonHidden(false);
}

void CascadingMenuGenerator::CloseAtOnce() {
    if (!BaseMenu || !BaseMenu->GetObject()->ActiveSelf()) return;
    // An instant Close() raises no MenuClosedEvent, so the handler is called directly.
    BaseMenu->Close(true);
    HandleBaseMenuClosed();
}

// Switches only the images. The panels lie below the button's object and would disappear with it
// if that were deactivated.
void CascadingMenuGenerator::SetMenuButtonHidden(bool hidden) {
    if (ButtonImageComponent) ButtonImageComponent->SetEnabled(!hidden);
    if (MenuBackground) MenuBackground->SetEnabled(!hidden);
}

void CascadingMenuGenerator::ForceClose(bool instantClose) {
    if (!BaseMenu) return;
    BaseMenu->Close(instantClose);
    SetMenuButtonHidden(true);
}

void CascadingMenuGenerator::HandleFingerDown() {
    if (!BaseMenu || (!BaseMenu->IsOpen && !BaseMenu->IsOpening())) return;
    // Collapse() leaves IsOpen as it is, and HandleButtonPress() ignores a menu that counts as
    // open.
    BaseMenu->IsOpen = false;
    BaseMenu->Collapse();
}

}  // namespace game
