#pragma once
// Picks creatures for a battle: friendlings that offer their help, and the team that suits the battle best.

#include <optional>
#include <vector>

#include "combat/team/friendling_option_data.h"
#include "content/types/vocabulary.h"
#include "data/records/team_data.h"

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

// Returns the ids of the creatures that suit a battle best, the best first; fewer if the player has no more. Each
// is rated by its strength and by its element against those of the enemies; without enemies, by strength alone.
std::vector<int> SuggestTeam(std::vector<ElementType> enemies,
                             const std::vector<std::shared_ptr<MonsterData>>& monsters,
                             const SuggestedTeamConfig& config, size_t count = kTeamSize);
std::vector<ElementType> ElementsOfEnemies(const BattleTableEntry& battle);  // of all rounds
// Suggests a team from the player's whole collection. Empty if the battle has no enemies.
std::vector<int> SuggestTeam(const BattleTableEntry& battle);
// Returns the index of the team that fights: the current one if it is complete, otherwise the first complete one. If no
// team is complete, the current one fights, or the first team with a member if the current one is empty.
int FindFightingTeam(const UserData& user);
void UseFightingTeam(UserData& user);
bool HasFighters(const UserData& user);                // the current team isn't empty
std::vector<std::shared_ptr<MonsterData>> Fighters();  // the creatures in the player's current team

}  // namespace game
