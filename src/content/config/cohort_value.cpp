/*
 * Searches a player's memberships for a cohort by its name; the first match gives the group.
 */
#include "content/config/cohort_value.h"

#include "data/records/user_data.h"

namespace game {

const std::string* CohortGroupOf(const UserData& data, const std::string& cohort) {
    for (const auto& membership : data.CohortData)
        if (*membership->CohortName == cohort) return &*membership->CohortValue;
    return nullptr;
}

}  // namespace game
