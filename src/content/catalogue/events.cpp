/*
 * Works out when challenges open and adds the later visits of returning records. Opening times are
 * set during preparation, so PostLoad can copy finished records and only has to shift their times.
 */
#include "content/catalogue/events.h"

#include "content/catalogue/drafts.h"
#include "engine/base/date.h"
#include "online/clock/timer_manager.h"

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
        // Day 1 is the start of the event, and day 3 is 2 * 86400 seconds later. Without a day or
        // a date the result is 0, which counts as open.
        const double opens = challenge.OpensOnDay > 0 ? _AvailableBegin + (challenge.OpensOnDay - 1) * kDay : 0;
        challenge.AvailableBegin = ParseTime(challenge.AvailableFrom, opens);
    }
}

// ---- Records that return ----

template <class Record>
static void Postpone(Record& record, double seconds) {
    record._AvailableBegin += seconds;
    record._AvailableEnd += seconds;
    if constexpr (requires { record.Challenges; })
        for (auto& challenge : record.Challenges) challenge.AvailableBegin += seconds;
}

template <class Record>
void VisitsTable<Record>::PostLoad() {
    const double horizon = TimerManager::UtcNow().AddMonths(120).TotalSeconds();
    // The map is emptied and refilled because Add writes to it during the loop. PIDs 500, 501 and
    // 502 are the first three visits, so those after a returning record must stay free.
    for (const auto& [pid, first] : std::exchange(this->ContentData, {})) {
        this->ContentData[pid] = first;
        const double interval = first->ReturnsAfter * kDay;
        for (int visit = 1; interval > 0 && first->_AvailableBegin + visit * interval < horizon; ++visit) {
            Record& next = this->Add(pid + unsigned(visit));
            next = *first;
            // The copy has overwritten the PID that Add set.
            next.PID = pid + unsigned(visit);
            Postpone(next, visit * interval);
        }
    }
}
template class VisitsTable<ContentSeasonalEventData>;
template class VisitsTable<ContentChallengeEventData>;
template class VisitsTable<ContentTBDraftData>;

}  // namespace game
