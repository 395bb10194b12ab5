#pragma once
// From when until when something of the content is there.

#include <string>

#include "engine/base/date.h"
#include "engine/data/describe.h"

namespace game {

// Dates and times as text; open at the end that is empty. Without a time zone they are the player's own.
struct AvaliabiltyRange {
    std::string AvaliableStart, AvaliableEnd;

    bool IsAvaliable() const;  // now
    bool IsWithin(engine::DateTime date) const;
    bool IsEmpty() const { return AvaliableStart.empty() && AvaliableEnd.empty(); }

    DESCRIBE(AvaliabiltyRange, fields(AvaliableStart, AvaliableEnd))
};

}  // namespace game
