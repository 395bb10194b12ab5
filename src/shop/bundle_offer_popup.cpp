/*
 * Runs a pop-up that sells one bundle, from opening to the callbacks after it closes. Each Show
 * calls Begin to reset the titles and listen for purchases, then fills one of two shop items
 * through ShowItem. A cancel, a successful purchase of the shown bundle and a change of state all
 * lead to ResetAll. That method also tells those who wait for the pop-up to close, so it must run
 * once for each opening.
 */
#include "shop/bundle_offer_popup.h"

#include "content/catalogue/shop.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "frame/pop_up_handler.h"
#include "online/analytics_system.h"
#include "shop/bundle_shop_item.h"
#include "shop/shop.h"

namespace game {

REGISTER(BundleOfferPopup)

void BundleOfferPopup::Show(unsigned bundlePID, const ContentPAUConversionData* conversionData) {
    Begin(false, conversionData);
    SetShown(PersonalizedShopItem, false);
    // Here the pop-up stays open even if the item has nothing to sell, unlike in the other two
    // overloads.
    if (ShopItem) ShowItem(*ShopItem, bundlePID, false);
}

void BundleOfferPopup::Show(const ContentBundleData& bundle, bool isLastChance) {
    Begin(isLastChance, nullptr);
    SetShown(PersonalizedShopItem, false);
    if (ShopItem) ShowItem(*ShopItem, bundle.PID, true);
}

void BundleOfferPopup::Show(const ContentPersonalizedBundleData& bundle, bool isLastChance) {
    Begin(isLastChance, nullptr);
    // A heading from the content replaces the standard title, but not in a last chance, which
    // keeps the title that Begin() has chosen.
    const bool has_own_title = !isLastChance && !bundle.PopupHeading.empty();
    SetShown(LastChanceDToC, true);
    SetShown(Title, !isLastChance && !has_own_title);
    SetShown(TitleDynamic, has_own_title);
    if (has_own_title) SetWords(TitleDynamic, Localise(bundle.PopupHeading));
    SetShown(ShopItem, false);
    if (PersonalizedShopItem) ShowItem(*PersonalizedShopItem, bundle.PID, true);
}

void BundleOfferPopup::Begin(bool isLastChance, const ContentPAUConversionData* conversionData) {
    is_open_ = true;
    IsLastChance = isLastChance;
    ConversionData = conversionData;
    AskWhetherToClose(false);
    SetShown(LastChanceDToC, false);
    SetShown(Title, !isLastChance);
    SetShown(LastChanceTitle, isLastChance);
    SetShown(TitleDynamic, false);
    // The pop-up can be shown again without having been closed, so the old handler goes first.
    // Otherwise one purchase would be handled twice.
    Shop::Instance()->TransactionComplete.RemoveAll(this);
    Shop::Instance()->TransactionComplete.Add(this, &BundleOfferPopup::HandleTransactionComplete);
    if (SystemButtonHandler) SystemButtonHandler->SetEnabled(true);
}

// close_if_gone: closes the pop-up at once if there is nothing to sell.
void BundleOfferPopup::ShowItem(BundleShopItem& item, unsigned pid, bool close_if_gone) {
    item.ContentPID.value = pid;
    item.LastChanceMode = IsLastChance;
    item.GetShopItemData();
    item.Setup();
    // The flag applies just while the item is filled above. It is cleared so that a later Setup()
    // of the same item doesn't inherit it.
    item.LastChanceMode = false;
    if (close_if_gone && !item.GetObject()->ActiveSelf()) ResetAll();
}

void BundleOfferPopup::HandleTransactionComplete(const TransactionEventArgs& args) {
    const BundleShopItem* shown = ShopItem && ShopItem->GetObject()->ActiveSelf()
                                      ? ShopItem.Get()
                                      : static_cast<const BundleShopItem*>(PersonalizedShopItem.Get());
    // Purchases of other bundles also arrive here, and they must not close this offer.
    const bool is_this_one = shown && shown->BundleData && shown->BundleData->PID == args.PID;
    if (!args.Success || !is_this_one) return;
    // Has to come before ResetAll(), which clears ConversionData.
    if (ConversionData && ShopItem && ShopItem->BundleData)
        AnalyticsSystem::TrackPlayerConverted(*ConversionData, *ShopItem->BundleData);
    ResetAll();
}

void BundleOfferPopup::OnCancel() {
    // Without a question to show, a last chance closes at once like an ordinary offer.
    if (!IsLastChance || !LastChanceConfirm) return ResetAll();
    AskWhetherToClose(true);
}

// The question has two buttons of its own.
void BundleOfferPopup::AskWhetherToClose(bool asks) {
    SetShown(LastChanceConfirm, asks);
    SetShown(CloseButton, !asks);
}

// Closes this pop-up only: others can be open above or below it.
void BundleOfferPopup::ResetAll() {
    // State changes call this even when the pop-up is closed. Clearing the flag first also makes a
    // nested call from one of the callbacks below do nothing.
    if (!std::exchange(is_open_, false)) return;
    Shop::Instance()->TransactionComplete.RemoveAll(this);
    if (ShopItem) ShopItem->Cleanup();
    if (PersonalizedShopItem) PersonalizedShopItem->Cleanup();
    PopUpHandler& pop_ups = *PopUpHandler::Instance();
    // The listeners are set aside and the pop-up is removed before they are called. A listener may
    // open the next pop-up and register for its closing; clearing the events afterwards would
    // delete that new registration.
    const engine::Event<> closed = pop_ups.OnClosedEvent;
    pop_ups.OnClosedEvent.Clear();
    pop_ups.OnCurrencyConversionSuccessEvent.Clear();
    pop_ups.OnCancelEvent.Clear();
    pop_ups.RemovePopUp(*this);
    const auto* offer = std::exchange(ConversionData, nullptr);
    closed.Raise();
    // The callback is emptied before it runs, so it can't run twice for one showing.
    if (offer && offer->OnContentClosed) std::exchange(offer->OnContentClosed, nullptr)();
}

}  // namespace game
