/*
 * Works out the daily shop's offers from the time and the content tables. GetTimeBlock() finds the
 * start of the current period, and GetDailyStoreItems() turns it into two seeds: one for the
 * week's mana stones, one for the period's other items. The drawn items pass through Offer, which
 * settles their prices and then sorts them. Client and server get the same list only if they draw
 * in the same order from the same seeds.
 */
#include "data/rules/shop_utilities.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "engine/base/random.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_managers.h"
#include "loot/rollable_metas.h"
#include "online/clock/timer_manager.h"

namespace game::ShopUtilities {
namespace {

constexpr int kWeekdayStones = 5, kWeekendStones = 2, kOtherItems = 5;  // how many are drawn from each table

int SeedOf(engine::DateTime time) {
    // Folds the 64 bits of the ticks into 32, so that both halves affect the seed. Halves of 1 and
    // 3, for example, give 1 ^ 3 = 2.
    return int(std::uint32_t(time.ticks) ^ std::uint32_t(std::uint64_t(time.ticks) >> 32));
}

Rollables Draw(const char* table, int count, engine::Random& chance) {
    const auto found = ShopDailyItemsRollableManager::Instance()->GetTable(table);
    // A missing table gives no items, and the shop then has fewer offers instead of failing.
    return found ? found->Roll(count, &chance) : Rollables();
}

const DailyStoreItemRollableMetaData* Price(const RollableObjectBase& item, size_t which) {
    return which < item.MetaDatas.size() ? dynamic_cast<DailyStoreItemRollableMetaData*>(item.MetaDatas[which].get())
                                         : nullptr;
}

// Only one offer should be free, and only one should cost an ad. Further ones use their second price, if there is one.
class Offer {
public:
    void Add(RollableObjectBase* item, bool with_second_price) {
        auto* goods = dynamic_cast<IRewardConverter*>(item);
        const auto* price = goods ? Price(*item, 0) : nullptr;
        // Items that can't become a reward, or that have no first price, get no slot.
        if (!price) return;
        const bool taken =
            (has_free_ && price->CostType == ZXObjectType::Free) || (has_ad_ && price->CostType == ZXObjectType::Ad);
        // If a free offer exists, a second item priced Free, then 100 coins, is offered for 100
        // coins. Without a second price it stays free.
        if (const auto* second = taken && with_second_price ? Price(*item, 1) : nullptr) price = second;
        has_free_ |= price->CostType == ZXObjectType::Free;
        has_ad_ |= price->CostType == ZXObjectType::Ad;
        slots_.push_back({goods->ToReward(RewardSourceType::DailyShop, ""), price->CostType, price->CostValue});
    }
    std::vector<DailyStoreItemData> Sorted() && {
        constexpr std::array kOrder = {ZXObjectType::Free, ZXObjectType::Ad, ZXObjectType::SoftCurrency,
                                       ZXObjectType::HardCurrency};
        // The sort must be stable, so that offers with the same kind of cost keep the order in
        // which they were drawn. A kind that isn't in kOrder gets position 4, after all the
        // others.
        std::ranges::stable_sort(slots_, {}, [&](const DailyStoreItemData& slot) {
            return std::ranges::find(kOrder, slot.CostType) - kOrder.begin();
        });
        return std::move(slots_);
    }

private:
    std::vector<DailyStoreItemData> slots_;
    bool has_free_ = false, has_ad_ = false;
};

}  // namespace

double GetTimeBlock() {
    const double now = TimerManager::GetTime(), period = Global::GConfig->DailyBonusRefreshTime;
    const double midnight = std::floor(now / 86400) * 86400;
    // At midnight exactly, the formula below would give ceil(0) - 1 = -1, a period too early. With
    // a period of 21600, 21600 seconds after midnight still gives block 0, and 21601 gives block
    // 1.
    if (period <= 0 || now == midnight) return midnight;
    return midnight + (std::ceil((now - midnight) / period) - 1) * period;  // the end of a period still belongs to it
}

double TimeToNextDailyStoreRefresh() {
    return GetTimeBlock() + Global::GConfig->DailyBonusRefreshTime - TimerManager::GetTime();
}

std::vector<DailyStoreItemData> GetDailyStoreItems(int dayAdjustment) {
    const engine::DateTime time = engine::DateTime::FromSeconds(GetTimeBlock()).AddDays(dayAdjustment);
    const int weekday = int(time.DayOfWeek());
    // The week's seed is taken from the Sunday on or before this day, at the same time of day.
    // Days from Sunday to Saturday therefore share it if their blocks begin at the same hour.
    engine::Random of_period(SeedOf(time)), of_week(SeedOf(time.AddDays(-weekday)));
    // Both tables are drawn on every day, because they share a generator: the weekend's stones
    // depend on the state in which the weekday draw leaves it.
    const Rollables week = Draw("ManaStonesDailyWeekdays", kWeekdayStones, of_week),
                    weekend = Draw("ManaStonesDailyWeekend", kWeekendStones, of_week);
    const bool is_weekend = weekday == 0 || weekday == 6;
    const Rollables& stones = is_weekend ? weekend : week;
    // Monday to Friday use stones 0 to 4; Saturday uses 0 and Sunday 1.
    const size_t of_today = is_weekend ? size_t(weekday == 0) : size_t(weekday - 1);

    Offer offer;
    if (of_today < stones.size() && dynamic_cast<ManaStoneRollableObject*>(stones[of_today].get()))
        offer.Add(stones[of_today].get(), false);
    for (const auto& item : Draw("DailyItemsRoot", kOtherItems, of_period)) offer.Add(item.get(), true);
    return std::move(offer).Sorted();
}

bool IsSame(const DailyStoreItemData& a, const DailyStoreItemData& b) {
    // Two slots are the same if these five fields match, whatever else they contain.
    const auto members = [](const DailyStoreItemData& slot) {
        return std::tie(slot.CostType, slot.CostValue, slot.Reward.ObjectId, slot.Reward.Quantity,
                        slot.Reward.RewardType);
    };
    return members(a) == members(b);
}

void MarkSold(UserCurrencyData& purse, int index, double time) {
    purse.MarkDailyItemPurchased(index);
    // The search result is dereferenced directly, so the call above must come first and leave an
    // entry with this index.
    std::ranges::find(*purse.DailyStorePurchases, index, &DailyStorePurchaseData::Index)->LastPurchaseTime = time;
}

}  // namespace game::ShopUtilities
