#pragma once
// Rules about guests that the server and the screens share. Guests are creatures that visit the player during an event:
// some set tasks, others stay for a season.

#include <memory>

#include "content/catalogue/events.h"

namespace game {

class PlayerQuestData;
class UserChallengeEventData;

namespace UtilityMethods {

// ---- Guests of challenge events, which set tasks ----
using Challenge = ContentChallengeEventData::Challenge;

// Returns the quest that counts the progress of a task; null if there is none.
std::shared_ptr<PlayerQuestData> GetChallengeQuest(const UserChallengeEventData& progress, int task);
bool ChallengeReadyToClaim(const Challenge& challenge, const UserChallengeEventData& progress);
bool ChallengeClaimed(const Challenge& challenge, const UserChallengeEventData& progress);
bool AllChallengesDone(const ContentChallengeEventData& event, const UserChallengeEventData& progress);
// The price in gems of all challenges that are neither complete nor claimed.
int LastChancePrice(const ContentChallengeEventData& event, const UserChallengeEventData& progress);

// ---- Guests of seasonal events ----
int GetGuestStrength(const ContentSeasonalEventData& season, int boosts);  // percent that its boosts add

}  // namespace UtilityMethods
}  // namespace game
