/*
 * Keeps the open pop-ups as a stack on one canvas, with the top one in view above a shared veil. A
 * request goes through Open(), which looks up the entry of its type, hides the pop-up in view and
 * pushes an entry that isn't in use; the caller then fills in the content. Removing the top one
 * brings back the one below. When the stack is empty, the veil leaves, and the canvas is switched
 * off once none of its children is active.
 */
#include "frame/pop_up_handler.h"

#include <algorithm>

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "engine/anim/motion.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "frame/event_nec_popup.h"
#include "frame/settings/feedback_popup.h"
#include "frame/settings/rate_app.h"
#include "meta/events/seasonal_event_system.h"
#include "notify/push_notification_popup.h"
#include "shop/bundle_offer_popup.h"
#include "shop/nec_popups.h"
#include "shop/purchase_confirmation.h"
#include "ui/zx_audio_manager.h"

using engine::Object;

namespace game {

SYSTEM(PopUpHandler)

namespace {

constexpr engine::Motion::Entrance kVeil{.from = {}, .seconds = 0.18f, .real_time = true};

}  // namespace

void PopUpHandler::OnAwake() {
    if (BaseCanvas) DefaultCamera = BaseCanvas->WorldCamera();
}

void PopUpHandler::SetCamera(engine::Ref<engine::Camera> camera) {
    if (BaseCanvas) BaseCanvas->SetWorldCamera(camera);
}

// ---- The stack ----

Object* PopUpHandler::ShowPopUp(PopUpData& data, bool isActive) {
    if (!data.Initialised) {
        Object* copy = BaseCanvas ? engine::Copy(data.PopUp, BaseCanvas->GetObject()) : nullptr;
        if (!copy) return nullptr;
        if (auto* popup = copy->Get<engine::Popup>()) popup->Closed.Add(this, &PopUpHandler::HideEmptyCanvas);
        // All pop-ups share one veil, which stays when one replaces another. So hide the pop-up's own veil.
        if (auto* own_veil = copy->Get<engine::Image>(); own_veil && Veil) own_veil->SetColor({1, 1, 1, 0});
        // From here on, PopUp is the copy. Original keeps the template, from which FindUnused()
        // makes more copies.
        data.Original = data.PopUp;
        data.PopUp = copy;
        data.Initialised = true;
    }
    if (!isActive) {
        Vanish(data.PopUp);
        return data.PopUp;
    }
    ActivePopUps.push_back(&data);
    BaseCanvas->GetObject()->SetActive(true);
    // The new one is already counted, so 1 means that the stack was empty and the veil is still to
    // come.
    if (ActivePopUps.size() == 1) engine::Motion::Arrive(Veil, kVeil);
    OnShowPopupEvent.Raise();
    // Puts it in front of a pop-up that is still closing.
    data.PopUp->SetSiblingIndex(int(BaseCanvas->GetObject()->Children().size()));
    Appear(data.PopUp);
    return data.PopUp;
}

void PopUpHandler::Appear(Object* popUp) {
    popUp->SetActive(true);
    if (auto* popup = popUp->Get<engine::Popup>()) popup->Open();  // a pop-up that is just closing opens again
}

void PopUpHandler::Vanish(Object* popUp) {
    auto* popup = popUp->Get<engine::Popup>();
    // A pop-up in view closes through its Popup, whose Closed event leads to HideEmptyCanvas().
    // One that is out of view, or has no Popup, is simply switched off.
    if (popup && popUp->ActiveInHierarchy())
        popup->Close();
    else
        popUp->SetActive(false);
}

engine::Routine PopUpHandler::LiftVeil() {
    if (Veil && Veil->ActiveInHierarchy()) co_await engine::Motion::Leave(Veil, kVeil);
    // The veil and the last pop-up can finish in either order. Both ends lead to
    // HideEmptyCanvas(), so the later one can switch the canvas off.
    HideEmptyCanvas();
}

void PopUpHandler::HideEmptyCanvas() {
    // The stack may have filled again while the veil was leaving; then the canvas must stay.
    if (!BaseCanvas || !ActivePopUps.empty()) return;
    Object* canvas = BaseCanvas->GetObject();
    if (std::ranges::none_of(canvas->Children(), &Object::ActiveSelf)) canvas->SetActive(false);
}

void PopUpHandler::HidePopUp() {
    // The entry stays on the stack, so Remove() can show it again when the one above is gone.
    if (!ActivePopUps.empty()) Vanish(ActivePopUps.back()->PopUp);
}

bool PopUpHandler::IsOpen(const engine::Component& popUp) const {
    // Counts hidden pop-ups further down as well. NECPopup::OnDisable() depends on that to tell
    // being covered from being closed.
    return std::ranges::any_of(ActivePopUps,
                               [&](const PopUpData* open) { return popUp.GetObject()->IsChildOf(open->PopUp); });
}

void PopUpHandler::RemovePopUp(const std::function<void()>& callback) {
    if (ActivePopUps.empty()) return;
    const std::function<void()> after = callback;  // a copy: the callback may belong to the pop-up that closes now
    Remove(ActivePopUps.size() - 1);
    if (after) after();
}

void PopUpHandler::RemovePopUp(const engine::Component& popUp) {
    for (size_t i = ActivePopUps.size(); i-- > 0;)
        if (popUp.GetObject()->IsChildOf(ActivePopUps[i]->PopUp)) return Remove(i);
}

void PopUpHandler::Remove(size_t place) {
    // Has to be worked out before the entry is erased. Of three entries, place 2 is in view, as 2
    // + 1 == 3; removing place 0 leaves the view unchanged.
    const bool was_shown = place + 1 == ActivePopUps.size();
    Object* closed = ActivePopUps[place]->PopUp;
    // Erased before Vanish(), because switching off an NECPopup makes its OnDisable() call
    // IsOpen(), and it only resets itself there if the entry is gone.
    ActivePopUps.erase(ActivePopUps.begin() + long(place));
    if (!was_shown) return;
    Vanish(closed);
    if (ActivePopUps.empty())
        Start(LiftVeil());
    else
        Appear(ActivePopUps.back()->PopUp);
}

void PopUpHandler::CloseAllPopUps() {
    // Empties the stack before the first pop-up closes, for the same reason as in Remove(). The
    // loop runs over the old list, which nothing called meanwhile can alter.
    for (const PopUpData* open : std::exchange(ActivePopUps, {})) Vanish(open->PopUp);
    Start(LiftVeil());
}

// ---- Finding and opening a pop-up ----

template <class T>
PopUpHandler::PopUpData* PopUpHandler::Find(PopUpType type) {
    const auto found = std::ranges::find(PopUpList, type, &PopUpData::PopUpType);
    // Also requires the component T, so Open() learns that a template doesn't fit before it hides
    // the current pop-up.
    if (found != PopUpList.end() && found->PopUp && found->PopUp->template Get<T>()) return &*found;
    engine::LogWarning("There is no pop-up '" + std::string(engine::EnumName(type)) + "'");
    return nullptr;
}

// If this pop-up is already on the stack, returns another copy, so that the first one keeps its texts and callbacks.
PopUpHandler::PopUpData& PopUpHandler::FindUnused(PopUpData& data) {
    const auto is_open = [this](const PopUpData& copy) { return std::ranges::count(ActivePopUps, &copy) > 0; };
    if (!is_open(data)) return data;
    // Copies that have been closed are used again. With two pop-ups of one type open, a third
    // request finds none free and adds another entry.
    for (PopUpData& other : more_)
        if (other.PopUpType == data.PopUpType && !is_open(other)) return other;
    // Original is set by now, since an open entry has been through ShowPopUp(). ActivePopUps
    // points to these entries, so adding one must not move the others.
    return more_.emplace_back(PopUpData{.PopUpType = data.PopUpType, .PopUp = data.Original});
}

// Hides the current pop-up only if the new one exists.
template <class T>
T* PopUpHandler::Open(PopUpType type) {
    PopUpData* data = Find<T>(type);
    if (!data) return nullptr;
    HidePopUp();
    Object* shown = ShowPopUp(FindUnused(*data), true);
    if (!shown) return nullptr;
    ZXAudioManager::PlayOneShot(SoundEvent::PopupInfo);
    return shown->Get<T>();
}

// ---- Questions ----

PurchaseConfirmation* PopUpHandler::OpenQuestion(PopUpType type, int costType) {
    auto* question = Open<PurchaseConfirmation>(type);
    if (!question) return nullptr;
    // The copy may have been used before, so the subscribers of the last question have to go
    // before the caller adds its own.
    question->ClearEvents();
    if (question->CurrencyIconImage)
        question->CurrencyIconImage->GetObject()->SetActive(ZXObjectType::IsCurrency(costType));
    if (costType != ZXObjectType::GachaHidden) question->SetCurrencyType(costType);
    return question;
}

PurchaseConfirmation* PopUpHandler::RequestPopUp(PopUpType type, const std::string& title, const std::string& body,
                                                 const std::string& buttonText, int costType, bool preLocalised) {
    PurchaseConfirmation* question = OpenQuestion(type, costType);
    if (question) question->SetStrings(title, body, buttonText, preLocalised);
    return question;
}

PurchaseConfirmation* PopUpHandler::RequestConfirmPopUp(PopUpType type, const std::string& title,
                                                        const std::string& body, const std::string& buttonText,
                                                        int costType, bool preLocalised) {
    PurchaseConfirmation* question = OpenQuestion(type, costType);
    if (question) question->SetStrings(title, body, buttonText, preLocalised, costType);
    return question;
}

// ---- Not enough currency ----

void PopUpHandler::ShowNEC(int typeRequired, int typeDeficit) {
    const std::optional<int> price = UtilityMethods::GetPriceInGems(typeRequired, typeDeficit);
    const UserCurrencyData* purse = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserCurrencyData.get();
    // Offers a conversion if the player has enough gems for the missing amount. If that costs 30
    // gems, a player with 50 gets this offer and one with 20 the purchase. The purchase also comes
    // up if there is no price or no player data.
    if (price && purse && purse->HasSufficientCurrency(ZXObjectType::HardCurrency, *price, 0)) {
        if (auto* offer = Open<NECPopupConvert>(PopUpType::NECConvert)) offer->Show(typeRequired, typeDeficit);
    } else {
        if (auto* offer = Open<NECPopupPurchasePremium>(PopUpType::NECPurchase)) offer->Show(typeRequired, typeDeficit);
    }
}

void PopUpHandler::ShowNECBoost() {
    if (const ContentSeasonalEventData* season = SeasonalEventSystem::Instance()->ActiveSeasonalEventData)
        ShowNECSeasonal(ZXObjectType::SeasonalBoost, "LOC_MONTHEVENT_NOT_ENOUGH_BOOST", season->BoostCurrencyIcon);
}

void PopUpHandler::ShowNECSummon() {
    if (const ContentSeasonalEventData* season = SeasonalEventSystem::Instance()->ActiveSeasonalEventData)
        ShowNECSeasonal(ZXObjectType::SeasonalSummon, "LOC_MONTHEVENT_NOT_ENOUGH_SUMMON", season->SummonCurrencyIcon);
}

void PopUpHandler::ShowNECSeasonal(int type, const char* message, int icon) {
    auto* note = Open<EventNECPopup>(PopUpType::NECSeasonal);
    if (!note) return;
    const std::string name = CurrencyIconTable::Instance()->GetCurrencyName(type, 2, unsigned(icon));  // the plural
    // Without a name, shows no message rather than one with a gap.
    note->Show(name.empty() ? "" : Localise(message, name), Localise("LOC_MONTHEVENT_GENERIC_INFO"));
    // Looked up by path, so the template needs an Image at Panel/Picture.
    note->GetObject()
        ->Part<engine::Image>("Panel/Picture")
        .SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(type, 1, unsigned(icon)));
}

