#pragma once
// The bars around the screens: the player's currencies at the top, and the buttons for other screens at the bottom, or
// a back button in their place. assets/templates/frame/bars.json defines which buttons each screen has.
//
//   NavBarView::Instance()->ShowNavBar(false);             for a screen that needs the room
//   "RoomForNavBar": {}                                    on a part of a screen that must end above the bar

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
    // ---- Called by screens ----
    void ShowTopBar(bool show);
    void ShowNavBar(bool show);
    void ShowBackBar(bool show);
    // Most dialogues hide both bars. ShowBarsInDialogue() shows or hides them at once, and also after the dialogue.
    // SetBarsAfterDialogue() only sets whether they come back when the dialogue ends.
    void ShowBarsInDialogue(bool show);
    void SetBarsAfterDialogue(bool show) { top_bar_wanted_ = nav_bar_wanted_ = show; }
    void EnableGenericCurrency(bool enable);
    // Shows the currencies above pop-ups, also on screens that hide them, until no component needs them any more.
    // CurrencyBarOverlayUI() also makes them ignore taps.
    void CurrencyBarOverlayUI(bool isOverlay, const engine::Component* requester = nullptr);
    void ShowAboveAll(bool above_all, const engine::Component* requester);

    // The height of each bar, in units; 0 if it is switched off or has no buttons. Dialogues and StatesWithoutTopBar
    // only hide a bar, and don't change this.
    float NavBarTopOffset() const;
    float NavBarBottomOffset() const;
    engine::Event<> RoomChanged;
    bool TopBarActive = true, NavBarActive = true;
    bool NavBackBarActive() const { return back_bar_shown_; }

    // Where the back button leads. A screen can change that while it is open.
    engine::Ref<StateChanger> BackStateChanger, NavBarBackStateChanger;
    engine::Ref<SystemButtonEventsHandler> BackButtonHandler;

    // More currencies, each of which may be null. The screens that need them show them.
    engine::Ref<ManastoneBar> ManastoneCurrencyBar, WildManastoneCurrencyBar;
    engine::Ref<engine::Object> WildMonsterTokenCurrencyBar, GenericCorrencyObj;
    engine::Ref<engine::Object> ScrollBG;  // shown while the market or the notice board is scrolled; may be null

    // ---- Called by the buttons ----
    void ToMap();  // on the map: closes the letters if they are open, or else goes to the player's next battle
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

    // The buttons of a screen, in their order.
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
             fields(NavBarRectTransform, TopBarRectTransform, NavBackBarTransform, BackButtonHandler, BackStateChanger,
                    NavBarBackStateChanger, Buttons, ButtonOrderByState, StatesWithoutTopBar, ShopShortcuts,
                    TopBarCanvas, TopBarCanvasGroup),
             optional(FlyoutObject, Flyout, MenuList, ScrollBG, SoftCurrencyFeatureActivator,
                      HardCurrencyFeatureActivator, KeysFeatureActivator, ManastoneCurrencyBar,
                      WildManastoneCurrencyBar, WildMonsterTokenCurrencyBar, GenericCorrencyObj),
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

    engine::Ref<engine::RectTransform> NavBarRectTransform, TopBarRectTransform, NavBackBarTransform;
    engine::Ref<engine::Object> FlyoutObject, MenuList;
    engine::Ref<CascadingMenu> Flyout;
    engine::Ref<FeatureComponentActivator> SoftCurrencyFeatureActivator, HardCurrencyFeatureActivator,
        KeysFeatureActivator;
    std::vector<engine::Ref<engine::Object>> ShopShortcuts;
    engine::Ref<engine::Canvas> TopBarCanvas;
    engine::Ref<engine::CanvasGroup> TopBarCanvasGroup;

    bool top_bar_wanted_ = true, nav_bar_wanted_ = true, has_buttons_ = false;
    // Whether each bar is in view, or sliding into view.
    bool top_bar_shown_ = true, nav_bar_shown_ = true, back_bar_shown_ = false;
    bool in_dialogue_ = false;
    std::vector<const engine::Component*> above_all_for_, untouchable_for_;
};

// Makes an element end above the bottom bar while there is one.
class RoomForNavBar final : public engine::UiComponent {
public:
    void Awake() override;
    void OnEnable() override;

    DESCRIBE(RoomForNavBar, base(UiComponent))

private:
    void TakeRoom();
    float bottom_ = 0;  // bottom offset of the element without the bar
};

}  // namespace game
