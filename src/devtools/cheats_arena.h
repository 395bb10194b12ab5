#pragma once
// The developers' buttons in the arena: reset it, add trophies or season trophies, and add invented players to the
// leaderboards. Each sends a request, and input is blocked until the server is done. Then the arena reopens.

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
