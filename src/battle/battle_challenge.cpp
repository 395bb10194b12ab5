/*
 * Turns the challenge table into objects, kept by id, and adds up the medals they can pay.
 * Initialise first waits for the player's record and the table, because each constructor asks the
 * record whether its challenge was met before. Afterwards, a battle can get the ids of its
 * challenges.
 */
#include "battle/battle_challenge.h"

#include <algorithm>

#include "content/localisation/localise_count.h"
#include "content/tables/challenges_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"

namespace game {

SYSTEM(BattleChallenges)

BattleChallengeBase::BattleChallengeBase(const ChallengeTableEntry& entry)
    : ID(entry.PID),
      OwningBattle(entry.BattlePID),
      RequiredValue(entry.challenge_value),
      Rewards(entry.Rewards),
      PrefixID(entry.prefix_id),
      SuffixID(entry.suffix_id) {
    const auto user = UtilityMethods::User();
    IsComplete = user && user->IsChallengeComplete(ID);
}

std::string BattleChallengeBase::Describe(const std::string& prefix, int value, const std::string& suffix) {
    std::string words = LocaliseOr(prefix);
    // A value of 1 or less is left out, so such a task consists of its words alone.
    if (value > 1) words += " " + WriteCount(value);
    if (!suffix.empty()) words += " " + LocaliseOr(suffix);
    return words;
}

engine::Routine BattleChallenges::Initialise() {
    if (Initialised) co_return;
    co_await engine::Until([] {
        return !DataLayer::IsNull() && DataLayer::Instance()->UserGameData && ChallengesDataTable::Instance()->IsLoaded;
    });
    for (const auto& [pid, entry] : ChallengesDataTable::Instance()->Data) GenerateBattleChallenge(*entry);
    // Runs over the finished challenges, not the table, so entries for which Make returned null
    // add no medals.
    for (const auto& [id, challenge] : Challenges)
        for (const RewardData& reward :
             UtilityMethods::GetRewardsFromString(challenge->Rewards, RewardSourceType::Invalid))
            if (reward.RewardType == ZXObjectType::Medal) TotalMedals += reward.Quantity;
    Initialised = true;
}

void BattleChallenges::GenerateBattleChallenge(const ChallengeTableEntry& entry) {
    // Kinds that can't be made are skipped, so Challenges never holds a null from here.
    if (std::unique_ptr<BattleChallengeBase> challenge = BattleChallengeBase::Make(entry))
        Challenges.TryAdd(entry.PID, std::move(challenge));
}

std::vector<int> BattleChallenges::GetChallengePIDsForBattle(int battlePID) const {
    std::vector<int> ids;
    for (const auto& [id, challenge] : Challenges)
        if (challenge->OwningBattle == battlePID) ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

}  // namespace game
