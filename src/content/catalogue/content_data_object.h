#pragma once
// What all records of the catalogue have in common: a number, a name, pictures, a price, and a time in which they are
// offered. Records are read from the content files, prepared once, and never change after that; what is marked mutable
// is filled in while the game runs.

#include <limits>
#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/data/describe.h"

namespace game {

enum class AssetBundleLoadType;

class ContentDataObject {
public:
    virtual ~ContentDataObject() = default;

    unsigned PID = 0;           // its number in the whole catalogue
    std::string InterfaceName;  // the id of its name; once prepared, the name

    // ---- Looks ----
    std::string AssetBundleName, PrefabResourcePath;  // of its model
    std::string InterfaceImageName, BackgroundImageName, BackgroundShopImageName, ImageBundleName;
    std::string LoadType;

    // ---- Price ----
    bool AvailableShop = false;
    int Quantity = 1;              // in one purchase or reward
    std::string PurchaseCostType;  // a ZXObjectType, as the next one
    int PurchaseCostValue = 0;
    bool PromotionActive = false;  // then this price counts
    std::string PromotionCostType;
    int PromotionCostValue = 0, PromotionDiscount = 0;
    bool New = false, BestValue = false;  // labels in the shop, as the next two
    int PercentOff = 0, PercentMore = 0;

    // ---- Who can have it, and when ----
    std::string AvailableFrom, AvailableUntil;  // dates; for ever without them
    std::string RarityString;
    std::string CohortName, CohortGroups;  // a record for some groups of players only, in place of the usual one
    bool ExcludeFromRollables = false, IsDeprecated = false;

    // ---- What follows from these ----
    game::AssetBundleLoadType AssetBundleLoadType{};
    ContentRarity Rarity = ContentRarity::Common;
    std::vector<std::string> _CohortGroups;
    double _AvailableBegin = 0, _AvailableEnd = std::numeric_limits<double>::max();  // game time
    std::string TrackingID;                                                          // the id of its name

    bool Available() const;
    double TimeRemaining() const;  // in seconds; below 0 when its time is over

    virtual int QuantityValue() const { return Quantity; }
    int GetCostType() const;                           // a ZXObjectType
    virtual int GetCostValue(int optional = 0) const;  // for kinds with several prices: of which one

    // Makes the record ready for use. The table does this, once.
    void PreProcess();

    DESCRIBE(ContentDataObject,
             fields(PID, AssetBundleName, PrefabResourcePath, InterfaceImageName, BackgroundImageName,
                    BackgroundShopImageName, ImageBundleName, InterfaceName, ExcludeFromRollables, AvailableShop,
                    PurchaseCostType, PurchaseCostValue, PromotionActive, PromotionCostType, PromotionCostValue,
                    PromotionDiscount, Quantity, AvailableFrom, AvailableUntil, RarityString, CohortName, CohortGroups,
                    New, BestValue, PercentOff, PercentMore, IsDeprecated, LoadType, _AvailableBegin, _AvailableEnd))

protected:
    virtual void OnPreProcess() {}  // what the kinds of records add

    // ---- Help for them ----
    static void Localise(std::string& text);  // an id into its text; one without a text stays
    static std::string BarsForLineBreaks(std::string_view list);
    void TakePID(std::string_view text);  // if it is a number
    static double ParseTime(const std::string& date, double otherwise);
};

}  // namespace game
