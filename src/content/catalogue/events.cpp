#include "content/catalogue/events.h"

#include "core/clock/timer_manager.h"
#include "engine/base/date.h"

namespace game {

REGISTER(ContentChallengeEventData, ContentSeasonalEventData, ContentFullScreenPopupData,
         ContentScheduledPushNotificationData)

namespace {
constexpr double kDay = 86400;
}

bool ContentChallengeEventData::Challenge::Available() const {
    return TimerManager::GetTime() > AvailableBegin;
}

void ContentChallengeEventData::OnPreProcess() {
    for (Challenge& challenge : Challenges) {
        const double opens = challenge.OpensOnDay > 0 ? _AvailableBegin + (challenge.OpensOnDay - 1) * kDay : 0;
        challenge.AvailableBegin = ParseTime(challenge.AvailableFrom, opens);
    }
}

// ---- They come back ----

void ContentChallengeEventData::Postpone(double seconds) {
    _AvailableBegin += seconds;
    _AvailableEnd += seconds;
    for (Challenge& challenge : Challenges) challenge.AvailableBegin += seconds;
}

void ContentSeasonalEventData::Postpone(double seconds) {
    _AvailableBegin += seconds;
    _AvailableEnd += seconds;
}

template <class Event>
void VisitsTable<Event>::PostLoad() {
    const double ahead = TimerManager::UtcNow().AddMonths(120).TotalSeconds();
    for (const auto& [pid, first] : typename ContentTable<Event>::Contents(this->ContentData)) {
        const double apart = first->ReturnsAfter * kDay;
        for (int visit = 1; apart > 0 && first->_AvailableBegin + visit * apart < ahead; ++visit) {
            Event& next = this->Add(pid + unsigned(visit));
            next = *first;
            next.PID = pid + unsigned(visit);
            next.Postpone(visit * apart);
        }
    }
}
template class VisitsTable<ContentSeasonalEventData>;
template class VisitsTable<ContentChallengeEventData>;

}  // namespace game
