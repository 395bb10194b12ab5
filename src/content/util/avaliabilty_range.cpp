/*
 * Checks a moment against two dates stored as text, which are parsed anew on each call; the
 * current moment comes from TimerManager.
 */
#include "content/util/avaliabilty_range.h"

#include "online/clock/timer_manager.h"

namespace game {

bool AvaliabiltyRange::IsAvaliable() const {
    return IsWithin(engine::DateTime::FromSeconds(TimerManager::GetTime()));
}

bool AvaliabiltyRange::IsWithin(engine::DateTime date) const {
    // An invalid date is no limit.
    const auto start = engine::ParseDate(AvaliableStart, engine::Zone::Local);
    const auto end = engine::ParseDate(AvaliableEnd, engine::Zone::Local);
    // Both ends belong to the period.
    return (!start || *start <= date) && (!end || date <= *end);
}

}  // namespace game
