#pragma once

namespace game {

// Rounds won in a battle of the arena. As many on both sides is a defeat.
struct ArenaBattleResult {
    int PlayerWinRounds = 0, OpponentWinRounds = 0;
    bool IsPlayerWon() const { return PlayerWinRounds > OpponentWinRounds; }
};

}  // namespace game
