/*
 * Shows one of today's offers and carries out its purchase. Setup() copies the offer at DailyIndex
 * from the shop's interface into Item, and can be run again whenever the offers or their sold
 * state change. A tap copies Item to wanted_, and the later steps buy from that copy. Paid offers
 * first ask for confirmation, free ones are bought directly, and an offer that costs an ad is
 * bought from OnAdFinished() once a ready ad has been watched to its end.
 */
#include "shop/daily_store_item.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "data/rules/stats.h"
#include "engine/anim/motion.h"
#include "monsters/view/monster_widgets.h"
#include "online/orvane_accounts.h"
#include "rewards/hud/reward_picture.h"
#include "shop/purchase_confirmation.h"
#include "shop/shop.h"
#include "shop/shop_content.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

using Kind = game::ZXObjectType;

namespace game {

REGISTER(DailyStoreItem)

std::string DailyStoreItem::NameOfReward() const {
    const RewardData& reward = Item.Reward;
    switch (reward.RewardType) {
        case Kind::SoftCurrency:
            return Localise("SOFT_CURRENCY");
        case Kind::HardCurrency:
            return Localise("HARD_CURRENCY");
        case Kind::Key:
            return LocaliseCount("LOC_KEY", reward.Quantity);
        case Kind::RaidTicket:
            return Localise("LOC_RAID_TICKET");
        case Kind::MonsterToken: {
            const auto* monster = ContentLayer::GetDataObject<ContentMonsterData>(reward.ObjectId);
            const int rarity = int(UserCurrencyData::GetWCTokenRarity(reward.ObjectId));
            // Tokens that belong to no known creature are named by rarity instead. The keys count
            // from 1, so rarity 2 uses FILTER_RARITY_3.
            return Localise("LOC_NAMED_MONSTER_TOKENS",
                            monster ? monster->InterfaceName : Localise("FILTER_RARITY_" + std::to_string(rarity + 1)));
        }
        default:
            return CurrencyIconTable::Instance()->GetCurrencyName(reward.RewardType, reward.Quantity, reward.ObjectId);
    }
}

void DailyStoreItem::Setup() {
    const auto& offers = ShopUserInterface::Instance()->DailyItemData;
    // There may be fewer offers than places: with 3 offers, the place with index 3 is hidden. A
    // negative index becomes a huge size_t and is hidden too.
    const bool is_open = size_t(DailyIndex) < offers.size() && FeatureController::IsFeatureUnlocked(Feature::DailyShop);
    GetObject()->SetActive(is_open);
    if (!is_open) return;
    AdPlacementId = AdPlacementID::DailyShopItem;
    Item = offers[size_t(DailyIndex)];
    const RewardData& reward = Item.Reward;
    ShopItemData = reward.ObjectId ? ContentLayer::GetDataObject(reward.ObjectId) : nullptr;
    if (const ShopContent* content = ShopUserInterface::Instance()->ContentComponent)
        if (const engine::Sprite ground = content->GetBGSpriteForCostType(Item.CostType)) SetPicture(BG, ground);

    const bool is_token = reward.RewardType == Kind::MonsterToken;
    // Tokens are drawn by the coins, every other reward by the icons; the two are never shown
    // together. The coins are also hidden explicitly, because the place may have held tokens
    // before.
    for (const auto& coin : MonsterCoins) {
        SetShown(coin, is_token);
        if (is_token && coin) coin->SetToken(reward.ObjectId);
    }
    SetShown(ItemIconImage, !is_token);
    SetShown(PurchasedItemIcon, !is_token);
    SetPicture(ItemIconImage, PictureOfReward(reward, reward.Quantity));
    SetPicture(PurchasedItemIcon, PictureOfReward(reward, reward.Quantity));
    SetWords(TitleText, NameOfReward());
    // A single piece is shown without a number.
    SetWords(QuantityText, reward.Quantity == 1 ? "" : WriteAmount(reward.Quantity));

    SetPrice(Item.CostType, Item.CostValue);
    if (Item.CostType == Kind::Ad) {
        // Registers for OnAdLoaded(), which replaces the waiting text once an ad is ready.
        Ads::Instance()->RegisterAdListener(this, AdPlacementId);
        SetWords(CostTextComponent, Localise(CheckAdsReady() ? "LOC_WATCH_AD_TITLE_SHORT" : "LOC_WAITING_TEXT"));
        SetShown(CurrencyIconImage, true);
        SetPicture(CurrencyIconImage, CurrencyIconTable::Instance()->GetCurrencyIcon(Kind::Ad, 0));
    }
    const bool is_sold = !DataLayer::Instance()->UserCurrencyData->CanPurchaseDailyItem(DailyIndex);
    // True only in the Setup() that first finds the offer sold while its card was visible, so the
    // sold sign pops once. An offer already sold at the first Setup() has IsItemShown false and
    // doesn't pop. This must be worked out before IsItemShown and Card are changed below.
    const bool just_sold = is_sold && Card && Card->ActiveInHierarchy() && IsItemShown;
    SetShown(Purchased, is_sold);
    if (just_sold) engine::Motion::Arrive(Purchased, engine::Motion::kPop);
    IsItemShown = !is_sold;
    SetShown(Card, !is_sold);
    const bool is_gift = Item.CostType == Kind::Free;
    SetShown(NewToday, is_gift && !is_sold);
    SetShown(GiftButton, is_gift);
    SetShown(ButtonComponent, !is_gift);
    for (const auto& button : {ButtonComponent, GiftButton}) {
        if (!button) continue;
        button->SetInteractable(!is_sold);
        // Setup() runs repeatedly. Without RemoveAll(), each run would add another handler, and
        // one tap would start several purchases.
        button->Clicked.RemoveAll();
        button->Clicked.Add(this, &ShopItemBase::PurchaseItem);
    }
}

// At midnight, another offer may take this place while the player is being asked. They must get what they were asked
// about, or nothing.
void DailyStoreItem::PurchaseItemInternal() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // From here on, the purchase uses this copy; a later Setup() changes only Item.
    wanted_ = Item;
    // Nothing is paid for these two, so the player isn't asked.
    if (Item.CostType == Kind::Ad || Item.CostType == Kind::Free) return OnDailyPurchaseConfirmed();
    ShopUserInterface::Instance()->ShowPurchaseConfirmation(
        PictureOfReward(Item.Reward, Item.Reward.Quantity), NameOfReward(),
        UtilityMethods::LocaliseNumberSeperators(Item.CostValue), QuantityText ? QuantityText->Content() : "",
        Item.CostType, TooltipDesc(), false);
    ShowChances(Item.Reward);
    AddPurchaseConfirmationListeners([this] { OnDailyPurchaseConfirmed(); });
}

