#pragma once
// How the two houses stand: their members, and their points of the latest seasons.

#include "data/records/data_object.h"

namespace game {

struct FactionCount {
    unsigned PID = 0;  // of the house
    int Count = 0;
    DESCRIBE(FactionCount, fields(PID, Count))
};

struct FactionSeason {
    std::string SeasonID;  // "2021March"
    std::vector<FactionCount> FactionPoints;
    DESCRIBE(FactionSeason, fields(SeasonID, FactionPoints))
};

class FactionData final : public BaseDataObject<FactionData> {
public:
    std::vector<FactionCount> Members;
    std::vector<FactionSeason> Seasons;  // the latest first

    DESCRIBE(FactionData, fields(Members, Seasons))
};

}  // namespace game
