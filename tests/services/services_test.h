#pragma once
// For tests: a fresh machine on which nobody has played yet, driven frame by frame.

#include <nlohmann/json.hpp>

#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"
#include "services/backend.h"
#include "services/functions.h"

namespace services {

class ServicesTest : public EngineTest {
protected:
    // The answer of a call: frames pass until it is there. Throws when the call failed.
    template <class T>
    static T Wait(Async<T> call) {
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return call.IsDone(); })) << "no answer";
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

    engine::TemporaryData data_;  // Open() it once more for the next start of the program
};

}  // namespace services
