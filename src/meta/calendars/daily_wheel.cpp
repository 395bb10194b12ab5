#include "meta/calendars/daily_wheel.h"

#include "core/clock/timer_manager.h"
#include "data/records/user_data.h"
#include "loot/rollable_managers.h"

namespace game {
namespace {

Rollables RollTable(const char* name, engine::Random& chance, std::shared_ptr<const UserData> user) {
    const auto table = DailySpinRewardsRollableManager::Instance()->GetTable(name);
    if (!table) return {};
    if (table->OwningGroup) table->OwningGroup->SetConditionalData(user);
    return table->Roll(1, &chance);
}

}  // namespace

bool DailyWheel::IsLoaded() {
    return DailySpinRewardsRollableManager::Instance()->IsInitialised;
}

int DailyWheel::SeedOfToday() {
    const auto day = std::uint64_t(TimerManager::GetDateTimeUTC().ticks / engine::kTicksPerDay);
    return int(std::uint32_t(day * 2654435761u) >> 1);
}

DailyWheel DailyWheel::Roll(int seed, std::shared_ptr<const UserData> user) {
    engine::Random chance(seed);
    DailyWheel wheel;
    for (const auto& rolled : RollTable("_Daily_Spin_Tokens", chance, user))
        if (auto token = std::dynamic_pointer_cast<MonsterTokenRollableObject>(rolled))
            wheel.Tokens.push_back(std::move(token));
    wheel.Prizes = RollTable("DailySpin", chance, user);
    return wheel;
}

bool DailyWheel::Put(const MonsterTokenRollableObject& token) {
    for (const auto& prize : Prizes)
        if (auto* place = dynamic_cast<MonsterTokenRollableObject*>(prize.get())) {
            place->PID = token.PID;
            place->SetQuantity(token.Quantity());
            return true;
        }
    return false;
}

}  // namespace game
