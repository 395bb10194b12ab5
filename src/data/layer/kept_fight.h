#pragma once
// The result of the last fight in the arena, stored on this device until the server has recorded it. Otherwise a player
// who lost the connection at the end of a fight, and then closed the game, would lose what they had won.

#include <optional>
#include <string>

#include "data/messages/arena.h"

namespace game {

class UserPvPData;

struct KeptFight {
    std::string UserID;
    int Trophies = 0, FightsToday = 0;  // the player's, before this fight was counted
    int OpponentTrophies = 0;
    int GlobalSeasonDay = 0, PlayerWinRounds = 0, OpponentWinRounds = 0;

    static void Keep(const MPvPBattleResult::CMsg& report);
    static void Forget();
    // Returns this player's stored fight. If the profile has changed since, the fight counts as recorded: this function
    // deletes it and returns nothing.
    static std::optional<KeptFight> Find(const UserPvPData& profile);
    void Report() const;

    DESCRIBE(KeptFight, fields(UserID, Trophies, FightsToday, OpponentTrophies, GlobalSeasonDay, PlayerWinRounds,
                               OpponentWinRounds))
};

}  // namespace game
