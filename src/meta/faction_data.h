#pragma once
// How the two houses stand: their members, and their points of the latest seasons.

#include "data/records/data_object.h"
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

    DESCRIBE(FactionData, fields(Members, Seasons))
};

}  // namespace game
