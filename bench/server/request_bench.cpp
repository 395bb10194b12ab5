// Measures a request that changes one record, compared with just writing that record as it is stored. It may cost at
// most three times as much.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "data/messages/player.h"
#include "data/storage/data_encryption.h"
#include "data/storage/remote_data_saver.h"
#include "devtools/test_player.h"
#include "engine/core/loop.h"
#include "engine/platform/files.h"
#include "server/core/dev_server.h"
#include "server/users/dev_server_users.h"
#include "services/local/tree.h"
#include "start/fablecrest_orvane_accounts.h"

using namespace game;
using engine::Loop::RunUntil;

namespace {

// A guest account with the UserData of an experienced player. Its folder isn't a temporary one, which may be in memory.
class Player {
public:
    // The order matters: the accounts need the folder for the player's data, and the login needs
    // the ID of the guest. The record is stored before the server starts and the guest logs in, so
    // that both find an experienced player.
    Player() {
        std::filesystem::create_directories(root_);
        if (!engine::OpenPlayerData(root_)) std::abort();
        const auto start = OrvaneAccounts::Instance()->InitialiseAccountsAsync();
        // The accounts work asynchronously and only get on while the loop runs, so each step is
        // awaited before the next.
        RunUntil([&] { return start.IsDone(); });
        const auto guest = OrvaneAccounts::Instance()->CreateGuestAccountAsync();
        RunUntil([&] { return guest.IsDone(); });
        RemoteDataSaver::Instance()->Initialise();
        services::tree::Set("records/DEV/" + RemoteDataSaver::PathOf<UserData>(),
                            engine::Json::parse(engine::ToJson(*user)));
        DevServer::ForceInitSingleton();
        DevServer::TouchSingletons();
        Dispatcher::Send(MUserLogin::CMsg{.Account = DataEncryption::Instance()->Encrypt(OrvaneAccounts::UserID())});
    }
    // Closes the data first, so that nothing uses the folder any more when it is deleted.
    ~Player() {
        engine::ClosePlayerData();
        std::filesystem::remove_all(root_);
    }
    const std::shared_ptr<UserData> user = TestPlayer::Experienced().user;

private:
    const std::filesystem::path root_ = std::filesystem::current_path() / "bench-player";
};

Player& ThePlayer() {
    static Player player;
    return player;
}

void WriteStoredForm(benchmark::State& state) {
    UserData& user = *ThePlayer().user;
    const std::string path = "records/DEV/" + RemoteDataSaver::PathOf<UserData>();
    for (auto _ : state) {
        // Alternates between two values, e.g. 0 and 1, so that no pass writes what is already
        // stored.
        user.CurrentBattleTierID = 1 - user.CurrentBattleTierID;
        // Turning the record into text and parsing it is part of the measured time, as this is the
        // plain way to store it.
        services::tree::Set(path, engine::Json::parse(engine::ToJson(user)));
    }
}
BENCHMARK(WriteStoredForm)->Unit(benchmark::kMicrosecond);

void ChangeOneRecord(benchmark::State& state) {
    ThePlayer();
    MUserBattleTier::CMsg request = {.UserID = OrvaneAccounts::UserID()};
    for (auto _ : state) {
        request.BattleTier = 1 - request.BattleTier;
        Dispatcher::Send(request);
        // Sending alone doesn't complete the request. The pass ends when the server is no longer
        // busy, so its work is measured too.
        RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); });
    }
}
BENCHMARK(ChangeOneRecord)->Unit(benchmark::kMicrosecond);

void ChangeOneCreature(benchmark::State& state) {
    ThePlayer();
    int number = 0;
    for (auto _ : state) {
        // New records in each pass, so that each one loads and saves as a request of its own
        // would.
        const PlayerRecords player(OrvaneAccounts::UserID());
        const auto monsters = player.LoadData<MonsterInitData>();
        RunUntil([&] { return monsters.IsDone(); });
        // Fills the collection up to 600 if it has fewer. The size is read after the creature is
        // added, so in an empty list the IDs run from 1 to 600. This also ensures that there is a
        // first creature to change below.
        for (auto& list = monsters.Result()->DataList; list.size() < 600;) {
            list.push_back(std::make_shared<MonsterInitData>());
            list.back()->mid = int(list.size());
        }
        // The number grows with each pass, so there is a new level to save each time.
        monsters.Result()->DataList[0]->lvl = ++number;
        const auto end = player.PushData();
        RunUntil([&] { return end.IsDone(); });
    }
}
BENCHMARK(ChangeOneCreature)->Unit(benchmark::kMicrosecond);

}  // namespace
