#pragma once
// The arena's buttons for developers: begin anew, more trophies, more for the season, and players for empty boards.
// Each asks the server, which takes the input until it has done it. Then the arena opens afresh.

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

    DESCRIBE(CheatsArena, base(engine::Component),
             method(ResetArena, AddTrophies, AddSeasonTrophies, AddFakePlayersInLeaderboard))

private:
    template <class M>
    void Ask(typename M::CMsg request);
    engine::Routine ShowWhatHasChanged();
};

}  // namespace game
