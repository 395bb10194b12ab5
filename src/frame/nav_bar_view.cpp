/*
 * Decides which bars surround the current screen and which buttons the bottom one holds. Entering
 * a screen picks its buttons, switches the back bar and ends in PlaceBars(), where the wishes of
 * screens, a running dialogue and the components that need the currencies come together.
 * PlaceBars() compares the outcome with what it showed last, slides the bars that differ and
 * raises RoomChanged, upon which RoomForNavBar elements measure the bar again. A change to one of
 * these inputs has no visible effect until PlaceBars() runs.
 */
#include "frame/nav_bar_view.h"

#include <algorithm>

#include "battle/select/battle_select_view.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/rules/feature_controller.h"
#include "engine/anim/motion.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "frame/inventory/inventory_view.h"
#include "frame/landing/landing_view.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"
#include "notify/message_system.h"
#include "online/server_wait.h"
#include "shop/bundle_info.h"
#include "shop/shop_content.h"
#include "shop/shop_user_interface.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/hud/manastone_bar.h"
#include "ui/menus/cascading_menu.h"
#include "ui/zx_audio_manager.h"

using engine::Motion::Entrance;

namespace game {

SYSTEM(NavBarView)
REGISTER(RoomForNavBar)

namespace {

constexpr Entrance kFromTop{.from = {0, 190}, .seconds = 0.3f, .real_time = true};
constexpr Entrance kFromBelow{.from = {0, -220}, .seconds = 0.3f, .real_time = true};

// Slides a bar in or out.
void SlideBar(const engine::Ref<engine::RectTransform>& bar, bool shown, bool was_shown, const Entrance& way) {
    // PlaceBars() runs on many occasions. Without this test, a bar already in view would arrive
    // again each time.
    if (!bar || shown == was_shown) return;
    if (shown)
        engine::Motion::Arrive(bar, way);
    else
        engine::Motion::Leave(bar, way);
}

float HeightOf(const engine::Ref<engine::RectTransform>& bar) {
    return bar ? bar->SizeDelta().y : 0;
}

// Returns whether the scene has the screen. Otherwise, no button may lead to it.
bool IsScreenLoaded(State::Type state) {
    return StateManager::Instance()->GetRoot(state);
}

bool NeverHidesBars(const std::string& dialogue) {
    return engine::Contains(dialogue, "Tutorial_Login") || engine::Contains(dialogue, "tutorial_arena_with_monsters");
}

}  // namespace

void NavBarView::OnAwake() {
    SetShown(FlyoutObject, false);
    SetShown(MenuList, false);
    if (NavBackBarTransform) NavBackBarTransform->GetObject()->SetActive(false);
    DialogueSystem* dialogues = DialogueSystem::Instance();
    dialogues->DialogueStartedEvent.Add(this, &NavBarView::HandleDialogueStarted);
    dialogues->DialogueCompleteEvent.Add(this, &NavBarView::HandleDialogueComplete);
    // has_buttons_ is still false here while nav_bar_shown_ starts as true, so this sends the
    // bottom bar away until a screen brings buttons.
    PlaceBars();
}

// ---- Called by screens ----

void NavBarView::ShowTopBar(bool show) {
    top_bar_wanted_ = TopBarActive = show;
    PlaceBars();
    if (!show) return;
    for (const auto& activator : {SoftCurrencyFeatureActivator, HardCurrencyFeatureActivator, KeysFeatureActivator})
        if (activator) activator->ForceFeatureCheck();
}

void NavBarView::ShowNavBar(bool show) {
    // Stored even if the screen has no buttons, so the wish still counts when a later screen has
    // some.
    nav_bar_wanted_ = show;
    // A map node calls this when it has opened. By then, the player may be on a screen without buttons.
    NavBarActive = show && has_buttons_;
    PlaceBars();
}

void NavBarView::ShowBarsInDialogue(bool show) {
    // Must come first, or PlaceBars() would keep the bars hidden. HandleDialogueComplete() then
    // finds the flag unset and leaves everything as it is.
    in_dialogue_ = false;
    ShowTopBar(show);
    ShowNavBar(show);
}

void NavBarView::ShowBackBar(bool show) {
    SlideBar(NavBackBarTransform, show, std::exchange(back_bar_shown_, show), kFromBelow);
}

void NavBarView::EnableGenericCurrency(bool enable) {
    SetShown(GenericCorrencyObj, enable);
}

void NavBarView::CurrencyBarOverlayUI(bool isOverlay, const engine::Component* requester) {
    // Erasing before adding keeps a requester in the list at most once, so one release is enough
    // for a pop-up that asked in both Begin() and OnEnable(). While two components are listed, the
    // release of one leaves the bar untouchable.
    std::erase(untouchable_for_, requester);
    if (isOverlay) untouchable_for_.push_back(requester);
    if (TopBarCanvasGroup) TopBarCanvasGroup->SetInteractable(untouchable_for_.empty());
    ShowAboveAll(isOverlay, requester);
}

void NavBarView::ShowAboveAll(bool above_all, const engine::Component* requester) {
    std::erase(above_all_for_, requester);
    if (above_all) above_all_for_.push_back(requester);
    const bool is_above_all = !above_all_for_.empty();
    if (TopBarCanvas) {
        TopBarCanvas->SetSortingLayer(is_above_all ? "Foreground" : "Default");
        TopBarCanvas->SetSortingOrder(is_above_all ? 2 : 1);
    }
    // A non-empty list brings the bar in despite a dialogue, ShowTopBar(false) or a screen in
    // StatesWithoutTopBar, so it may have to slide now.
    PlaceBars();
}

float NavBarView::NavBarTopOffset() const {
    return TopBarActive ? HeightOf(TopBarRectTransform) : 0;
}
float NavBarView::NavBarBottomOffset() const {
    // NavBarActive is true from the start, but before the first screen opens, there are no buttons.
    return NavBarActive && has_buttons_ ? HeightOf(NavBarRectTransform) : 0;
}

void NavBarView::PlaceBars() {
    const bool has_top =
        top_bar_wanted_ && !in_dialogue_ && !engine::Contains(StatesWithoutTopBar, StateManager::CurrentState());
    const bool top = has_top || !above_all_for_.empty();
    const bool bottom = nav_bar_wanted_ && !in_dialogue_ && has_buttons_;
    // std::exchange() returns the old state and stores the new one, so SlideBar() gets both. For a
    // bar that goes from true to false, say when a dialogue starts, it starts the way out.
    SlideBar(TopBarRectTransform, top, std::exchange(top_bar_shown_, top), kFromTop);
    SlideBar(NavBarRectTransform, bottom, std::exchange(nav_bar_shown_, bottom), kFromBelow);
    // Raised even if no bar moves: during a dialogue, ShowNavBar() can change NavBarBottomOffset()
    // while the bar stays out of view.
    RoomChanged.Raise();
}

// ---- Screen changes ----

std::vector<NavBarButton*> NavBarView::ButtonsOf(State::Type state) const {
    std::vector<NavBarButton*> buttons;
    // A player who comes from the battle selection to change their team only gets a back button, which leads there.
    if (state == State::MonsterCollection() && StateManager::PreviousState() == State::BattleSelect()) return buttons;
    const auto order = std::ranges::find(ButtonOrderByState, state.Name(), &StateOrderInfo::State);
    if (order == ButtonOrderByState.end()) return buttons;
    const UserData* player = DataLayer::Instance()->UserGameData.get();
    for (const StateInfo& wanted : order->ButtonsToShow) {
        // Takes the first unlocked button with this State, so if several share one, RequiredUnlock
        // decides which of them appears. A locked or missing button is left out.
        const auto button = std::ranges::find_if(Buttons, [&](const engine::Ref<NavBarButton>& candidate) {
            return candidate && candidate->State == wanted.State &&
                   FeatureController::IsFeatureUnlocked(candidate->RequiredUnlock, player);
        });
        const State::Type leads_to = State::Type::Find(wanted.State);
        // A button whose State names no screen passes too; one that names a screen needs it in the
        // scene.
        if (button != Buttons.end() && (!leads_to || IsScreenLoaded(leads_to))) buttons.push_back(*button);
    }
    return buttons;
}

void NavBarView::OnEnterState(State::All, State::Type previousState) {
    const State::Type state = StateManager::CurrentState();
    for (const engine::Ref<NavBarButton>& button : Buttons)
        if (button) button->GetObject()->SetActive(false);
    const std::vector<NavBarButton*> shown = ButtonsOf(state);
    for (NavBarButton* button : shown) {
        button->GetObject()->SetActive(true);
        button->ActivateAnimation();
        // Moves each button behind the ones placed before it, so the bar follows ButtonsToShow and
        // not the order in the scene.
        button->GetObject()->SetSiblingIndex(int(Buttons.size()));
    }
    has_buttons_ = NavBarActive = !shown.empty();
    const bool is_listed = engine::Contains(ButtonOrderByState, state.Name(), &StateOrderInfo::State);
    // For example, a listed MonsterCollection entered from BattleSelect has no buttons, so the
    // back bar takes their place.
    ShowBackBar(is_listed && !has_buttons_);  // screens that aren't listed have their own back button, or none
    for (const engine::Ref<engine::Object>& shortcut : ShopShortcuts)
        SetShown(shortcut, FeatureController::IsPlaceOpen(State::Shop()));
    SetShown(ScrollBG, false);
    PlaceBars();
}

void NavBarView::OnExitState(State::All, State::Type nextState) {
    SetShown(ScrollBG, false);
    SetShown(MenuList, false);
}

// ---- Called by the buttons ----

void NavBarView::Go(State::Type state) {
    StateManager::ChangeState(state);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
}

void NavBarView::ToMap() {
    if (!StateManager::IsState<State::Map>() || MessageSystem::Instance()->MenuContent) return Go(State::Map());
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
    MapManager::Instance()->TravelToUnlockedNode();
}

void NavBarView::ToMonsterCollection() {
    Go(State::MonsterCollection());
}
void NavBarView::ToHub() {
    Go(State::Hub());
}
void NavBarView::ToShop() {
    Go(State::Shop());
}
void NavBarView::ToGacha() {
    Go(State::Gacha());
}
void NavBarView::ToIncubator() {
    Go(State::Incubation());
}
void NavBarView::ToConversion() {
    Go(State::Conversion());
}
void NavBarView::ToQuest() {
    Go(State::Quest());
}
void NavBarView::ToBooster() {
    Go(State::BoosterCollection());
}
void NavBarView::ToWorldMap() {
    Go(State::WorldMap());
}

void NavBarView::ToMenuList() {
    SetShown(MenuList, MenuList && !MenuList->ActiveSelf());
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
}
void NavBarView::HideMenuList() {
    SetShown(MenuList, false);
}
void NavBarView::ShowInfoPopup() {
    LandingView::Instance()->ShowPopup();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
}
void NavBarView::ToMessageMenu() {
    MessageSystem::Instance()->Show();
}
void NavBarView::ToInventory() {
    InventoryView::Instance()->Show();
}

void NavBarView::TapSoftCurrency() {
    GoToSection(ShopSection::SoftCurrency);
}
void NavBarView::TapHardCurrency() {
    GoToSection(ShopSection::HardCurrency);
}
void NavBarView::TapKeys() {
    GoToSection(ShopSection::Keys);
}
void NavBarView::TapFactionToken() {
    StateManager::ChangeState<State::Conversion>();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void NavBarView::GoToSection(ShopSection section) {
    if (!FeatureController::IsPlaceOpen(State::Shop())) return;
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    if (!StateManager::IsState<State::Shop>()) {
        // Has to be set before ChangeState() below, so that the section is known when the shop
        // opens. In the open shop, nothing is queued and the content moves there directly.
        shop.QueuedShopSection = section;
    } else if (ShopContent* content = shop.ContentComponent) {
        shop.ShowGachaDropRates(false);
        if (content->BundleInfo) content->BundleInfo->Hide();
        content->GoToSection(section);
    }
    StateManager::ChangeState<State::Shop>();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void NavBarView::Quickplay() {
    if (BattleSelectView::Instance()->CanQuickBattle())
        BattleSelectView::Instance()->QuickBattleSelect(-1);
    else
        Start(PlayWhenPossible());
}

engine::Routine NavBarView::PlayWhenPossible() {
    ServerWait::Show();
    // Suspends this routine until a battle is possible, then makes the same selection as the
    // direct path in Quickplay().
    co_await engine::Until([] { return BattleSelectView::Instance()->CanQuickBattle(); });
    ServerWait::Hide();
    BattleSelectView::Instance()->QuickBattleSelect(-1);
}

// ---- Dialogues hide the bars ----

void NavBarView::HandleDialogueStarted(const DialogueCompleteArgs& args) {
    if (NeverHidesBars(args.DialogueID)) return;
    in_dialogue_ = true;
    PlaceBars();
}

void NavBarView::HandleDialogueComplete(const DialogueCompleteArgs& args) {
    // Does nothing if the dialogue never set the flag or ShowBarsInDialogue() has cleared it.
    // Otherwise, the bars return only as far as they are wanted: after
    // SetBarsAfterDialogue(false), the bottom one stays away.
    if (std::exchange(in_dialogue_, false)) PlaceBars();
}

// ---- RoomForNavBar ----

void RoomForNavBar::Awake() {
    bottom_ = GetRect()->OffsetMin().y;
    if (NavBarView* bars = NavBarView::Existing()) bars->RoomChanged.Add(this, &RoomForNavBar::TakeRoom);
}

void RoomForNavBar::OnEnable() {
    UiComponent::OnEnable();
    // RoomChanged may last have been raised before this element subscribed, so it measures again
    // whenever it is enabled.
    TakeRoom();
}

void RoomForNavBar::TakeRoom() {
    const NavBarView* bars = NavBarView::Existing();
    // Adds to the offset stored in Awake(), not to the current one, or the gap would grow at every
    // call. With a bottom_ of 20 and a bar of 150 units, the offset becomes 170, and 20 again when
    // the bar goes.
    GetRect()->SetOffsetMin({GetRect()->OffsetMin().x, bottom_ + (bars ? bars->NavBarBottomOffset() : 0)});
}

}  // namespace game
