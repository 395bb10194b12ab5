#pragma once
// The common part of all records of the catalogue: a number, a name, pictures, a price, and the time in which they are
// available. Records are read from the content files, prepared once, and never change after that, except for mutable
// fields, which are filled in while the game runs.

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

    unsigned PID = 0;           // its number, by which everything refers to it
    std::string InterfaceName;  // a text id; after PreProcess() the name itself

    // ---- Looks ----
    std::string AssetBundleName, PrefabResourcePath;  // where its model is
    std::string InterfaceImageName, BackgroundImageName, BackgroundShopImageName, ImageBundleName;
    std::string LoadType;

    // ---- Price ----
    bool AvailableShop = false;
    int Quantity = 1;              // how many the player gets for the price
    std::string PurchaseCostType;  // name of a ZXObjectType
    int PurchaseCostValue = 0;
    bool PromotionActive = false;   // true: PromotionCostType and PromotionCostValue replace the normal price
    std::string PromotionCostType;  // name of a ZXObjectType
    int PromotionCostValue = 0, PromotionDiscount = 0;
    bool New = false, BestValue = false;  // labels in the shop
    int PercentOff = 0, PercentMore = 0;  // numbers for further labels; 0: none

    // ---- Availability ----
    std::string AvailableFrom, AvailableUntil;  // dates; empty: no limit
    std::string RarityString;
    // Only for variants, which replace the default record for some groups of players.
    std::string CohortName, CohortGroups;
    bool ExcludeFromRollables = false, IsDeprecated = false;

    // ---- Derived from the fields above ----
    game::AssetBundleLoadType AssetBundleLoadType{};
    ContentRarity Rarity = ContentRarity::Common;
    std::vector<std::string> _CohortGroups;
    double _AvailableBegin = 0, _AvailableEnd = std::numeric_limits<double>::max();  // server time in seconds
    std::string TrackingID;  // the text id that InterfaceName had

    bool Available() const;
    double TimeRemaining() const;  // in seconds; below 0 once it has expired

    virtual int QuantityValue() const { return Quantity; }
    int GetCostType() const;                           // a ZXObjectType
    virtual int GetCostValue(int optional = 0) const;  // `optional` picks one where there are several prices

    // Prepares the record for use. Its table calls this once.
    void PreProcess();

    DESCRIBE(ContentDataObject,
             fields(PID, AssetBundleName, PrefabResourcePath, InterfaceImageName, BackgroundImageName,
                    BackgroundShopImageName, ImageBundleName, InterfaceName, ExcludeFromRollables, AvailableShop,
                    PurchaseCostType, PurchaseCostValue, PromotionActive, PromotionCostType, PromotionCostValue,
                    PromotionDiscount, Quantity, AvailableFrom, AvailableUntil, RarityString, CohortName, CohortGroups,
                    New, BestValue, PercentOff, PercentMore, IsDeprecated, LoadType, _AvailableBegin, _AvailableEnd))

protected:
    virtual void OnPreProcess() {}  // override to prepare further fields

    // ---- Helpers for OnPreProcess() ----
    static void Localise(std::string& text);  // replaces a text id with its text, if there is one
    static std::string BarsForLineBreaks(std::string_view list);
    void TakePID(std::string_view text);  // does nothing if the text isn't a number
    static double ParseTime(const std::string& date, double otherwise);
};

}  // namespace game
