#pragma once
// The divisions of players that there are, and how large their groups shall be. The server puts each player into one
// group of every division.

#include "core/record/data_object.h"

namespace game {

struct CohortGroup {
    std::string GroupName;
    float Percentage = 0;  // beside those of the other groups
    DESCRIBE(CohortGroup, fields(GroupName, Percentage))
};

struct CohortInfo {
    std::string CohortName;
    std::vector<CohortGroup> Groups;
    DESCRIBE(CohortInfo, fields(CohortName, Groups))
};

// A row of the file.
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
