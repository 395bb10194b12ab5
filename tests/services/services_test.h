#pragma once
// The fixture for tests of the services: a new machine without any player. The tests run the frames.

#include <nlohmann/json.hpp>

#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"
#include "services/backend.h"
#include "services/functions.h"

namespace services {

class ServicesTest : public EngineTest {
protected:
    // Runs frames until the call has completed, and returns its result. Throws if the call has failed.
    template <class T>
    static T Wait(Async<T> call) {
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return call.IsDone(); })) << "the call has not completed";
        return call.Result();
    }
    template <class T>
    static std::string Failure(Async<T> call) {
        try {
            Wait(call);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }

    static User SignInAsGuest(const std::string& guest, const std::string& app = "") {
        const Json token = Wait(Functions::Of(app).Call("requestGuestToken", {{"in", guest}}));
        return Wait(SignIn::Of(app).WithToken(token));
    }

    engine::TemporaryData data_;  // call Open() again to simulate a restart of the program
};

}  // namespace services
