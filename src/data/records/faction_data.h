#pragma once
// How the two houses stand: their members, and their points of the latest seasons.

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
    std::vector<PIDToCount> Members;     // by house
    std::vector<FactionSeason> Seasons;  // the latest first

    int GetPoints(unsigned factionID, const std::string& seasonID) const;   // 0 when there are none
    bool WonSeason(unsigned factionID, const std::string& seasonID) const;  // also when both have as many

    // What somebody who brings so much is worth to a house: in the smaller one each voice counts for more.
    int CountFor(unsigned factionID, int reputation) const;

    DESCRIBE(FactionData, fields(Members, Seasons))
};

}  // namespace game
