#pragma once
// For whoever wants to see a fight in the arena, or to try many: the player's teams, and another Keeper to meet.

namespace game {

void FillArenaTeams();  // with the strongest that the player has, where a place is empty

// One of the 96, by number from the bottom of the house; with the teams for so many rounds.
void MeetRival(int number, int rounds);

}  // namespace game
