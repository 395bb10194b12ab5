#pragma once
// A setting that can differ between groups of players, for experiments.
//
//   GConfig->KeyCapacity.GetValue(userData)

#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

class UserData;

// Returns the player's group in a cohort, or null if they aren't part of it.
const std::string* CohortGroupOf(const UserData& data, const std::string& cohort);

template <class T>
struct CohortOverride {
    std::string CohortGroup;
    T Value{};

    DESCRIBE(CohortOverride, fields(CohortGroup, Value))
};

template <class T>
struct CohortValue {
    T Base{};  // for players in none of the groups below
    std::string Cohort;
    std::vector<CohortOverride<T>> Overrides;  // if a group occurs twice, the first entry counts

    T GetValue(const UserData& data) const {
        const std::string* group = Overrides.empty() ? nullptr : CohortGroupOf(data, Cohort);
        if (group)
            for (const CohortOverride<T>& each : Overrides)
                if (each.CohortGroup == *group) return each.Value;
        return Base;
    }

    DESCRIBE(CohortValue, fields(Base, Cohort, Overrides))
};

}  // namespace game
