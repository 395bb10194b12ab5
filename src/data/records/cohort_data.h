#pragma once
// Cohorts divide the players into random groups, to compare variants of the game. This record lists all cohorts and the
// sizes of their groups. The server puts each player into one group of every cohort.

#include "core/record/data_object.h"

namespace game {

struct CohortGroup {
    std::string GroupName;
    float Percentage = 0;  // a weight: the groups needn't add up to 100
    DESCRIBE(CohortGroup, fields(GroupName, Percentage))
};

struct CohortInfo {
    std::string CohortName;
    std::vector<CohortGroup> Groups;
    DESCRIBE(CohortInfo, fields(CohortName, Groups))
};

// A row of assets/content/player/cohorts.json.
struct CohortRawData {
    std::string Cohort, Group;
    float Percentage = 0;
    DESCRIBE(CohortRawData, fields(Cohort, Group, Percentage))
};

class CohortData final : public BaseDataObject<CohortData> {
public:
    std::vector<CohortInfo> Cohorts;

    CohortData() = default;
    explicit CohortData(const std::vector<CohortRawData>& rows);

    DESCRIBE(CohortData, fields(Cohorts))
};

}  // namespace game
