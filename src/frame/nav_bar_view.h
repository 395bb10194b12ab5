#pragma once
// The bars around every screen: what the player has, at the top; the ways to the other screens, at the bottom; and a
// way back where there are none. Which buttons stand on which screen is data: assets/templates/frame/bars.json.
//
//   NavBarView::Instance()->ShowNavBar(false);             a screen that needs the room
//   "RoomForNavBar": {}                                    a part of a screen that ends above the bar

#include "core/base/listeners.h"
#include "engine/core/event.h"
#include "engine/ui/canvas.h"
#include "frame/nav_bar_button.h"
#include "frame/system_button_event_handler_stack.h"
#include "navigation/state_components.h"
#include "ui/feature_components.h"

namespace game {

class CascadingMenu;
class ManastoneBar;
struct DialogueCompleteArgs;
enum class ShopSection;

class NavBarView final : public ListenerHandlerSingleton<NavBarView, IStateHandler<State::All>> {
public:
    // ---- For the screens ----
    void ShowTopBar(bool show);
    void ShowNavBar(bool show);
    void ShowBackBar(bool show);
    // Dialogues hide both. These say what is to be seen all the same, and what comes back in the end.
    void ShowBarsInDialogue(bool show);
    void SetBarsAfterDialogue(bool show) { top_bar_wanted_ = nav_bar_wanted_ = show; }
    void MakeWayForTalk();  // somebody will talk as soon as the curtain is open: they aren't seen for that moment
    bool IsHiddenByDialogue() const { return in_dialogue_; }
    void EnableGenericCurrency(bool enable);
    // The currencies above a pop-up, or whatever else is about money, also on a screen that doesn't show them, and until
    // nobody needs them any more. With the first they are only to be seen, not to be touched.
    void CurrencyBarOverlayUI(bool isOverlay, const engine::Component* whoNeedsIt = nullptr);
    void ShowAboveAll(bool above_all, const engine::Component* whoNeedsIt);

    // The room that they take; 0 while they are away.
    float NavBarTopOffset() const;
    float NavBarBottomOffset() const;
    engine::Event<> RoomChanged;
    bool TopBarActive = true, NavBarActive = true;
    bool NavBackBarActive() const { return back_bar_shown_; }

    // Where "back" leads. A screen can have a way back of its own, while it is open.
    engine::Ref<StateChanger> BackStateChanger, NavBarBackStateChanger;
    engine::Ref<SystemButtonEventsHandler> BackButtonHandler;

    // Filled by the screens that need them.
    engine::Ref<ManastoneBar> ManastoneCurrencyBar, WildManastoneCurrencyBar;
    engine::Ref<engine::Object> WildMonsterTokenCurrencyBar, GenericCorrencyObj;
    engine::Ref<engine::Object> ScrollBG;  // behind the bars, while the shop is scrolled

    // ---- Its buttons ----
    void ToMap();  // on the map: to the latest node
    void ToMonsterCollection();
    void ToHub();
    void ToShop();
    void ToGacha();
    void ToIncubator();
    void ToConversion();
    void ToQuest();
    void ToBooster();
    void ToWorldMap();
    void ToMenuList();
    void HideMenuList();
    void ShowInfoPopup();
    void ToMessageMenu();
    void ToInventory();
    void Quickplay();
    void TapSoftCurrency();
    void TapHardCurrency();
    void TapKeys();
    void TapFactionToken();

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;

    // Which buttons a screen has, in their order.
    struct StateInfo {
        std::string State;
        DESCRIBE(NavBarView::StateInfo, fields(State))
    };
    struct StateOrderInfo {
        std::string State;
        std::vector<StateInfo> ButtonsToShow;
        DESCRIBE(NavBarView::StateOrderInfo, fields(State, ButtonsToShow))
    };
    std::vector<engine::Ref<NavBarButton>> Buttons;
    std::vector<StateOrderInfo> ButtonOrderByState;
    std::vector<State::Type> StatesWithoutTopBar;

    DESCRIBE(NavBarView, base(engine::Component),
             fields(NavBarRectTransform, TopBarRectTransform, NavBackBarTransform, FlyoutObject, Flyout, MenuList,
                    ScrollBG, BackButtonHandler, BackStateChanger, NavBarBackStateChanger, SoftCurrencyFeatureActivator,
                    HardCurrencyFeatureActivator, KeysFeatureActivator, ManastoneCurrencyBar, WildManastoneCurrencyBar,
                    WildMonsterTokenCurrencyBar, GenericCorrencyObj, Buttons, ButtonOrderByState, StatesWithoutTopBar,
                    ShopShortcuts, TopBarCanvas, TopBarCanvasGroup),
             method(ToMap, ToMonsterCollection, ToHub, ToShop, ToGacha, ToIncubator, ToConversion, ToQuest, ToBooster,
                    ToWorldMap, ToMenuList, ShowInfoPopup, ToMessageMenu, ToInventory, Quickplay, TapSoftCurrency,
                    TapHardCurrency, TapKeys, TapFactionToken))

private:
    void OnAwake() override;
    void PlaceBars();
    std::vector<NavBarButton*> ButtonsOf(State::Type state) const;
    void Go(State::Type state);
    void GoToSection(ShopSection section);
    engine::Routine PlayWhenPossible();
    void HandleDialogueStarted(const DialogueCompleteArgs& args);
    void HandleDialogueComplete(const DialogueCompleteArgs& args);
    void HandleTutorialStarted(const std::string& tutorial);
    engine::Routine WaitForTalk();

    engine::Ref<engine::RectTransform> NavBarRectTransform, TopBarRectTransform, NavBackBarTransform;
    engine::Ref<engine::Object> FlyoutObject, MenuList;
    engine::Ref<CascadingMenu> Flyout;
    engine::Ref<FeatureComponentActivator> SoftCurrencyFeatureActivator, HardCurrencyFeatureActivator,
        KeysFeatureActivator;
    std::vector<engine::Ref<engine::Object>> ShopShortcuts;
    engine::Ref<engine::Canvas> TopBarCanvas;
    engine::Ref<engine::CanvasGroup> TopBarCanvasGroup;

    bool top_bar_wanted_ = true, nav_bar_wanted_ = true, has_buttons_ = false;
    bool top_bar_shown_ = true, nav_bar_shown_ = true, back_bar_shown_ = false;  // or on their way there
    bool in_dialogue_ = false;
    std::vector<const engine::Component*> above_all_for_, untouchable_for_;
};

// Ends above the bar at the bottom, as long as there is one.
class RoomForNavBar final : public engine::UiComponent {
public:
    void Awake() override;
    void OnEnable() override;

    DESCRIBE(RoomForNavBar, base(UiComponent))

private:
    void TakeRoom();
    float bottom_ = 0;  // where it ends without a bar
};

}  // namespace game
