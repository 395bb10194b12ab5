#pragma once
// Finds a battle for quests that are done in battles. Some ask for a difficulty, for certain creatures or for certain
// enemies. Then the next battle of the story may not count, or may be too hard; and after the story there is none.

#include "content/types/quest_type.h"
#include "content/types/vocabulary.h"

namespace game {

struct ErrandBattle {
    QuestType Type = QuestType::Battle;
    BattleTier Tier = BattleTier::Normal;    // for Battle: the difficulty that counts
    ElementType Element = ElementType::All;  // for DefeatBattle: of the whole team; for DefeatMonsters: of the enemies
};

// Opens the map at a battle for the quest. If any battle counts, this is the player's next one, however hard it is. For
// other quests, and once all battles are won, it is the furthest open battle that counts and isn't stronger than the
// creatures that may fight. Bosses are left out, unless a boss is next and the quest asks for no element. If no battle
// fits, the map opens where the player is.
void GoToBattleFor(const ErrandBattle& errand);

}  // namespace game
