/*
 * Gathers flat rows into one entry for each cohort name, in order of first appearance, so a
 * cohort's rows needn't be adjacent.
 */
#include "data/records/cohort_data.h"

#include <algorithm>

namespace game {

CohortData::CohortData(const std::vector<CohortRawData>& rows) {
    for (const CohortRawData& row : rows) {
        auto cohort = std::ranges::find(Cohorts, row.Cohort, &CohortInfo::CohortName);
        if (cohort == Cohorts.end()) cohort = Cohorts.insert(cohort, {.CohortName = row.Cohort});
        cohort->Groups.push_back({row.Group, row.Percentage});
    }
}

}  // namespace game
