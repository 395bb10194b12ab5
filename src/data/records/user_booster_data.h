#pragma once
// Boosters: those that the player owns, and those that run.

#include "content/types/rollable_data.h"
#include "content/types/vocabulary.h"
#include "core/record/data_object.h"
#include "data/records/pid_map.h"

namespace game {

struct PIDToExpirationTime {
    unsigned PID = 0;
    double ExpirationTime = 0;  // game time
    DESCRIBE(PIDToExpirationTime, fields(PID, ExpirationTime))
};

class UserBoosterData final : public BaseDataObject<UserBoosterData>, public IRollableConditionalData {
public:
    PIDCounts Boosters;                          // owned, and not started
    PIDMap<PIDToExpirationTime> ActiveBoosters;  // started; those that have run out stay until they are removed

    bool IsBoosterActivated(unsigned boosterPid) const;
    bool IsBoosterActivated(BoosterType boosterType) const;
    bool HasSufficientBooster(int amount, unsigned pid) const { return HasCount(Boosters, pid, amount); }
    int GetBoosterCount(unsigned pid) const { return GetCount(Boosters, pid); }
    double GetExpiryTimeOfActiveBooster(unsigned boosterPID) const;  // 0 for one that was never started

    void AddBooster(unsigned pid, int count);
    void RemoveBooster(unsigned pid, int count);
    void AddActiveBooster(unsigned pid);  // nothing while it is there
    void RemoveActiveBooster(unsigned pid) { ActiveBoosters.Remove(pid); }

    DESCRIBE(UserBoosterData, stored(Boosters, "_Boosters"), stored(ActiveBoosters, "_ActiveBoosters"))
};

}  // namespace game
