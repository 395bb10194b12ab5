#pragma once
// The arena's buttons for developers: begin anew, more trophies, more for the season, and players for empty boards.
// Each asks the server, which takes the input until it has done it.

#include "devtools/cheats_on_console.h"

namespace game {

class CheatsArena final
    : public ListenerHandlerComponent<EndsWait<MCheatPvP>, EndsWait<MCheatPvPTrophies>,
                                      EndsWait<MCheatAddSeasonTrophies>, EndsWait<MCheatAddFakeSeasonPlayers>> {
public:
    void ResetArena();
    void AddTrophies(int amount);
    void AddSeasonTrophies(int amount);
    void AddFakePlayersInLeaderboard();

    void OnStart() override;  // in a player's game they are gone before anybody sees them

    DESCRIBE(CheatsArena, base(engine::Component),
             method(ResetArena, AddTrophies, AddSeasonTrophies, AddFakePlayersInLeaderboard))

private:
    engine::Routine EndWaitWhenDone();
};

}  // namespace game
