#pragma once
// What the server and the screens have to know alike about guests: how far the player is with somebody who comes for
// tasks, what his last chance costs, how strong a season's guest has become, and how long he waits at the door.

#include <memory>
#include <optional>

#include "content/catalogue/events.h"

namespace game {

class PlayerQuestData;
class UserChallengeEventData;

namespace UtilityMethods {

// ---- Guests who come for tasks ----
using Challenge = ContentChallengeEventData::Challenge;

std::shared_ptr<PlayerQuestData> GetChallengeQuest(const UserChallengeEventData& progress, int task);  // null for none
bool ChallengeReadyToClaim(const Challenge& challenge, const UserChallengeEventData& progress);
bool ChallengeClaimed(const Challenge& challenge, const UserChallengeEventData& progress);
bool AllChallengesDone(const ContentChallengeEventData& event, const UserChallengeEventData& progress);
// In gems: of the challenges that are neither claimed nor done.
int LastChancePrice(const ContentChallengeEventData& event, const UserChallengeEventData& progress);

// ---- Guests of a season ----
int GetGuestStrength(const ContentSeasonalEventData& season, int boosts);  // so many per cent more
// When the next one comes, and needs the place at the door. None when nobody is announced.
std::optional<double> GetNextSeasonBegin();

}  // namespace UtilityMethods
}  // namespace game
