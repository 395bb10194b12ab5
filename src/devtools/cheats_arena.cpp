/*
 * Sends the arena's cheat requests and shows their outcome. Each button fills in a message and
 * passes it to Ask(), which blocks input, adds the user's ID, sends it, and starts the routine
 * that unblocks input and reopens the arena.
 */
#include "devtools/cheats_arena.h"

#include "devtools/console/debug_console.h"
#include "online/orvane_accounts.h"

namespace game {

REGISTER(CheatsArena)

template <class M>
void CheatsArena::Ask(typename M::CMsg request) {
    ServerWait::Show();
    request.UserID = OrvaneAccounts::UserID();
    Dispatcher::Send(std::move(request));
    Start(ShowWhatHasChanged());
}

// Waits until the server is idle, because it doesn't reply to requests that it can't fulfil.
engine::Routine CheatsArena::ShowWhatHasChanged() {
    co_await engine::Until([] { return !Dispatcher::Instance()->IsServerBusy(); });
    ServerWait::Hide();
    // This must come before Run(): the command "open" calls Refresh() before it changes the
    // screen, and so loads the new records.
    DebugConsole::Instance()->ExpectChanges();
    DebugConsole::Instance()->Run("open PvPArena");
}

void CheatsArena::ResetArena() {
    Ask<MCheatPvP>({});
}
void CheatsArena::AddTrophies(int amount) {
    Ask<MCheatPvPTrophies>({.Trophies = amount});
}
void CheatsArena::AddSeasonTrophies(int amount) {
    Ask<MCheatAddSeasonTrophies>({.SeasonTrophies = amount});
}
void CheatsArena::AddFakePlayersInLeaderboard() {
    Ask<MCheatAddFakeSeasonPlayers>({});
}

}  // namespace game
