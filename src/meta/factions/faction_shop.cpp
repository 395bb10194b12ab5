/*
 * Shows the packs that a house sells and what the player can pay with. When the pop-up is enabled,
 * it has each item fetch its data and set itself up, then writes the balances. While it is open,
 * finished transactions and claimed stashes write the balances again; disabling it ends both
 * subscriptions. Items hide themselves if the player can't use them, and explain themselves when
 * asked.
 */
#include "meta/factions/faction_shop.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/stash.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "engine/ui/image.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"
#include "meta/events/guest_stage.h"
#include "rewards/hud/reward_picture.h"
#include "shop/shop.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(FactionPackShopItem, FactionShopPopup)

// ---- An item of the shop ----

void FactionPackShopItem::Setup() {
    ShopItemBase::Setup();
    // The cast gives null if the item's data are of another kind. The methods below treat that as
    // nothing to describe.
    FactionPackData = dynamic_cast<const ContentFactionPackData*>(ShopItemData);
    if (DataLayer::Instance()->UserGameData->faction == 0) GetObject()->SetActive(false);
    // Boosters can only be activated on their own screen, which opens later in the story.
    const bool is_booster = FactionPackData && FactionPackData->Type == ZXObjectType::Booster;
    if (is_booster && !FeatureController::IsPlaceOpen(State::BoosterCollection())) GetObject()->SetActive(false);
    // Checked after both rules, so a hidden item gets no amount or picture.
    if (!FactionPackData || !GetObject()->ActiveSelf()) return;
    const ContentFactionPackData& pack = *FactionPackData;
    SetWords(QuantityText, WriteAmount(pack.QuantityValue()));
    SetPicture(ItemIconImage,
               PictureOfReward({.RewardType = pack.Type, .ObjectId = pack.ObjectID}, pack.QuantityValue()));
}

// For a creature the text is looked up under its MonsterID with "_desc" added, so an ID of "X1"
// gives "X1_desc". A creature missing from the catalogue gives an empty text, which ShowInfo takes
// as nothing to show.
std::string FactionPackShopItem::TooltipDesc() const {
    if (!FactionPackData) return "";
    const ContentFactionPackData& pack = *FactionPackData;
    const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(pack.ObjectID);
    if (pack.Type == ZXObjectType::Monster) return kind ? LocaliseOr(kind->MonsterID + "_desc") : "";
    return UtilityMethods::ExplainReward(pack.Type, pack.ObjectID);
}

// Creatures are handled first and get their details instead of a tooltip. An item without pack
// data ends up with an empty text, so no tooltip opens.
void FactionPackShopItem::ShowInfo() {
    if (FactionPackData && FactionPackData->Type == ZXObjectType::Monster)
        return ShowGuestInfo(GuestStage::Make(FactionPackData->ObjectID));
    const std::string words = TooltipDesc();
    if (!words.empty()) ToolTipManager::Instance()->Show(words, this, {}, false);
}

// ---- The shop ----

void FactionShopPopup::Show() {
    GetObject()->Get<engine::Popup>()->Open();
}

void FactionShopPopup::OnEnable() {
    for (auto* item : GetObject()->GetAllInChildren<FactionPackShopItem>(true)) {
        // Has to come before Setup, which reads the ShopItemData fetched here.
        item->GetShopItemData();
        item->Setup();
    }
    // The arguments are ignored: the balances are simply read again, whatever the outcome of the
    // transaction.
    Shop::Instance()->TransactionComplete.Add(this, [this](const TransactionEventArgs&) { ShowPurse(); });
    StashClaimed.Add(this, &FactionShopPopup::ShowPurse);
    ShowPurse();
}

// Undoes what OnEnable added; otherwise each opening would add another pair of listeners. The shop
// may already be gone at this point, hence the test.
void FactionShopPopup::OnDisable() {
    StashClaimed.RemoveAll(this);
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
}

// Reads the balances afresh on each call and keeps no copy, so it can be called at any time while
// the pop-up exists.
void FactionShopPopup::ShowPurse() {
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const int tokens = purse.GetCurrency(ZXObjectType::FactionToken, 0);
    GetObject()->Part<engine::Text>("Panel/Tokens/Amount").SetContent(UtilityMethods::LocaliseNumberSeperators(tokens));
    // The mana stones that the player has. Each element has its own kind; ElementType::All is the odd stone.
    engine::Object& stones = *GetObject()->Child("Panel/Content/Stones");
    // Depends on the order of ElementType: the values from Light to All must follow one another
    // without gaps, and All is included. The enumerator's name is also the name of the child, so
    // Light fills "Light/Sign" and "Light/Amount". Renaming either side alone breaks the link.
    for (int element = int(ElementType::Light); element <= int(ElementType::All); ++element) {
        const unsigned stone = ContentManaStoneData::GetManaStonePID(ElementType(element));
        const std::string name(engine::EnumName(ElementType(element)));
        stones.Part<engine::Image>(name + "/Sign")
            .SetSprite(PictureOfReward({.RewardType = ZXObjectType::ManaStone, .ObjectId = stone}));
        stones.Part<engine::Text>(name + "/Amount")
            .SetContent(WriteShortly(purse.GetCurrency(ZXObjectType::ManaStone, stone)));
    }
}

}  // namespace game
