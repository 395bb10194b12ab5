#pragma once
// The daily shop changes its offers every GlobalConfig::DailyBonusRefreshTime seconds: once a day at present. Client
// and server each compute them from the time.

#include <vector>

#include "data/records/daily_store_item_data.h"

namespace game {
class UserCurrencyData;
}

namespace game::ShopUtilities {

double GetTimeBlock();                 // when the current offers began: at midnight UTC, or whole periods later
double TimeToNextDailyStoreRefresh();  // seconds
std::vector<DailyStoreItemData> GetDailyStoreItems(int dayAdjustment);  // `dayAdjustment`: days from now
bool IsSame(const DailyStoreItemData& a, const DailyStoreItemData& b);  // the same thing at the same price

// Marks the offer that was in this slot at `time` as sold. The reply can arrive days later; then the slot has a new
// offer, which stays for sale.
void MarkSold(UserCurrencyData& purse, int index, double time);

}  // namespace game::ShopUtilities
