#pragma once
// The daily shop changes its offers several times a day. Client and server work them out by themselves, from the time.

#include <vector>

#include "data/records/daily_store_item_data.h"

namespace game {
class UserCurrencyData;
}

namespace game::ShopUtilities {

double GetTimeBlock();                 // when the present offers came: midnight in UTC, or so many full periods later
double TimeToNextDailyStoreRefresh();  // seconds
std::vector<DailyStoreItemData> GetDailyStoreItems(int dayAdjustment);  // today, or so many days later
bool IsSame(const DailyStoreItemData& a, const DailyStoreItemData& b);  // the same thing at the same price

// The player has bought what lay in this place then. An answer can come days later: what lies there now isn't sold.
void MarkSold(UserCurrencyData& purse, int index, double time);

}  // namespace game::ShopUtilities
