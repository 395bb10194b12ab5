#pragma once
// The prizes on the daily wheel. Client and server roll them from the same seed, so they get the same ones.

#include <memory>
#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

class UserData;

struct DailyWheel {
    std::vector<RewardData> Tokens;  // the player puts one of them on the wheel
    std::vector<RewardData> Prizes;  // clockwise from the top; ZXObjectType::Invalid is an empty field

    static bool IsLoaded();
    static int SeedOfToday();
    static DailyWheel Roll(int seed, std::shared_ptr<const UserData> user);

    // Replaces the token among the prizes with this one. Returns false if no prize is a token.
    bool Put(const RewardData& token);
};

}  // namespace game
