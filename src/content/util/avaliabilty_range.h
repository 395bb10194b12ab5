#pragma once
// The period in which some content is available.

#include <string>

#include "engine/base/date.h"
#include "engine/data/describe.h"

namespace game {

// Dates and times as text, in the player's time zone unless they name another one. An empty date is no limit.
struct AvaliabiltyRange {
    std::string AvaliableStart, AvaliableEnd;

    bool IsAvaliable() const;  // at the moment
    bool IsWithin(engine::DateTime date) const;
    bool IsEmpty() const { return AvaliableStart.empty() && AvaliableEnd.empty(); }

    DESCRIBE(AvaliabiltyRange, fields(AvaliableStart, AvaliableEnd))
};

}  // namespace game
