/*
 * Judges a player's progress in a challenge event, and the strength of a seasonal guest, from
 * content and the player's records, without changing either. A challenge is open, ready to claim
 * or claimed, and the totals over an event treat the last two alike.
 */
#include "data/rules/guests.h"

#include <algorithm>

#include "data/records/player_quest_data.h"
#include "data/records/user_challenge_event_data.h"
#include "engine/base/contains.h"

namespace game::UtilityMethods {

std::shared_ptr<PlayerQuestData> GetChallengeQuest(const UserChallengeEventData& progress, int task) {
    const auto& quests = *progress.ChallengeQuests;
    const auto found = std::ranges::find_if(quests, [&](const auto& quest) { return int(*quest->PID) == task; });
    return found == quests.end() ? nullptr : *found;
}

bool ChallengeReadyToClaim(const Challenge& challenge, const UserChallengeEventData& progress) {
    // A challenge without tasks counts as ready, since all_of is true for an empty list.
    return std::ranges::all_of(challenge.Tasks, [&](const Challenge::Task& task) {
        // An ignored task counts as done even if it has no quest; any other task without a quest
        // keeps the challenge open.
        if (engine::Contains(*progress.IgnoredChallengeTasks, task.PID)) return true;
        const auto quest = GetChallengeQuest(progress, task.PID);
        return quest && quest->Completed;
    });
}

bool ChallengeClaimed(const Challenge& challenge, const UserChallengeEventData& progress) {
    return engine::Contains(*progress.CompletedChallengeEventChallenges, challenge.PID);
}

bool AllChallengesDone(const ContentChallengeEventData& event, const UserChallengeEventData& progress) {
    return std::ranges::all_of(event.Challenges, [&](const Challenge& challenge) {
        return ChallengeClaimed(challenge, progress) || ChallengeReadyToClaim(challenge, progress);
    });
}

int LastChancePrice(const ContentChallengeEventData& event, const UserChallengeEventData& progress) {
    int price = 0;
    // With costs of 50, 80 and 30, the first claimed and the second ready, the price is 30.
    for (const Challenge& challenge : event.Challenges)
        if (!ChallengeClaimed(challenge, progress) && !ChallengeReadyToClaim(challenge, progress))
            price += challenge.Cost;
    return price;
}

int GetGuestStrength(const ContentSeasonalEventData& season, int boosts) {
    int strength = 0;
    // Boosts beyond the end of the list add nothing: increments of 5 and 10 give 15 for two boosts
    // and for nine.
    for (int i = 0; i < std::min(boosts, int(season.BoostIncrements.size())); ++i)
        strength += season.BoostIncrements[size_t(i)].Increment;
    return strength;
}

}  // namespace game::UtilityMethods
