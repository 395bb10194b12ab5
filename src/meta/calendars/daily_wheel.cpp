/*
 * Rolls the day's tokens and prizes in a way that can be repeated from a single number. The seed
 * depends only on the UTC day, and one random generator serves both tables in a fixed order, so
 * the same seed, tables and user data give the same wheel.
 */
#include "meta/calendars/daily_wheel.h"

#include <algorithm>

#include "content/types/object_type.h"
#include "data/records/user_data.h"
#include "loot/rollable_managers.h"
#include "online/clock/timer_manager.h"

namespace game {
namespace {

// Converts the rolled objects to rewards right away and in order, because converting some of them draws from `chance`.
std::vector<RewardData> RollTable(const char* name, engine::Random& chance, std::shared_ptr<const UserData> user) {
    std::vector<RewardData> rewards;
    const auto table = DailySpinRewardsRollableManager::Instance()->GetTable(name);
    if (!table) return rewards;
    if (table->OwningGroup) table->OwningGroup->SetConditionalData(user);
    for (const auto& rolled : table->Roll(1, &chance)) {
        auto* reward = dynamic_cast<IRewardConverter*>(rolled.get());
        // An object that can't be converted still takes up an entry, so that the prizes after it
        // keep their index.
        rewards.push_back(reward ? reward->ToReward(RewardSourceType::DailyBonus, "") : RewardData());
    }
    return rewards;
}

bool IsToken(const RewardData& reward) {
    return reward.RewardType == ZXObjectType::MonsterToken;
}

}  // namespace

bool DailyWheel::IsLoaded() {
    return DailySpinRewardsRollableManager::Instance()->IsInitialised;
}

int DailyWheel::SeedOfToday() {
    const auto day = std::uint64_t(TimerManager::GetDateTimeUTC().ticks / engine::kTicksPerDay);
    // Keeps the low 32 bits of the product and drops one, so the seed is never negative. Day 1
    // gives 1327217880, day 2 gives 506952113.
    return int(std::uint32_t(day * 2654435761u) >> 1);
}

DailyWheel DailyWheel::Roll(int seed, std::shared_ptr<const UserData> user) {
    engine::Random chance(seed);
    DailyWheel wheel;
    // Rolling the prizes first would change both results, because the two tables draw from the
    // same generator.
    wheel.Tokens = RollTable("_Daily_Spin_Tokens", chance, user);
    std::erase_if(wheel.Tokens, [](const RewardData& rolled) { return !IsToken(rolled); });
    wheel.Prizes = RollTable("DailySpin", chance, user);
    return wheel;
}

// The replacement is a token as well, so the next call finds the same field again.
bool DailyWheel::Put(const RewardData& token) {
    const auto place = std::ranges::find_if(Prizes, IsToken);
    if (place == Prizes.end()) return false;
    *place = token;
    return true;
}

}  // namespace game
