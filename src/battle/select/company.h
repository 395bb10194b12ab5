#pragma once
// Picks creatures for a battle: friendlings that offer their help, and the team that suits the battle best.

#include <optional>
#include <vector>

#include "combat/team/friendling_option_data.h"
#include "content/types/vocabulary.h"
#include "data/records/team_data.h"

namespace engine {
class Component;
}

namespace game {

class MonsterData;
class UserData;
struct BattleTableEntry;
struct NodeDataTableEntry;
struct SuggestedTeamConfig;

// ---- Friendlings: none at a node without a table of them, or until the feature is unlocked ----

// Returns up to `count` friendlings of different species, with levels around that of the player's leader.
std::vector<FriendlingOptionData> RollFriendlings(const NodeDataTableEntry& node, int leader_level, int count);
// Returns one friendling for a quick battle, or none.
std::optional<FriendlingOptionData> RollFriendling(const NodeDataTableEntry& node);

// ---- Teams ----

// Returns the ids of the three creatures that suit a battle best, the best first; fewer if the player has no more. Each
// is rated by its strength and by its element against those of the enemies; without enemies, by strength alone.
// Creatures in `present` are preferred to others that are equally good. If they are the best, they keep their order.
// In any case, the first creature is one that the first enemy's element doesn't beat, if there is one among the three.
std::vector<int> SuggestTeam(const std::vector<ElementType>& enemies, const std::vector<int>& present,
                             std::vector<std::shared_ptr<MonsterData>> creatures, const SuggestedTeamConfig& config);
std::vector<ElementType> ElementsOfEnemies(const BattleTableEntry& battle);  // of all rounds
// Suggests a team from the player's whole collection. Empty if the battle has no enemies.
std::vector<int> SuggestTeam(const BattleTableEntry& battle);
// Returns the sum of the team's ratings, each weighted by the creature's element as in SuggestTeam().
float StrengthAgainst(const std::vector<ElementType>& enemies, const std::vector<int>& team);
// If the suggested team is weaker than the one that it has replaced, a tooltip at `place` tells the player why.
void ExplainSuggestion(int rating_before, int rating_now, const engine::Component* place);

// Returns the index of the team that fights: the current one if it is complete, otherwise the first complete one. If no
// team is complete, the current one fights, or the first team with a member if the current one is empty.
int FindFightingTeam(const UserData& user);
void UseFightingTeam(UserData& user);
bool HasFighters(const UserData& user);                // the current team isn't empty
std::vector<std::shared_ptr<MonsterData>> Fighters();  // the creatures in the player's current team

}  // namespace game