void DailyStoreItem::OnDailyPurchaseConfirmed() {
    // Free offers and ads come here without a question, but a pop-up that exists is closed and its
    // listeners removed in any case.
    if (ShopUserInterface::Instance()->PurchaseConfirmationPopUp) {
        ShopUserInterface::Instance()->HidePurchaseConfirmation();
        RemovePurchaseConfirmationListeners();
    }
    // The purchase has to wait for the ad; OnAdFinished() makes it.
    if (wanted_.CostType == Kind::Ad && CheckAdsReady()) return Ads::Instance()->ShowAd(AdPlacementId);
    Shop::Instance()->PurchaseDaily(DailyIndex, wanted_);
}

// ---- Offers that cost an ad ----

void DailyStoreItem::OnAdLoaded() {
    SetWords(CostTextComponent, Localise("LOC_WATCH_AD_TITLE_SHORT"));
}

void DailyStoreItem::OnAdFinished(AdFinishedResult result, const std::string&) {
    // An ad that was broken off or failed brings nothing and isn't counted as watched.
    if (result != AdFinishedResult::Finished) return;
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::AddWatched, 1);
    // Item may have changed while the ad was playing, so the offer that was tapped is bought.
    Shop::Instance()->PurchaseDaily(DailyIndex, wanted_);
}

void DailyStoreItem::OnDestroy() {
    if (!Ads::IsNull() && Item.CostType == Kind::Ad) Ads::Instance()->DeregisterAdListener(AdPlacementId);
}

// ---- Explanation of the offer ----

std::string DailyStoreItem::TooltipDesc() const {
    return UtilityMethods::ExplainReward(Item.Reward.RewardType, Item.Reward.ObjectId);
}

void DailyStoreItem::ShowInfo() {
    const std::string words = TooltipDesc();
    // Rewards without an explanation get no tooltip. The cast gives both branches of the choice
    // the same pointer type, which the conditional operator needs.
    if (!words.empty())
        ToolTipManager::Instance()->Show(words,
                                         ItemIconImage ? static_cast<engine::Component*>(ItemIconImage.Get()) : this,
                                         engine::Color(1, 1, 1), false);
}

}  // namespace game
