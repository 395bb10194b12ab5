#pragma once
// Shows pop-ups above the screens. They are on a stack, and only the top one is visible: a new pop-up hides the
// previous one, which comes back when the new one closes. The caller gets a pop-up with its texts filled in, and sets
// what its buttons do:
//
//   PurchaseConfirmation* question = PopUpHandler::Instance()->RequestPopUp(
//       PopUpHandler::PopUpType::BasicConfirmation, title, words, "CONFIRM_BUTTON");
//   question->WhenAnswered(this, [this] { EnterCave(); });           // runs after it has closed; a "no" needs no code
//
// Code that takes money calls OfferMissingCurrency first (shop/missing_money.h). If the player doesn't have enough, it
// offers the rest, where that can be bought, and calls the code again once they have it:
//
//   if (OfferMissingCurrency({ZXObjectType::SoftCurrency, price}, this, [this] { Buy(); })) return;
//
// If other code closes a pop-up, the callbacks for its answers don't run. The pop-ups are defined in
// assets/templates/frame/pop_ups.json.

#include <list>

#include "core/base/listeners.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentBundleData;
class ContentPAUConversionData;
class ContentPersonalizedBundleData;
class PurchaseConfirmation;
enum class FeedbackPopupSource;

class PopUpHandler final : public ListenerHandlerSingleton<PopUpHandler, IStateHandler<State::All>> {
public:
    enum class PopUpType {
        ShopPurchaseConfirmation,
        BasicConfirmation,
        NECConvert,
        NECPurchase,
        ConfirmationPopupEx,
        NECFuelPurchase,
        LevelUpConfirmation,
        UpgradeConfirmation,
        RewardListConfirmation,
        BundleOffer,
        NECRaidTickets,
        KeyWarning,
        RateApp,
        Feedback,
        NECSeasonal,
        Notification
    };

    // `title` is the id of a text, `body` an id or plain text; with `preLocalised`, both are plain text. `buttonText`
    // can always be either. `costType` is a ZXObjectType, whose icon the button shows if IsCurrency() is true for it.
    // Returns null if there is no pop-up of this type.
    PurchaseConfirmation* RequestPopUp(PopUpType type, const std::string& title, const std::string& body,
                                       const std::string& buttonText, int costType = -1, bool preLocalised = false);
    // Like RequestPopUp(), but if `costType` is ZXObjectType::Ignore, the button shows plain text instead of a price.
    PurchaseConfirmation* RequestConfirmPopUp(PopUpType type, const std::string& title, const std::string& body,
                                              const std::string& buttonText, int costType = -1,
                                              bool preLocalised = false);

    // ---- Not enough currency ----
    void ShowNEC(int typeRequired, int typeDeficit);  // a ZXObjectType, and how much is missing
    void ShowNECBoost();  // this and the next one are for the currencies of the seasonal event
    void ShowNECSummon();
    void ShowNECRaidTickets();
    engine::Event<> OnCurrencyConversionSuccessEvent;  // raised when it is worth trying the purchase again
    engine::Event<> OnRaidTicketPurchaseSuccessEvent;
    engine::Event<> OnCancelEvent;

    // ---- Others ----
    void ShowBundleOffer(unsigned bundlePID, const ContentPAUConversionData* conversionData);
    void ShowBundleOffer(const ContentBundleData& bundle, bool isLastChance);
    void ShowPersonalizedBundle(const ContentPersonalizedBundleData& personalizedBundleData, bool isLastChance);
    engine::Event<> OnClosedEvent;  // raised when a bundle offer has closed
    void ShowRateApp();
    void ShowFeedbackPopup(FeedbackPopupSource source);
    void ShowNotificationPopUp();
    engine::Event<> OnPushNotificationsClosedEvent;

    // ---- The stack ----
    bool HasActivePopup() const { return !ActivePopUps.empty(); }
    bool IsOpen(const engine::Component& popUp) const;  // also true if another pop-up hides it
    engine::Event<> OnShowPopupEvent;
    // Closes the top pop-up. `callback` only runs if there was one.
    void RemovePopUp(const std::function<void()>& callback = {});
    void RemovePopUp(const engine::Component& popUp);  // closes this one, wherever it is on the stack
    void HidePopUp();                                  // hides the top one, but leaves it on the stack
    void CloseAllPopUps();

    struct PopUpData {
        game::PopUpHandler::PopUpType PopUpType = {};
        engine::Ref<engine::Object> PopUp;  // the template; after the first use, the copy that is shown
        bool Initialised = false;
        engine::Ref<engine::Object> Original;  // the template; null before the first use

        DESCRIBE(PopUpHandler::PopUpData, fields(PopUpType, PopUp))
    };
    std::vector<PopUpData> PopUpList;
    engine::Object* ShowPopUp(PopUpData& data, bool isActive);

    // Draws pop-ups with another camera, until ResetCamera().
    void SetCamera(engine::Ref<engine::Camera> camera);
    void ResetCamera() { SetCamera(DefaultCamera); }

    // Pop-ups belong to the screen on which they were opened.
    void OnExitState(State::All, State::Type nextState) override { CloseAllPopUps(); }

    DESCRIBE(PopUpHandler, base(engine::Component), fields(PopUpList, BaseCanvas, Veil))

private:
    void OnAwake() override;
    template <class T>
    PopUpData* Find(PopUpType type);
    template <class T>
    T* Open(PopUpType type);
    PopUpData& FindUnused(PopUpData& data);
    PurchaseConfirmation* OpenQuestion(PopUpType type, int costType);
    void ShowNECSeasonal(int type, const char* message, int icon);
    static void Appear(engine::Object* popUp);
    static void Vanish(engine::Object* popUp);
    void Remove(size_t place);
    engine::Routine LiftVeil();
    void HideEmptyCanvas();

    engine::Ref<engine::Canvas> BaseCanvas;
    engine::Ref<engine::Object> Veil;
    engine::Ref<engine::Camera> DefaultCamera;
    std::vector<PopUpData*> ActivePopUps;  // the last one is on top
    std::list<PopUpData> more_;            // more copies, for a pop-up above another one of the same type
};
DESCRIBE_ENUM(PopUpHandler::PopUpType, ShopPurchaseConfirmation, BasicConfirmation, NECConvert, NECPurchase,
              ConfirmationPopupEx, NECFuelPurchase, LevelUpConfirmation, UpgradeConfirmation, RewardListConfirmation,
              BundleOffer, NECRaidTickets, KeyWarning, RateApp, Feedback, NECSeasonal, Notification)

}  // namespace game
