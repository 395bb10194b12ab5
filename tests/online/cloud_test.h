#pragma once
// For tests: a guest who is signed in, with nothing in the cloud yet, and no game around him.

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

    // The next start of the program signs in the same player.
    void Restart() {
        engine::Loop::Restart();
        data_.Open();
        Start();
    }

    // The answer of a call: frames pass until it is there. Throws when the call failed.
    template <class T>
    static T Wait(engine::Async<T> call) {
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return call.IsDone(); }, 10'000)) << "no answer";
        return call.Result();
    }

    static RemoteDataSaver& Saver() { return *RemoteDataSaver::Instance(); }
    static services::RecordStore& Records() { return services::RecordStore::Of("DEV"); }
    // All that the cloud has of the player, below a folder such as "user_data".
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
    std::shared_ptr<const void> served_ = services::backend::ServeForAWhile();  // a test's own functions end with it
};

}  // namespace game
