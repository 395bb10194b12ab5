#include "devtools/cheats_arena.h"

#include "persistence/orvane_accounts.h"

namespace game {

REGISTER(CheatsArena)

void CheatsArena::OnStart() {
    if (!DevelopersGame::IsOn) GetObject()->Destroy();
}

// What the server can't do has no reply.
engine::Routine CheatsArena::EndWaitWhenDone() {
    co_await engine::Until([] { return !Dispatcher::Instance()->IsServerBusy(); });
    ServerWait::Hide();
}

void CheatsArena::ResetArena() {
    ServerWait::Show();
    Dispatcher::Send(MCheatPvP::CMsg{.UserID = OrvaneAccounts::UserID()});
    Start(EndWaitWhenDone());
}

void CheatsArena::AddTrophies(int amount) {
    ServerWait::Show();
    Dispatcher::Send(MCheatPvPTrophies::CMsg{.UserID = OrvaneAccounts::UserID(), .Trophies = amount});
    Start(EndWaitWhenDone());
}

void CheatsArena::AddSeasonTrophies(int amount) {
    ServerWait::Show();
    Dispatcher::Send(MCheatAddSeasonTrophies::CMsg{.UserID = OrvaneAccounts::UserID(), .SeasonTrophies = amount});
    Start(EndWaitWhenDone());
}

void CheatsArena::AddFakePlayersInLeaderboard() {
    ServerWait::Show();
    Dispatcher::Send(MCheatAddFakeSeasonPlayers::CMsg{.UserID = OrvaneAccounts::UserID()});
    Start(EndWaitWhenDone());
}

}  // namespace game
