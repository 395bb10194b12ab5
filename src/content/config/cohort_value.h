#pragma once
// A setting that can differ between groups of players, to find out what plays best.
//
//   GConfig->KeyCapacity.GetValue(userData)

#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

class UserData;

// The player's group in a cohort; null for a player outside it.
const std::string* CohortGroupOf(const UserData& data, const std::string& cohort);

template <class T>
struct CohortOverride {
    std::string CohortGroup;
    T Value{};

    DESCRIBE(CohortOverride, fields(CohortGroup, Value))
};

template <class T>
struct CohortValue {
    T Base{};  // for everybody else
    std::string Cohort;
    std::vector<CohortOverride<T>> Overrides;  // the first of a group counts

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
