#pragma once

namespace game {

// Rounds won in a battle of the arena. As many on both sides is a defeat.
struct ArenaBattleResult {
    int PlayerWinRounds = 0, OpponentWinRounds = 0;
    void Initialise() { SetResult(0, 0); }
    void SetResult(int playerWinRounds, int opponentWinRounds) {
        PlayerWinRounds = playerWinRounds;
        OpponentWinRounds = opponentWinRounds;
    }
    bool IsPlayerWon() const { return PlayerWinRounds > OpponentWinRounds; }
};

}  // namespace game
