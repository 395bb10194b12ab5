#pragma once
// Who goes into a battle of the story: creatures that offer their help, and the team that suits it best.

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

// ---- Friendlings. Nobody comes to a place without a table of them, or before the player has got that far ----

// Different ones, up to so many. Their levels are around that of the player's leader.
std::vector<FriendlingOptionData> RollFriendlings(const NodeDataTableEntry& node, int leader_level, int count);
// One for a battle that begins without a choice.
std::optional<FriendlingOptionData> RollFriendling(const NodeDataTableEntry& node);

// ---- Teams ----

// Who suits a fight best: of each creature's own element against those of the enemies, and of its strength; of strength
// alone where there are none. Three ids, the best one first; fewer when the player has no more. Whoever goes at present
// stays where others are only as good.
std::vector<int> SuggestTeam(const std::vector<ElementType>& enemies, const std::vector<int>& present,
                             std::vector<std::shared_ptr<MonsterData>> creatures, const SuggestedTeamConfig& config);
std::vector<ElementType> ElementsOfEnemies(const BattleTableEntry& battle);  // of all rounds
std::vector<int> SuggestTeam(const BattleTableEntry& battle);                // out of all whom the player has
// Where the player has taken a suggestion that is weaker than his team was, he is told why, at that place.
void ExplainSuggestion(int rating_before, int rating_now, const engine::Component* place);

// The team that fights: the current one, or when somebody is missing in it, the first one without a gap. A player with
// few creatures has none like that: then it takes a single creature.
int FindFightingTeam(const UserData& user);
void UseFightingTeam(UserData& user);
bool HasFighters(const UserData& user);                // somebody is in the current team
std::vector<std::shared_ptr<MonsterData>> Fighters();  // whoever is in the player's current one

}  // namespace game
