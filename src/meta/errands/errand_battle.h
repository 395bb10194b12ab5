#pragma once
// Where an errand leads that is done in battles: some ask for one road, for certain creatures, or for certain enemies.
// The next battle of the story may be out of reach for those who count, or there is none any more.

#include "content/types/vocabulary.h"

namespace game {

struct ErrandBattle {
    QuestType Type = QuestType::Battle;
    BattleTier Tier = BattleTier::Normal;    // for Battle: the road that counts
    ElementType Element = ElementType::All;  // for DefeatBattle: of all who fight; for DefeatMonsters: of the enemies
};

// To the map. An errand for which any battle counts leads to the player's next one, however hard it is. Others, and all
// once he has won every battle, lead to the furthest that is open, fits, and is no stronger than those who may fight;
// to a boss only when he comes next, and anybody counts. Without such a battle the map opens where the player is.
void GoToBattleFor(const ErrandBattle& errand);

}  // namespace game
