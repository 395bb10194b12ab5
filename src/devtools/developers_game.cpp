/*
 * Turns on the developers' way of playing and keeps the server's clock shifted across restarts.
 * Open registers two made-up players and sets IsOn, without which Begin and Tell do nothing.
 * MoveTime adds to the shift in seconds_ahead and sends the total; Begin sends that total again,
 * since each start brings a server with a fresh clock.
 */
#include "devtools/developers_game.h"

#include "core/base/dispatcher.h"
#include "data/messages/cheats.h"
#include "devtools/cheats_on_console.h"
#include "devtools/console/debug_console.h"
#include "server/cloud/cached_saves.h"
#include "services/backend.h"
#include "services/identity_provider.h"

namespace game {
namespace {

constexpr int kDay = 24 * 60 * 60;
int seconds_ahead = 0;

// The server has a new clock at each start of the game.
void TellTime() {
    // Sends the whole shift, not the last step: after MoveTime(1) and MoveTime(2) it is 259200
    // seconds.
    Dispatcher::Send(MCheatTime::CMsg{.TimeToAdd = seconds_ahead, .Reset = true});
}

// Whoever sits at this machine is both of them, each at a company of his own.
void MeetMadeUpPeople() {
    using services::backend::SetKnownPlayer;
    SetKnownPlayer(services::kGoogle, services::Credential{.provider = services::kGoogle,
                                                           .account = "made-up-1",
                                                           .name = "Ottoline Reed",
                                                           .email = "ottoline@example.org"});
    SetKnownPlayer(services::kFacebook, services::Credential{.provider = services::kFacebook,
                                                             .account = "made-up-2",
                                                             .name = "Barnaby Low",
                                                             .email = "barnaby@example.org"});
}

}  // namespace

void DevelopersGame::Open() {
    IsOn = true;
    cloud::ServeCachedSaves();
    MeetMadeUpPeople();
}

void DevelopersGame::Begin() {
    if (!IsOn) return;
    CheatsOnConsoleSystem::ForceInitSingleton();
    // Without a shift there is nothing to repeat, because a new server starts with the right time.
    if (seconds_ahead != 0) TellTime();
}

void DevelopersGame::Tell(const std::string& text) {
    if (IsOn) DebugConsole::Instance()->Write(text);
}

void DevelopersGame::MoveTime(int days) {
    // Steps add up, and negative ones go back: 2 and then -1 leave a shift of one day, 86400
    // seconds.
    seconds_ahead = days == 0 ? 0 : seconds_ahead + days * kDay;
    TellTime();
}

}  // namespace game
