#pragma once
// How an automated player makes the team stronger: food, promotions, new creatures, and the right team for a battle.
// See BeginnerBot.

#include <memory>
#include <vector>

namespace game {

class ContentGachaData;
class MonsterData;
struct BattleTableEntry;

namespace team_care {

// ---- Food ----

// Returns the creature to feed now: one of the team, otherwise one of the best others; null if there is none.
// With `saves`, the others get nothing while the team lacks coins.
std::shared_ptr<MonsterData> FindHungry(bool saves);
bool LacksStones(const MonsterData& monster);  // whether it can't grow for lack of mana stones of its element
// Returns whether the creature lacks only odd stones, which suit all elements, for its next level.
bool LacksOddStones(const MonsterData& monster);
// Returns whether this battle gives many stones of a kind that a creature of the team lacks.
bool BringsWhatIsMissing(int battle);

// ---- Grades ----

// Returns the creature to promote first, while the target's possible helpers still have too low a grade; null if none.
std::shared_ptr<MonsterData> FindFirstStep(const MonsterData& target);
// Promotes a creature of the team or of the best others. If their possible helpers still have too low a grade,
// promotes one of those first. Returns false if nothing can be promoted now.
bool Promote();

// ---- New creatures ----

// Returns the best hatchery that the player can afford; null if there is none, or no room for a creature. With `saves`,
// no coins are spent, and gems only if there are plenty.
const ContentGachaData* FindGacha(bool saves);
// Returns whether the player has the tickets and the room for a whole basket of eggs.
bool CanHatchBasket(const ContentGachaData& gacha);

// ---- Choosing a team ----

// Replaces the team with the three creatures that are strongest against the enemies of this battle. Returns false if
// they are the team already, or if the player has fewer than three creatures.
bool ChooseStrikers(const BattleTableEntry& battle);
void FormArenaTeams();  // from the player's best creatures, the first round's team first
int Strength();         // the total rating of the player's three best creatures

}  // namespace team_care
}  // namespace game
