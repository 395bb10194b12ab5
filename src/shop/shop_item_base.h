#pragma once
// Items for sale, with a name, a price and a button. They are used in the market, in pop-ups, and on other screens. The
// template says which record an item sells:
//
//   "ShopPackItem": { "ContentPID": "one_speckled_egg", "Section": "Eggs", "TitleText": "Name", ... }

#include "content/catalogue/reward_data.h"
#include "content/catalogue/row_number.h"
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
    RowNumber ContentPID;
    bool PopulateSelf = true;  // false: the texts, pictures and the button are left to the template
    ShopSection Section = ShopSection::None;
    AdPlacementID AdPlacementId = AdPlacementID::Invalid;
    // Candidates for ContentPID. The last one that the shop has is chosen; with AllowMissmatchedDates, the first one
    // that is available now.
    std::vector<RowNumber> PossiblePIDs;
    bool AllowMissmatchedDates = false;
    bool LastChanceMode = false;  // can be bought even after its time
    const ContentDataObject* ShopItemData = nullptr;

    virtual void GetShopItemData();  // sets ShopItemData to what is for sale
    virtual void Setup();            // shows the item, or hides it if there is nothing to sell
    virtual void Cleanup();          // called when the market or a bundle's pop-up closes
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

    DESCRIBE(ShopItemBase, base(engine::Component),
             fields(ContentPID, PopulateSelf, Section, AdPlacementId, PossiblePIDs, AllowMissmatchedDates,
                    ItemIconImage, CostTextComponent, ButtonComponent, QuantityText, CurrencyIconImage, TitleText),
             optional(OldCostTextComponent, New, Notification, BestValue, PctOff, PctOffText, PctMore, PctMoreText,
                      SaleBackground, Highlight, LoadingSpinner),
             method(PurchaseItem))

protected:
    void AskFor(const engine::Sprite& icon);
    void ShowChances(const RewardData& good) const;  // in the question before the purchase, if this is an egg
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

// A pack of gems, sold by the device's store. There are none at present.
class PremiumShopItem final : public ShopItemBase {
public:
    void Setup() override;
    void SetButtonText() override;
    void PurchaseItemInternal() override;

    DESCRIBE(PremiumShopItem, base(ShopItemBase))

private:
    const ContentPremiumData* PremiumData = nullptr;
};

// A pack with one or more pieces of the same item.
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

// Sets up its items whenever it is enabled. For items outside the market, which sets up its own.
class SetupShopItemOnShow final : public engine::Component {
public:
    std::vector<engine::Ref<ShopItemBase>> ShopItems;
    void OnEnable() override;

    DESCRIBE(SetupShopItemOnShow, base(engine::Component), fields(ShopItems))
};

// A button that shows the odds of the hatcheries.
class ShopInfoButton final : public engine::Component {
public:
    void OnInfoButtonPressed();

    DESCRIBE(ShopInfoButton, base(engine::Component), method(OnInfoButtonPressed))
};

}  // namespace game
