/*
 * Prepares the fields that all records share, and answers questions about their price and time.
 * PreProcess() derives the typed fields from the texts, then lets the derived class continue in
 * OnPreProcess(). Availability compares the derived times with the clock of TimerManager at each
 * call.
 */
#include "content/catalogue/content_data_object.h"

#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/parsing.h"
#include "engine/base/date.h"
#include "online/clock/timer_manager.h"

namespace game {

// Both limits are exclusive. The defaults, 0 and the largest double, leave a record without dates
// available.
bool ContentDataObject::Available() const {
    const double now = TimerManager::GetTime();
    return now > _AvailableBegin && now < _AvailableEnd;
}

double ContentDataObject::TimeRemaining() const {
    return _AvailableEnd - TimerManager::GetTime();
}

int ContentDataObject::GetCostType() const {
    return ZXObjectType::FromString(PromotionActive ? PromotionCostType : PurchaseCostType);
}

// This version ignores the choice of price, as it has only one.
int ContentDataObject::GetCostValue(int) const {
    return PromotionActive ? PromotionCostValue : PurchaseCostValue;
}

void ContentDataObject::PreProcess() {
    // Must come before Localise(), which overwrites the id.
    TrackingID = InterfaceName;
    Localise(InterfaceName);
    // An empty or unreadable date keeps the present value, which may have been read from the file.
    _AvailableBegin = ParseTime(AvailableFrom, _AvailableBegin);
    _AvailableEnd = ParseTime(AvailableUntil, _AvailableEnd);
    AssetBundleLoadType = engine::ParseEnum(LoadType, game::AssetBundleLoadType::Cached);
    Rarity = engine::ParseEnum(RarityString, ContentRarity::Common);
    // "A\nB" becomes "A|B" before it is split.
    CohortGroups = BarsForLineBreaks(CohortGroups);
    _CohortGroups = UtilityMethods::SplitToStrings(CohortGroups);
    // Comes last, so that overrides can use all fields derived above.
    OnPreProcess();
}

void ContentDataObject::Localise(std::string& text) {
    text = LocaliseOr(text, text);
}

std::string ContentDataObject::BarsForLineBreaks(std::string_view list) {
    return engine::Replace(list, "\n", "|");
}

void ContentDataObject::TakePID(std::string_view text) {
    PID = engine::ParseNumber<unsigned>(text).value_or(PID);
}

double ContentDataObject::ParseTime(const std::string& date, double otherwise) {
    if (date.empty()) return otherwise;
    const auto time = engine::ParseDate(date, engine::Zone::Local);
    return time ? time->TotalSeconds() : otherwise;
}

}  // namespace game
