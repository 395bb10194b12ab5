#pragma once
// How somebody who plays by himself makes his team stronger: food, promotions, new creatures, and who goes into which
// battle. See Beginner.

#include <memory>
#include <vector>

namespace game {

class ContentGachaData;
class MonsterData;
struct BattleTableEntry;

namespace team_care {

// ---- Food ----

// A creature that can be fed now: of his team, else one of his best others. Null when there is none. `saves`: coins are
// for his team.
std::shared_ptr<MonsterData> FindHungry(bool saves);
bool LacksStones(const MonsterData& creature);     // of its element, and nothing else, to grow
bool LacksOddStones(const MonsterData& creature);  // for its next level, which needs nothing else but coins
// Whether this battle gives stones that somebody of his team lacks.
bool BringsWhatIsMissing(int battle);

// ---- Grades ----

// Promotes one of his team or of his best others, or somebody who can help them afterwards.
bool Promote();

// ---- New creatures ----

// The best hatchery that he can pay for; null when there is none. `saves`: he keeps his money for his team.
const ContentGachaData* FindHatchery(bool saves);
// Whether he has the tickets and the room for a whole basket of eggs.
bool CanHatchBasket(const ContentGachaData& hatchery);

// ---- Who fights ----

// Makes a team of those who hit hardest in this battle, instead of the one that the game suggests. False when they are
// his team already.
bool ChooseStrikers(const BattleTableEntry& battle);
int Strength();  // the rating of his three best creatures

}  // namespace team_care
}  // namespace game
