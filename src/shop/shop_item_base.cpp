/*
 * Decides which catalogue record an item sells, fills the item's widgets from it, and carries a
 * tap through to the shop. GetShopItemData() has to run before Setup(), because the record it
 * stores decides whether the item is shown and what it says. A tap reaches PurchaseItemInternal(),
 * which normally opens the pop-up owned by ShopUserInterface and adds listeners to it; these end
 * in OnPurchaseConfirmed() or OnPurchaseCancelled(), and both remove the listeners again.
 * Subclasses replace single steps: gems skip the question, and packs also wait for the result of
 * the transaction to show what was gained.
 */
#include "shop/shop_item_base.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/shop.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/shop_rules.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "frame/pop_up_handler.h"
#include "navigation/busy.h"
#include "shop/shop.h"
#include "shop/shop_purchase_confirmation.h"
#include "shop/shop_user_interface.h"
#include "ui/zx_audio_manager.h"

using engine::Ref;
using Kind = game::ZXObjectType;

namespace game {

REGISTER(ShopItemBase, PremiumShopItem, ShopPackItem, SetupShopItemOnShow, ShopInfoButton)

// ---- What the item sells ----

void ShopItemBase::GetShopItemData() {
    // Suppose A, B and C are all in the shop, but A is out of its time. Without
    // AllowMissmatchedDates each match overwrites the one before, so C stays; with it the loop
    // stops at B. If nothing matches, ContentPID keeps the value from the template or from an
    // earlier call.
    for (const RowNumber candidate : PossiblePIDs) {
        const ContentDataObject* item = ContentLayer::GetDataObject(candidate);
        // Dates count only with AllowMissmatchedDates. Otherwise a record outside its time can be
        // chosen too, and Setup() then hides the item unless LastChanceMode is set.
        if (!item || !item->AvailableShop || (AllowMissmatchedDates && !item->Available())) continue;
        ContentPID = candidate;
        if (AllowMissmatchedDates) break;
    }
    ShopItemData = ContentPID ? ContentLayer::GetDataObject(ContentPID) : nullptr;
}

void ShopItemBase::Setup() {
    const bool is_sold = ShopItemData && (ShopItemData->Available() || LastChanceMode);
    GetObject()->SetActive(is_sold);
    // Visibility is settled before PopulateSelf is looked at, so an item whose texts come from the
    // template still appears and disappears with its offer.
    if (!is_sold || !PopulateSelf) return;
    const ContentDataObject& item = *ShopItemData;
    // Only an empty image is filled: a picture from the template, or from an earlier Setup(),
    // stays.
    if (ItemIconImage && !ItemIconImage->Sprite()) ItemIconImage->SetSprite(TryGetIconFromCurrencyTable());
    SetWords(TitleText, item.InterfaceName);
    SetWords(QuantityText, UtilityMethods::LocaliseNumberSeperators(item.QuantityValue()));
    // This is a virtual call, so a subclass must have its own typed record ready before it calls
    // this Setup().
    SetButtonText();
    SetShown(New, item.New && !ShopUserInterface::Instance()->HasSeenPID(item.PID));
    SetShown(BestValue, item.BestValue);
    SetShown(PctOff, item.PercentOff > 0);
    SetShown(PctMore, item.PercentMore > 0);
    if (PctOffText) PctOffText->SetContent(Localise("LOC_ITEM_PCT_OFF", item.PercentOff));
    if (PctMoreText) PctMoreText->SetContent(Localise("LOC_ITEM_PCT_MORE", item.PercentMore));
    if (ButtonComponent) {
        // Setup() runs again on every entry and refresh. Without clearing first, handlers would
        // pile up and one tap would start several purchases. This clears the handlers of all
        // owners, not just this item's.
        ButtonComponent->Clicked.RemoveAll();
        ButtonComponent->Clicked.Add(this, &ShopItemBase::PurchaseItem);
    }
    SetShown(SaleBackground, item.PromotionActive);
    SetShown(Highlight, false);
}

void ShopItemBase::SetButtonText() {
    const bool is_lower = ShopItemData->PromotionActive;
    // This is the price to pay now. While a promotion is active, PurchaseCostValue appears next to
    // it as the old price.
    SetPrice(ShopItemData->GetCostType(), ShopItemData->GetCostValue(Shop::GetCostParam(*ShopItemData)));
    SetShown(OldCostTextComponent, is_lower);
    if (is_lower)
        SetWords(OldCostTextComponent, UtilityMethods::LocaliseNumberSeperators(ShopItemData->PurchaseCostValue));
}

void ShopItemBase::SetPrice(int costType, int costValue) {
    // Ads and free items have no amount: words take the place of the number, and the icon is
    // hidden.
    const bool is_money = costType != Kind::Ad && costType != Kind::Free;
    SetShown(CurrencyIconImage, is_money);
    if (!is_money)
        return SetWords(CostTextComponent, Localise(costType == Kind::Ad ? "LOC_WATCH_AD_TITLE" : "LOC_ITEM_FREE"));
    SetWords(CostTextComponent, UtilityMethods::LocaliseNumberSeperators(costValue));
    // Only the icon of faction tokens depends on the player's faction; for other currencies 0 is
    // passed.
    const unsigned faction =
        costType == Kind::FactionToken ? unsigned(DataLayer::Instance()->UserGameData->faction) : 0;
    SetPicture(CurrencyIconImage, CurrencyIconTable::Instance()->GetCurrencyIcon(costType, 0, faction));
}

std::string ShopItemBase::TooltipDesc() const {
    // Without a record the type is Invalid and the text is empty. An empty description makes the
    // confirmation show its general message instead.
    const int type = ShopItemData ? Kind::FromContent(*ShopItemData) : Kind::Invalid;
    if (type == Kind::RaidTicket) return Localise("TOOLTIP_REWARD_RAIDTICKET");
    return type == Kind::SoftCurrency ? Localise("TOOLTIP_REWARD_SOFTCURRENCY") : "";
}

// ---- Buying ----

// During a tutorial, the item is bought without a confirmation. Packs override this, and always ask.
void ShopItemBase::PurchaseItemInternal() {
    if (!ShopItemData) return;
    if (IsTutorialRunning()) return Shop::Instance()->PurchaseItem(*ShopItemData);
    AskFor(ItemIconImage ? ItemIconImage->Sprite() : engine::Sprite());
    // This must follow AskFor(), which sets the pop-up that the listeners are added to. The lambda
    // calls a virtual method, so an override in a subclass takes part.
    AddPurchaseConfirmationListeners([this] { OnPurchaseConfirmed(); });
}

// Needs a record in ShopItemData. Price and quantity are copied from the item's own texts, so the
// question shows the same words as the item; a text that the template lacks becomes an empty
// string.
void ShopItemBase::AskFor(const engine::Sprite& icon) {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    ShopUserInterface::Instance()->ShowPurchaseConfirmation(
        icon, ShopItemData->InterfaceName, CostTextComponent ? CostTextComponent->Content() : "",
        QuantityText ? QuantityText->Content() : "", ShopItemData->GetCostType(), TooltipDesc(), false);
}

// Call this after AskFor(), because filling in the question hides the egg's panel. Rewards other
// than eggs are ignored, as is a pop-up of another class.
void ShopItemBase::ShowChances(const RewardData& good) const {
    PurchaseConfirmation* question = ShopUserInterface::Instance()->PurchaseConfirmationPopUp;
    auto* with_picture = dynamic_cast<ShopPurchaseConfirmation*>(question);
    if (with_picture && good.RewardType == Kind::Egg) with_picture->ShowChances(good.ObjectId);
}

void ShopItemBase::AddPurchaseConfirmationListeners(std::function<void()> onConfirm) {
    PurchaseConfirmation* question = ShopUserInterface::Instance()->PurchaseConfirmationPopUp;
    if (!question) return;
    // The cancel button, the background and the back button all share this path, so each way of
    // closing the question also removes the listeners.
    const auto cancel = [this] { OnPurchaseCancelled(); };
    if (question->Confirm) question->Confirm->Clicked.Add(this, std::move(onConfirm));
    if (question->Cancel) question->Cancel->Clicked.Add(this, cancel);
    if (question->BGButton) question->BGButton->Clicked.Add(this, cancel);
    if (question->SystemButtonHandler) question->SystemButtonHandler->BackButtonPressed.Add(this, cancel);
}

void ShopItemBase::RemovePurchaseConfirmationListeners() {
    if (PurchaseConfirmation* question = ShopUserInterface::Instance()->PurchaseConfirmationPopUp)
        question->ClearEvents();
}

void ShopItemBase::OnPurchaseConfirmed() {
    ShopUserInterface::Instance()->HidePurchaseConfirmation();
    RemovePurchaseConfirmationListeners();
    // The purchase starts last, so the question is closed and its listeners are gone before the
    // transaction covers the screen or reports a result.
    if (ShopItemData) Shop::Instance()->PurchaseItem(*ShopItemData);
}

void ShopItemBase::OnPurchaseCancelled() {
    RemovePurchaseConfirmationListeners();
    ShopUserInterface::Instance()->HidePurchaseConfirmation();
}

// ---- Pictures ----

engine::Sprite ShopItemBase::TryGetIconFromCurrencyTable() const {
    // Needs a record; Setup() calls this only after checking for one.
    const ContentDataObject& item = *ShopItemData;
    if (const auto* pack = dynamic_cast<const ContentFactionPackData*>(&item))
        return TryGetIconFromCurrencyTable(pack->Type, pack->QuantityValue(), pack->ObjectID);
    const auto* pack = dynamic_cast<const ContentShopPackData*>(&item);
    if (!pack) return TryGetIconFromCurrencyTable(Kind::FromContent(item), item.QuantityValue(), item.PID);
    const std::vector<RewardData> goods = pack->ItemsInPack.GetRewards(RewardSourceType::Shop);
    const int quantity = goods.empty() ? 0 : goods.front().Quantity;
    // A pack's own picture is tried first, then that of its first reward. For a pack of 3 eggs,
    // the table is asked for a ShopPack with quantity 3 and the pack's PID; if it has none, the
    // egg's ObjectId decides.
    const engine::Sprite own = CurrencyIconTable::Instance()->GetCurrencyIcon(Kind::ShopPack, quantity, item.PID);
    if (own || goods.empty()) return own;
    return TryGetIconFromCurrencyTable(goods.front().RewardType, quantity, goods.front().ObjectId);
}

engine::Sprite ShopItemBase::TryGetIconFromCurrencyTable(int objectType, int quantity, unsigned pid) {
    const auto& icons = *CurrencyIconTable::Instance();
    switch (objectType) {
        case Kind::SoftCurrency:
        case Kind::HardCurrency:
        case Kind::Ad:
        case Kind::Key:
        case Kind::RaidTicket:
            return icons.GetCurrencyIcon(objectType, quantity, 0);
        case Kind::SocialCurrency:
        case Kind::Consumable:
        case Kind::ManaStone:
        case Kind::Rune:
        case Kind::FactionRep:
        case Kind::FactionToken:
        case Kind::MonsterToken:
            return icons.GetCurrencyIcon(objectType, quantity, pid);
        case Kind::Booster:
            // For boosters the second argument carries the booster's type, not a quantity.
            return icons.GetCurrencyIcon(objectType, int(UtilityMethods::GetBoosterType(pid)), pid);
        case Kind::Egg:
        case Kind::NewGachaTicket:
            return UtilityMethods::GetSubCurrencyIcon(pid);
        default:
            // Other kinds, ShopPack among them, have no icon here, and the caller gets an empty
            // sprite.
            return {};
    }
}

void ShopItemBase::StartLoadingSpinner() {
    SetShown(LoadingSpinner, true);
}
void ShopItemBase::CheckLoadingDone() {
    if (ImageLoaded) SetShown(LoadingSpinner, false);
}

engine::Async<void> ShopItemBase::LoadBundleImage(std::string imageName, std::string bundleName,
                                                  Ref<engine::Image> imageToSet) {
    // The item can be destroyed while the picture loads. This reference is tested after the wait,
    // before any member is touched.
    const Ref<ShopItemBase> self = this;
    // Reset before the wait, so that a call of CheckLoadingDone() in the meantime leaves the
    // spinner on.
    ImageLoaded = false;
    StartLoadingSpinner();
    co_await picture_.Show(std::move(imageName), std::move(bundleName), imageToSet);
    if (!self) co_return;
    ImageLoaded = true;
    CheckLoadingDone();
}

// The path can name several pictures, separated by "|"; one is chosen at random. Pictures that the game doesn't have
// are downloaded.
engine::Async<void> ShopItemBase::LoadIcon(std::string IconPath, Ref<engine::Image> imageToSet) {
    // Empty parts are dropped: "a||b" gives two choices, and "|" gives none, which leaves the
    // image as it is.
    const std::vector<std::string> choices = engine::Split(IconPath, '|', engine::Empty::Drop);
    if (choices.empty() || !imageToSet) co_return;
    const std::string chosen = choices[size_t(engine::RandomInt(0, int(choices.size())))];
    engine::Sprite picture = engine::FindSprite(chosen);
    // The extension is added only for the download; the local search uses the bare name.
    if (!picture) picture = co_await DataLoader::Instance()->StreamImageAsync(chosen + ".png");
    // The image is tested again because it may have gone during the download. If no picture
    // arrives, the present one stays.
    if (imageToSet && picture) imageToSet->SetSprite(picture);
}

void ShopItemBase::Cleanup() {
    picture_.Return();
}

// ---- Gems ----

void PremiumShopItem::Setup() {
    // Set before the base's Setup(), which calls SetButtonText() below. It is null if the record
    // is of another class.
    PremiumData = dynamic_cast<const ContentPremiumData*>(ShopItemData);
    ShopItemBase::Setup();
}

void PremiumShopItem::SetButtonText() {
    SetShown(CurrencyIconImage, false);
    if (!PremiumData) return;
    // The price is a finished string, so it gets neither number formatting nor a currency icon.
    SetWords(CostTextComponent, PremiumData->CostString);
    SetShown(OldCostTextComponent, !PremiumData->OldCostString.empty());
    SetWords(OldCostTextComponent, PremiumData->OldCostString);
}

void PremiumShopItem::PurchaseItemInternal() {
    if (PremiumData) Shop::Instance()->PurchaseItem(*PremiumData);
}

// ---- Packs ----

std::vector<RewardData> ShopPackItem::WhatIsIn() const {
    // Without a pack record the list is empty, so callers need only test for that.
    return ShopData ? ShopData->ItemsInPack.GetRewards(RewardSourceType::Invalid) : std::vector<RewardData>();
}

void ShopPackItem::Setup() {
    ShopData = dynamic_cast<const ContentShopPackData*>(ShopItemData);
    ShopItemBase::Setup();
    const std::vector<RewardData> goods = WhatIsIn();
    // Replaces the quantity that the base wrote with that of the first reward: a pack of 5 keys
    // shows 5.
    if (!goods.empty()) SetWords(QuantityText, UtilityMethods::LocaliseNumberSeperators(goods.front().Quantity));
}

std::string ShopPackItem::TooltipDesc() const {
    const std::vector<RewardData> goods = WhatIsIn();
    if (goods.empty()) return {};
    if (goods.front().RewardType == Kind::Egg) return UtilityMethods::GetEggTooltip(goods.front().ObjectId);
    return goods.front().RewardType == Kind::Key ? Localise("TOOLTIP_REWARD_KEY") : "";
}

void ShopPackItem::PurchaseItemInternal() {
    if (!ShopItemData) return;
    AskFor(ItemIconImage ? ItemIconImage->Sprite() : engine::Sprite());
    for (const RewardData& good : WhatIsIn()) ShowChances(good);
    AddPurchaseConfirmationListeners([this] { OnPurchaseConfirmed(); });
}

void ShopPackItem::OnPurchaseConfirmed() {
    // Removing first keeps a single subscription, even if the player confirms again before a
    // result has come.
    Shop::Instance()->TransactionComplete.RemoveAll(this);
    // Subscribed before the base starts the purchase, so that a result that comes at once isn't
    // missed.
    Shop::Instance()->TransactionComplete.Add(this, &ShopPackItem::OnTransactionComplete);
    ShopItemBase::OnPurchaseConfirmed();
}

void ShopPackItem::OnPurchaseCancelled() {
    ShopItemBase::OnPurchaseCancelled();
    Shop::Instance()->TransactionComplete.RemoveAll(this);
}

void ShopPackItem::Cleanup() {
    ShopItemBase::Cleanup();
    // The shop may already be gone when the item is cleaned up, so it is tested before Instance()
    // is used.
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
}

void ShopPackItem::OnTransactionComplete(const TransactionEventArgs& args) {
    // Results of other purchases are ignored, and the subscription stays until this pack's own
    // result comes.
    if (ShopData && args.PID != ShopData->PID) return;
    Shop::Instance()->TransactionComplete.RemoveAll(this);
    // Only gains are shown: from 1 egg and -50 gems, the egg remains. If nothing remains, no panel
    // opens.
    std::vector<RewardData> gained;
    for (const RewardData& reward : args.Results)
        if (reward.Quantity > 0) gained.push_back(reward);
    if (args.Success && !gained.empty()) ShopUserInterface::Instance()->ShowRewardPanels(gained);
}

// ---- On other screens ----

void SetupShopItemOnShow::OnEnable() {
    for (const Ref<ShopItemBase>& item : ShopItems) {
        if (!item) continue;
        item->GetShopItemData();
        item->Setup();
    }
}

void ShopInfoButton::OnInfoButtonPressed() {
    ShopUserInterface::Instance()->ShowGachaDropRates(true);
}

}  // namespace game
