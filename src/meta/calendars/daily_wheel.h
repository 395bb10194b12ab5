#pragma once
// The wheel of the day. Client and server roll it from the same seed, and so see the same one.

#include <memory>
#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

class UserData;

struct DailyWheel {
    std::vector<RewardData> Tokens;  // the player chooses one
    std::vector<RewardData> Prizes;  // in the order of the wheel; without a kind where a field is empty

    static bool IsLoaded();
    static int SeedOfToday();
    static DailyWheel Roll(int seed, std::shared_ptr<const UserData> user);

    // The chosen one takes the place of the token on the wheel. False when it has none.
    bool Put(const RewardData& token);
};

}  // namespace game
