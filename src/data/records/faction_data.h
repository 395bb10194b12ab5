#pragma once
// The members of the two houses, and the points that the houses have won in the latest seasons.

#include "core/record/data_object.h"
#include "data/records/pid_map.h"

namespace game {

struct FactionSeason {
    std::string SeasonID;                   // "2021March"
    std::vector<PIDToCount> FactionPoints;  // by house
    DESCRIBE(FactionSeason, fields(SeasonID, FactionPoints))
};

class FactionData final : public BaseDataObject<FactionData> {
public:
    std::vector<PIDToCount> Members;     // their number, by house
    std::vector<FactionSeason> Seasons;  // the latest first

    int GetPoints(unsigned factionID, const std::string& seasonID) const;   // 0 when there are none
    bool WonSeason(unsigned factionID, const std::string& seasonID) const;  // also true for a tie

    // Returns what a player's reputation is worth to this house. It counts for more in the house with fewer members.
    int CountFor(unsigned factionID, int reputation) const;

    DESCRIBE(FactionData, fields(Members, Seasons))
};

}  // namespace game
