#pragma once
// The player's boosters: those that wait to be started, and those that are active.

#include "content/types/rollable_data.h"
#include "content/types/vocabulary.h"
#include "core/record/data_object.h"
#include "data/records/pid_map.h"

namespace game {

struct PIDToExpirationTime {
    unsigned PID = 0;
    double ExpirationTime = 0;  // server time
    DESCRIBE(PIDToExpirationTime, fields(PID, ExpirationTime))
};

class UserBoosterData final : public BaseDataObject<UserBoosterData>, public IRollableConditionalData {
public:
    PIDCounts Boosters;                          // owned, but not started
    PIDMap<PIDToExpirationTime> ActiveBoosters;  // started; expired ones stay until they are removed

    bool IsBoosterActivated(unsigned boosterPid) const;
    bool IsBoosterActivated(BoosterType boosterType) const;
    bool HasSufficientBooster(int amount, unsigned pid) const { return HasCount(Boosters, pid, amount); }
    int GetBoosterCount(unsigned pid) const { return GetCount(Boosters, pid); }
    double GetExpiryTimeOfActiveBooster(unsigned boosterPID) const;  // 0 if ActiveBoosters doesn't have it

    void AddBooster(unsigned pid, int count);
    void RemoveBooster(unsigned pid, int count);
    void AddActiveBooster(unsigned pid);  // no-op if ActiveBoosters has it already, even if it has expired
    void RemoveActiveBooster(unsigned pid) { ActiveBoosters.Remove(pid); }

    DESCRIBE(UserBoosterData, stored(Boosters, "_Boosters"), stored(ActiveBoosters, "_ActiveBoosters"))
};

}  // namespace game
