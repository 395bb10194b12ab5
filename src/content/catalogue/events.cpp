#include "content/catalogue/events.h"

#include "core/clock/timer_manager.h"

namespace game {

REGISTER(ContentChallengeEventData, ContentSeasonalEventData, ContentFullScreenPopupData,
         ContentScheduledPushNotificationData)

bool ContentChallengeEventData::Challenge::Available() const {
    return TimerManager::GetTime() > AvailableBegin;
}

void ContentChallengeEventData::OnPreProcess() {
    for (Challenge& challenge : Challenges) challenge.AvailableBegin = ParseTime(challenge.AvailableFrom, 0);
}

}  // namespace game
