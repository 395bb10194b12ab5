#pragma once
// The pop-ups over the screens. They lie on a stack, and only the top one shows: a new one hides the one before, and
// that comes back when the new one closes. Who asks for one gets it with its words filled in, and says what its buttons
// do:
//
//   PurchaseConfirmation* question = PopUpHandler::Instance()->RequestPopUp(
//       PopUpHandler::PopUpType::BasicConfirmation, title, words, "CONFIRM_BUTTON");
//   question->WhenAnswered(this, [this] { EnterCave(); });           // it has closed; a "no" needs no code
//
// Not enough of a currency? The player can get it here and now, and then what he wanted is tried again. Whoever takes
// money calls AskForMissing for that (shop/missing_money.h):
//
//   if (AskForMissing({ZXObjectType::SoftCurrency, price}, this, [this] { Buy(); })) return;
//
// Subscriptions last for one showing. What there is to show stands in assets/templates/frame/pop_ups.json.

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

    // ---- Questions ----
    // Texts are ids, unless they are localised already. The cost is a ZXObjectType: its sign stands on the button; -1
    // for none. Null when there is no pop-up of that kind.
    PurchaseConfirmation* RequestPopUp(PopUpType type, const std::string& title, const std::string& body,
                                       const std::string& buttonText, int costType = -1, bool preLocalised = false);
    // The same with plain words on the button where nothing is to pay.
    PurchaseConfirmation* RequestConfirmPopUp(PopUpType type, const std::string& title, const std::string& body,
                                              const std::string& buttonText, int costType = -1,
                                              bool preLocalised = false);

    // ---- Not enough currency ----
    void ShowNEC(int typeRequired, int typeDeficit);  // a ZXObjectType, and how much is missing
    // For the event of the season. The call leads to where there is more.
    void ShowNECBoost(std::function<void()> toMore);
    void ShowNECSummon(std::function<void()> toMore);
    void ShowNECRaidTickets();
    engine::Event<> OnCurrencyConversionSuccessEvent;  // the player has the money that was missing
    engine::Event<> OnRaidTicketPurchaseSuccessEvent;
    engine::Event<> OnCancelEvent;

    // ---- Others ----
    void ShowBundleOffer(unsigned bundlePID, const ContentPAUConversionData* conversionData);
    void ShowBundleOffer(const ContentBundleData& bundle, bool isLastChance);
    void ShowPersonalizedBundle(const ContentPersonalizedBundleData& personalizedBundleData, bool isLastChance);
    engine::Event<> OnClosedEvent;  // a bundle's
    void ShowRateApp();
    void ShowFeedbackPopup(FeedbackPopupSource source);
    void ShowNotificationPopUp();
    engine::Event<> OnPushNotificationsClosedEvent;

    // ---- The stack ----
    bool HasActivePopup() const { return !ActivePopUps.empty(); }
    bool IsOpen(const engine::Component& popUp) const;  // also below another one
    engine::Event<> OnShowPopupEvent;
    void RemovePopUp(const std::function<void()>& callback = {});  // the top one; the callback only if there was one
    void RemovePopUp(const engine::Component& popUp);              // this one, wherever it is
    void HidePopUp();                                              // the top one, which stays where it is
    void CloseAllPopUps();

    struct PopUpData {
        game::PopUpHandler::PopUpType PopUpType = {};
        engine::Ref<engine::Object> PopUp;  // the template; once it was shown, that one
        bool Initialised = false;
        engine::Ref<engine::Object> Original;  // the template, once it was shown

        DESCRIBE(PopUpHandler::PopUpData, fields(PopUpType, PopUp))
    };
    std::vector<PopUpData> PopUpList;
    engine::Object* ShowPopUp(PopUpData& data, bool isActive);

    // Draws them with another camera for a while.
    void SetCamera(engine::Ref<engine::Camera> camera);
    void ResetCamera() { SetCamera(DefaultCamera); }

    // Open pop-ups belong to the screen that is left.
    void OnExitState(State::All, State::Type nextState) override { CloseAllPopUps(); }

    DESCRIBE(PopUpHandler, base(engine::Component), fields(PopUpList, BaseCanvas, Veil))

private:
    void OnAwake() override;
    template <class T>
    PopUpData* Find(PopUpType type);
    template <class T>
    T* Open(PopUpType type);
    PopUpData& FreeOne(PopUpData& data);
    PurchaseConfirmation* OpenQuestion(PopUpType type, int costType);
    void ShowNECSeasonal(int type, const char* message, int icon, std::function<void()> toMore);
    static void Appear(engine::Object* popUp);
    static void Vanish(engine::Object* popUp);
    void Remove(size_t place);
    engine::Routine LiftVeil();
    void HideEmptyCanvas();

    engine::Ref<engine::Canvas> BaseCanvas;
    engine::Ref<engine::Object> Veil;
    engine::Ref<engine::Camera> DefaultCamera;
    std::vector<PopUpData*> ActivePopUps;  // the last one shows
    std::list<PopUpData> more_;            // for a question over another one of its kind
};
DESCRIBE_ENUM(PopUpHandler::PopUpType, ShopPurchaseConfirmation, BasicConfirmation, NECConvert, NECPurchase,
              ConfirmationPopupEx, NECFuelPurchase, LevelUpConfirmation, UpgradeConfirmation, RewardListConfirmation,
              BundleOffer, NECRaidTickets, KeyWarning, RateApp, Feedback, NECSeasonal, Notification)

}  // namespace game
