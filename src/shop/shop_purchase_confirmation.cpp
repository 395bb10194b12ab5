/*
 * Fills the pop-up that asks about an item. Each SetShopItemDetails() first chooses between the
 * item's image, a token, a creature and the odds panel, hiding the others because they may still
 * be visible from an earlier question. The common texts and the currency then go through
 * SetGenericDetails(). That step also hides the egg's panel, so ShowChances() only has an effect
 * when it comes afterwards.
 */
#include "shop/shop_purchase_confirmation.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "frame/nav_bar_view.h"
#include "monsters/incubation/egg_popups.h"
#include "monsters/view/monster_widgets.h"
#include "rewards/gacha/gacha_drop_rates.h"

namespace game {

REGISTER(ShopPurchaseConfirmation)

void ShopPurchaseConfirmation::SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                                                  const std::string& itemQuantity, bool showCurrency,
                                                  const std::string& description) {
    SetPicture(ItemImage, itemIcon);
    SetShown(ItemImage, true);
    SetShown(Token, false);
    SetShown(MonsterItem, false);
    SetShown(GachaDropRatePanel, false);
    SetGenericDetails(itemName, itemQuantity, showCurrency, description);
}

void ShopPurchaseConfirmation::SetShopItemDetails(const engine::Sprite& itemIcon, const std::string& itemName,
                                                  const std::string& itemQuantity, const ContentGachaData& gachaData,
                                                  const std::vector<unsigned>& gachaPids, bool showCurrency,
                                                  const std::string& description) {
    // The plain version runs first and hides the odds panel; the lines below then undo part of its
    // work. With no PIDs or no panel, the question stays a plain one.
    SetShopItemDetails(itemIcon, itemName, itemQuantity, showCurrency, description);
    if (gachaPids.empty() || !GachaDropRatePanel) return;
    // Show() is given only PIDs, so the hatchery's data has to be registered before it.
    GachaDropRatePanel->RegisterGachaBundle(gachaData, {}, false);
    SetShown(GachaDropRatePanel, true);
    GachaDropRatePanel->Show(gachaPids);
    GachaDropRatePanel->ResetScroll();
    // Has to come after the plain version, which shows this background.
    SetShown(ItemBGGroup, false);
}

void ShopPurchaseConfirmation::SetShopItemDetails(int type, const ContentMonsterData* monsterTokenData,
                                                  int rarityTokenData, const std::string& itemName,
                                                  const std::string& itemQuantity, bool showCurrency,
                                                  const std::string& description) {
    SetShown(ItemImage, false);
    SetShown(GachaDropRatePanel, false);
    SetShown(Token, type == ZXObjectType::MonsterToken);
    if (Token && monsterTokenData) Token->SetMonster(*monsterTokenData);
    // Without a creature, the token shows only its rarity. rarityTokenData is used in this case
    // alone.
    if (Token && !monsterTokenData) Token->SetRarity(ContentRarity(rarityTokenData));
    SetShown(MonsterItem, type == ZXObjectType::Monster);
    if (monsterTokenData) SetPicture(MonsterItem, MonsterFactory::Instance()->GetMonsterSprite(*monsterTokenData));
    SetGenericDetails(itemName, itemQuantity, showCurrency, description);
}

void ShopPurchaseConfirmation::ShowChances(unsigned eggPID) {
    SetShown(EggInfoItem, true);
    if (EggInfoItem) EggInfoItem->Initialise(ContentLayer::GetDataObject<ContentSubCurrencyData>(eggPID));
}

void ShopPurchaseConfirmation::SetGenericDetails(const std::string& itemName, const std::string& itemQuantity,
                                                 bool showCurrency, const std::string& description) {
    SetWords(ItemNameText, itemName);
    // A single piece needs no number: "1" becomes empty, while "3" is shown. The comparison is
    // with the text as the caller formatted it.
    SetWords(QuantityAmount, itemQuantity == "1" ? "" : itemQuantity);
    SetWords(ItemDescription, description);
    SetShown(ItemDescription, !description.empty());
    // The general message and the description exclude each other, so exactly one of them is shown.
    SetShown(MsgText, description.empty());
    SetShown(EggInfoItem, false);
    SetShown(Currency, showCurrency);
    SetShown(ItemBGGroup, true);
    if (!showCurrency) return;  // for coins and gems, the bar above the question shows how many the player has
    // The bar may not exist, so it is looked up without being required. The pop-up passes itself,
    // and HidePurchaseConfirmation() passes the same pop-up when it closes.
    if (NavBarView* bars = NavBarView::Existing()) bars->CurrencyBarOverlayUI(false, this);
    const int held = DataLayer::Instance()->UserCurrencyData->GetCurrency(CurrencyType(), 0);
    SetWords(CurrencyText, UtilityMethods::LocaliseNumberSeperators(held));
    SetPicture(CurrencyIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(CurrencyType(), 0));
}

}  // namespace game
