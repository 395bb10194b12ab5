#pragma once
// Everything that can be bought is one of these: what it is, what it costs, and a button. On the shelves of the market,
// in pop-ups, and on any other screen. Which record it sells says its template:
//
//   "ShopPackItem": { "ContentPID": "speckled_eggs", "Section": "Eggs", "TitleText": "Name", ... }

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/reward_data.h"
#include "content/types/ad_placement.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "shop/shop_section.h"
#include "ui/bundle_picture.h"

namespace game {

class ContentDataObject;
class ContentPremiumData;
class ContentShopPackData;
struct TransactionEventArgs;

class ShopItemBase : public engine::Component {
public:
    ItemNumber ContentPID;
    bool PopulateSelf = true;  // false: the template has filled it already
    ShopSection Section = ShopSection::None;
    AdPlacementID AdPlacementId = AdPlacementID::Invalid;
    std::vector<ItemNumber> PossiblePIDs;  // instead of one: see GetShopItemData
    bool AllowMissmatchedDates = false;
    bool LastChanceMode = false;  // also after its time
    const ContentDataObject* ShopItemData = nullptr;

    virtual void GetShopItemData();  // finds the record: the first one that is open, or the last one that is sold
    virtual void Setup();            // shows it; hides itself where there is nothing to sell
    virtual void Cleanup();          // its screen closes
    void PurchaseItem() { PurchaseItemInternal(); }

    virtual void PurchaseItemInternal();
    virtual std::string TooltipDesc() const;
    virtual void OnPurchaseConfirmed();
    virtual void OnPurchaseCancelled();
    virtual void SetButtonText();
    void AddPurchaseConfirmationListeners(std::function<void()> onConfirm);
    void RemovePurchaseConfirmationListeners();

    // ---- Pictures ----
    virtual void StartLoadingSpinner();
    virtual void CheckLoadingDone();
    engine::Async<void> LoadIcon(std::string IconPath, engine::Ref<engine::Image> imageToSet);
    engine::Async<void> LoadBundleImage(std::string imageName, std::string bundleName,
                                        engine::Ref<engine::Image> imageToSet);
    engine::Sprite TryGetIconFromCurrencyTable() const;
    static engine::Sprite TryGetIconFromCurrencyTable(int objectType, int quantity, unsigned pid);
    engine::Object* Picture() const { return ItemIconImage ? ItemIconImage->GetObject() : GetObject(); }

    DESCRIBE(ShopItemBase, base(engine::Component),
             fields(ContentPID, PopulateSelf, Section, AdPlacementId, PossiblePIDs, AllowMissmatchedDates, TitleText,
                    QuantityText, ItemIconImage, CurrencyIconImage, CostTextComponent, OldCostTextComponent,
                    ButtonComponent, New, Notification, BestValue, PctOff, PctOffText, PctMore, PctMoreText,
                    SaleBackground, Highlight, LoadingSpinner),
             method(PurchaseItem))

protected:
    void AskFor(const engine::Sprite& icon);
    void SetPrice(int costType, int costValue);

    engine::Ref<engine::Text> TitleText, QuantityText, CostTextComponent, OldCostTextComponent, PctOffText, PctMoreText;
    engine::Ref<engine::Image> ItemIconImage, CurrencyIconImage;
    engine::Ref<engine::Button> ButtonComponent;
    engine::Ref<engine::Object> New, Notification, BestValue, PctOff, PctMore, SaleBackground, Highlight,
        LoadingSpinner;
    bool ImageLoaded = false;

private:
    BundlePicture picture_;
};

// Gems, at the store's price.
class PremiumShopItem final : public ShopItemBase {
public:
    void Setup() override;
    void SetButtonText() override;
    void PurchaseItemInternal() override;

    DESCRIBE(PremiumShopItem, base(ShopItemBase))

private:
    const ContentPremiumData* PremiumData = nullptr;
};

// Several of something at once.
class ShopPackItem final : public ShopItemBase {
public:
    void Setup() override;
    void PurchaseItemInternal() override;
    std::string TooltipDesc() const override;
    void OnPurchaseConfirmed() override;
    void OnPurchaseCancelled() override;
    void Cleanup() override;

    DESCRIBE(ShopPackItem, base(ShopItemBase))

private:
    void OnTransactionComplete(const TransactionEventArgs& args);
    std::vector<RewardData> WhatIsIn() const;

    const ContentShopPackData* ShopData = nullptr;
};

// For screens that open without the market: fills its items whenever it shows.
class SetupShopItemOnShow final : public engine::Component {
public:
    std::vector<engine::Ref<ShopItemBase>> ShopItems;
    void OnEnable() override;

    DESCRIBE(SetupShopItemOnShow, base(engine::Component), fields(ShopItems))
};

// Opens the odds of the hatcheries.
class ShopInfoButton final : public engine::Component {
public:
    void OnInfoButtonPressed();

    DESCRIBE(ShopInfoButton, base(engine::Component), method(OnInfoButtonPressed))
};

}  // namespace game