void PopUpHandler::ShowNECRaidTickets() {
    if (auto* offer = Open<NECPopupPurchaseRaidTickets>(PopUpType::NECRaidTickets)) offer->Show();
}

// ---- Others ----

void PopUpHandler::ShowBundleOffer(unsigned bundlePID, const ContentPAUConversionData* conversionData) {
    // If Open() finds no fitting pop-up, it logs that and returns null, and the request is
    // dropped.
    if (auto* offer = Open<BundleOfferPopup>(PopUpType::BundleOffer)) offer->Show(bundlePID, conversionData);
}
void PopUpHandler::ShowBundleOffer(const ContentBundleData& bundle, bool isLastChance) {
    if (auto* offer = Open<BundleOfferPopup>(PopUpType::BundleOffer)) offer->Show(bundle, isLastChance);
}
void PopUpHandler::ShowPersonalizedBundle(const ContentPersonalizedBundleData& personalizedBundleData,
                                          bool isLastChance) {
    if (auto* offer = Open<BundleOfferPopup>(PopUpType::BundleOffer)) offer->Show(personalizedBundleData, isLastChance);
}

void PopUpHandler::ShowRateApp() {
    if (auto* prompt = Open<RateAppPopup>(PopUpType::RateApp)) prompt->Show();
}
void PopUpHandler::ShowFeedbackPopup(FeedbackPopupSource source) {
    if (auto* form = Open<FeedbackPopup>(PopUpType::Feedback)) form->Initialise(source);
}
void PopUpHandler::ShowNotificationPopUp() {
    if (auto* prompt = Open<PushNotificationPopup>(PopUpType::Notification)) prompt->Show();
}

}  // namespace game
