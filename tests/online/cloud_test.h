#pragma once
// For tests that need a player, but not the whole game: a guest is signed in, and has no data in the cloud yet.

#include <nlohmann/json.hpp>

#include "data/storage/remote_data_saver.h"
#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"
#include "online/orvane_accounts.h"
#include "services/backend.h"

namespace game {

class CloudTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Start();
    }

    // Restarts the program, which signs in the same player again.
    void Restart() {
        engine::Loop::Restart();
        data_.Open();
        Start();
    }

    // Runs frames until the call has completed, and returns its result. Throws if the call has failed.
    template <class T>
    static T Wait(engine::Async<T> call) {
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return call.IsDone(); }, 10'000)) << "the call has not completed";
        return call.Result();
    }

    static RemoteDataSaver& Saver() { return *RemoteDataSaver::Instance(); }
    static services::RecordStore& Records() { return services::RecordStore::Of("DEV"); }
    // Returns everything that the cloud has for the player in a folder such as "user_data".
    static engine::Json Stored(const std::string& folder) {
        return Wait(Records().Get(folder + "/" + OrvaneAccounts::UserID())).value_or(nullptr);
    }

private:
    static void Start() {
        Wait(OrvaneAccounts::Instance()->InitialiseAccountsAsync());
        if (!OrvaneAccounts::Instance()->CurrentUser) Wait(OrvaneAccounts::Instance()->CreateGuestAccountAsync());
        Saver().Initialise();
    }

    engine::TemporaryData data_;
    std::shared_ptr<const void> served_ = services::backend::ScopedFunctions();  // removes the test's functions
};

}  // namespace game
