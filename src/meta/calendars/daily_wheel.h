#pragma once
// The wheel of the day. Client and server roll it from the same seed, and so see the same one.

#include "loot/reward_rollables.h"
#include "loot/rollable_object.h"

namespace game {

class UserData;

struct DailyWheel {
    std::vector<std::shared_ptr<MonsterTokenRollableObject>> Tokens;  // the player chooses one
    Rollables Prizes;                                                 // in the order of the wheel

    static bool IsLoaded();
    static int SeedOfToday();
    static DailyWheel Roll(int seed, std::shared_ptr<const UserData> user);

    // The chosen one takes the place of the token on the wheel. False when it has none.
    bool Put(const MonsterTokenRollableObject& token);
};

}  // namespace game
