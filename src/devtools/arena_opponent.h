#pragma once
// Prepares fights in the arena for developers and trials: the player's teams, and an opponent.

namespace game {

void FillArenaTeams();  // fills empty places with the player's strongest creatures

// Makes one of the 96 invented players the opponent, with teams for this many rounds. Number 0 has the fewest trophies.
void MeetRival(int number, int rounds);

}  // namespace game
