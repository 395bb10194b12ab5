/*
 * Lists the packs that are on sale and lets the player buy them with tokens. Enabling the pop-up
 * collects the packs, and a row's index is also the index in packs_. Buy notes that index before
 * it calls the shop, and HandleBought uses it to find the card when the shop reports back.
 */
#include "meta/houses/faction_shop.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/util/object_type.h"
#include "data/util/time_text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/hud/presents.h"
#include "rewards/hud/reward_picture.h"

using engine::Text;

namespace game {

REGISTER(FactionShopPopup)

namespace {

// Describes a pack as a reward, so that the card and the flying picture are made from the same
// data.
RewardData WhatIsIn(const ContentFactionPackData& pack) {
    return {.RewardType = pack.Type, .Quantity = pack.QuantityValue(), .ObjectId = pack.ObjectID};
}

}  // namespace

void FactionShopPopup::Show() {
    GetObject()->Get<engine::Popup>()->Open();
}

void FactionShopPopup::OnEnable() {
    packs_.clear();
    // Stores pointers into the catalogue and no copies, so its table must outlive the list.
    for (const auto& [pid, pack] : ContentLayer::GetTableContents<ContentFactionPackData>())
        if (pack->AvailableShop && pack->Available()) packs_.push_back(&*pack);
    list->WhenTapped("Take", [this](int index) { Buy(index); });
    list->Show(int(packs_.size()), [this](engine::Object& card, int index) {
        const ContentFactionPackData& pack = *packs_[size_t(index)];
        card.Part<engine::Image>("Picture").SetSprite(PictureOfReward(WhatIsIn(pack), pack.QuantityValue()));
        card.Part<Text>("Name").SetContent(pack.InterfaceName);
        card.Part<Text>("Amount").SetContent("×" + engine::ToText(pack.QuantityValue()));
        card.Part<Text>("Take/Price/Cost").SetContent(UtilityMethods::LocaliseNumberSeperators(pack.GetCostValue()));
    });
    Shop::Instance()->TransactionComplete.Add(this, &FactionShopPopup::HandleBought);
    ShowPurse();
}

void FactionShopPopup::OnDisable() {
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
}

void FactionShopPopup::Buy(int index) {
    // One purchase at a time: a second tap would overwrite bought_ while the first is still under
    // way.
    if (Shop::Instance()->TransactionPending) return;
    bought_ = index;
    Shop::Instance()->PurchaseItem(*packs_[size_t(index)]);
}

// Takes the index and resets it to -1, so a transaction that didn't start here finds no card and
// only refreshes the purse. The same goes for a failed one. If row 2 was bought, index is 2 and
// the picture flies from that card.
void FactionShopPopup::HandleBought(const TransactionEventArgs& args) {
    const int index = std::exchange(bought_, -1);
    engine::Object* card = index < 0 ? nullptr : list->RowAt(index);
    ShowPurse();
    // RowAt may give no card, and then the purchase still counts but nothing flies.
    if (!args.Success || !card) return;
    FlyHome(WhatIsIn(*packs_[size_t(index)]), engine::Ref(card->Child("Picture")));
}

void FactionShopPopup::ShowPurse() {
    const int tokens = DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::FactionToken, 0);
    GetObject()->Part<Text>("Panel/Tokens/Amount").SetContent(UtilityMethods::LocaliseNumberSeperators(tokens));
}

}  // namespace game
