#pragma once
// How the last fight in the arena ended, until the server has written it down. It lies on this device meanwhile: whoever
// loses the connection at the end of a fight, and then closes the game, hasn't lost what he has won.

#include <optional>
#include <string>

#include "data/messages/arena.h"

namespace game {

class UserPvPData;

struct KeptFight {
    std::string UserID;
    int Trophies = 0, FightsToday = 0;  // that the player had before this fight counted
    int OpponentTrophies = 0;
    int GlobalSeasonDay = 0, PlayerWinRounds = 0, OpponentWinRounds = 0;

    static void Keep(const MPvPBattleResult::CMsg& report);
    static void Forget();
    // None, if the server knows it: then the profile has changed since.
    static std::optional<KeptFight> Find(const UserPvPData& profile);
    void Report() const;

    DESCRIBE(KeptFight, fields(UserID, Trophies, FightsToday, OpponentTrophies, GlobalSeasonDay, PlayerWinRounds,
                               OpponentWinRounds))
};

}  // namespace game
