/*
 * Switches the game into a mode for developers and carries a shifted clock across restarts. Open
 * sets the flags and registers two made-up accounts; Begin, which does nothing while IsOn is
 * false, then prepares each new start of the game. The shift lives in seconds_ahead: MoveTime
 * changes and sends it, and Begin sends it again to the next server. The first Begin after Open
 * also starts writing a ready-made save for one of the accounts.
 */
#include "devtools/developer_mode.h"

#include <cstdlib>
#include <limits>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/base/dispatcher.h"
#include "data/messages/cheats.h"
#include "data/storage/remote_data_saver.h"
#include "data/upgrade/save_upgrade_controller.h"
#include "devtools/cheats_on_console.h"
#include "devtools/console/debug_console.h"
#include "devtools/test_player.h"
#include "engine/scene/template.h"
#include "online/server_connector.h"
#include "server/cloud/cached_saves.h"
#include "server/cloud/new_player_record.h"
#include "services/backend.h"
#include "services/identity_provider.h"
#include "services/record_store.h"
#include "services/sign_in.h"

namespace game {
namespace {

constexpr int kDay = 24 * 60 * 60;
// The total shift, not the last step. It outlives a restart of the game, so Begin can repeat it.
int seconds_ahead = 0;

// Tells the server how far the clock is ahead. The server forgets this whenever the game starts again.
void TellTime() {
    Dispatcher::Send(MCheatTime::CMsg{.TimeToAdd = seconds_ahead, .Reset = true});
}

// True from Open until the next Begin, so the save is prepared once and not at each start.
bool has_people = false;
const services::Credential kBarnaby{
    .provider = services::kFacebook, .account = "made-up-2", .name = "Barnaby Low", .email = "barnaby@example.org"};

// Gives the made-up Barnaby a save from another device, so that a player who links his account has to choose between
// two saves.
engine::Async<void> GiveBarnabyAPast() {
    services::SignIn& elsewhere = services::SignIn::Of("elsewhere");
    co_await elsewhere.Start();
    const std::string id = (co_await elsewhere.WithCredential(kBarnaby)).id;
    co_await elsewhere.SignOut();
    services::RecordStore& records = services::RecordStore::Of(std::string(engine::EnumName(ServerConnector::Env())));
    // An existing record means that he already has a save; going on would overwrite it.
    if (co_await records.Get("user_data/" + id)) co_return;

    TestPlayer barnaby;
    barnaby.user->lvl = 12;
    barnaby.user->ccb = 24;
    barnaby.user->CurrentChapterIndex = 2;
    barnaby.user->save = SaveUpgradeController::ServerSaveVersion();
    for (int battle = 0; battle < 24; ++battle)
        barnaby.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Silver);
    for (unsigned species = 0; species < 3; ++species) barnaby.AddMonster(species, 12, MonsterGrade::C);
    barnaby.user->monster_count = int(barnaby.monsters.size());
    barnaby.user->teams = "0,1,2";

    engine::Json save = engine::Json::object();
    for (const std::string_view type : RemoteDataSaver::StoredTypes()) {
        const std::string path = RemoteDataSaver::PathOf(type);
        // Keeps the path up to and including its slash and appends his id: "user_data/x" becomes
        // "user_data/" plus the id.
        save[path.substr(0, path.find('/') + 1) + id] = NewPlayerRecord(type);
    }
    // This record and the next are set after the loop, which could otherwise put blank ones in
    // their place.
    save["user_data/" + id] = engine::Json::parse(engine::ToJson(*barnaby.user));
    engine::Json& monsters = save["user_monster_collection/" + id] = engine::Json::object();
    for (const auto& monster : barnaby.monsters) monsters[monster->DBKey()] = monster->ToDBDictionary();
    // The reference named monsters points into save, so save can be moved only after the loop
    // above has filled it.
    co_await records.Update("", std::move(save));
}

// On this machine, each of two sign-in providers knows one of the made-up people.
void MeetMadeUpPeople() {
    using services::backend::SetProviderAccount;
    SetProviderAccount(services::kGoogle, services::Credential{.provider = services::kGoogle,
                                                               .account = "made-up-1",
                                                               .name = "Ottoline Reed",
                                                               .email = "ottoline@example.org"});
    // This has to be the credential that GiveBarnabyAPast uses, or linking would lead to an
    // account without that save.
    SetProviderAccount(services::kFacebook, kBarnaby);
}

}  // namespace

void DeveloperMode::Open() {
    IsOn = HasButtons = has_people = true;
    cloud::ServeCachedSaves();
    MeetMadeUpPeople();
}

void DeveloperMode::Begin() {
    if (!IsOn) return;
    CheatsOnConsoleSystem::ForceInitSingleton();
    if (seconds_ahead != 0) TellTime();
    if (std::exchange(has_people, false)) GiveBarnabyAPast();
}

void DeveloperMode::ToggleStatistics() {
    static engine::Ref<engine::Object> shown;
    if (shown)
        shown->Destroy();
    else
        shown = engine::Copy(engine::Template::Load("devtools/statistics"), DebugConsole::Instance()->GetObject());
}

void DeveloperMode::Tell(const std::string& text) {
    if (IsOn) DebugConsole::Instance()->Write(text);
}

void DeveloperMode::MoveTime(int days) {
    // Calculated in 64 bits, so that the check below sees the true sum. From 0, 24855 days make
    // 2147472000 seconds and fit into an int; 24856 days make 2147558400 and are refused.
    const std::int64_t ahead = days == 0 ? 0 : seconds_ahead + std::int64_t(days) * kDay;
    if (std::abs(ahead) > std::numeric_limits<int>::max())
        throw std::out_of_range("The clock can't be moved that far.");
    // Stored only after the check: a refused move leaves the old shift in force and sends nothing.
    seconds_ahead = int(ahead);
    TellTime();
}

}  // namespace game
