#pragma once
// The fixture for tests of the server with the shipped content. The whole game is running, and the test sends requests
// in addition to the client.

#include "game_test.h"
#include "online/orvane_accounts.h"
#include "server/server_test.h"

namespace game {

class AskingTest : public GameTest {
protected:
    // Sends a request and returns the reply.
    template <class M>
    static typename M::SMsg Ask(typename M::CMsg request = {}) {
        auto& received = *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<M>>();
        if constexpr (requires { request.UserID; }) request.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(request));
        EXPECT_TRUE(RunUntil([&] { return !received.Messages.empty(); })) << M::Name() << " has no reply";
        return received.Messages.empty() ? typename M::SMsg() : received.Messages.front();
    }
};

}  // namespace game
