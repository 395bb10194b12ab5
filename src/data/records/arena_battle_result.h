#pragma once

namespace game {

// The rounds that each side has won in an arena battle. A tie counts as a defeat.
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
