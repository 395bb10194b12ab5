#pragma once
// A pop-up that offers one bundle: because of what the player did, because of one of their creatures, or one last time
// after its offer has ended. PopUpHandler opens it.

#include "core/base/listeners.h"
#include "engine/ui/text.h"
#include "frame/system_button_event_handler_stack.h"
#include "navigation/state_handlers.h"

namespace game {

class BundleShopItem;
class ContentBundleData;
class ContentPAUConversionData;
class ContentPersonalizedBundleData;
class PersonalizedBundleShopItem;
struct TransactionEventArgs;

class BundleOfferPopup final : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    void Show(unsigned bundlePID, const ContentPAUConversionData* conversionData);
    void Show(const ContentBundleData& bundle, bool isLastChance);
    void Show(const ContentPersonalizedBundleData& bundle, bool isLastChance);

    // ---- Buttons ----
    void OnCancel();  // closes the pop-up, but asks first if it is the last chance
    void ConfrimCloseLastChance() { ResetAll(); }
    void CanceledCloseLastChance() { AskWhetherToClose(false); }
    void ResetAll();

    void OnEnterState(State::All, State::Type previousState) override { ResetAll(); }
    void OnExitState(State::All, State::Type nextState) override { ResetAll(); }

    DESCRIBE(BundleOfferPopup, base(engine::Component),
             fields(SystemButtonHandler, ShopItem, PersonalizedShopItem, LastChanceConfirm, Title, LastChanceTitle,
                    CloseButton),
             optional(LastChanceDToC, TitleDynamic), method(OnCancel, ConfrimCloseLastChance, CanceledCloseLastChance))

private:
    void Begin(bool isLastChance, const ContentPAUConversionData* conversionData);
    void AskWhetherToClose(bool asks);
    void ShowItem(BundleShopItem& item, unsigned pid, bool close_if_gone);
    void HandleTransactionComplete(const TransactionEventArgs& args);

    engine::Ref<SystemButtonEventsHandler> SystemButtonHandler;
    engine::Ref<BundleShopItem> ShopItem;
    engine::Ref<PersonalizedBundleShopItem> PersonalizedShopItem;
    engine::Ref<engine::Object> LastChanceConfirm, Title, LastChanceTitle, LastChanceDToC, CloseButton;
    engine::Ref<engine::Text> TitleDynamic;
    const ContentPAUConversionData* ConversionData = nullptr;
    bool IsLastChance = false, is_open_ = false;
};

}  // namespace game
