#pragma once
// For tests of the server with the content that ships: the whole game runs, and the test asks beside the client.

#include "game_test.h"
#include "online/orvane_accounts.h"
#include "server/server_test.h"

namespace game {

class AskingTest : public GameTest {
protected:
    // The reply.
    template <class M>
    static typename M::SMsg Ask(typename M::CMsg request = {}) {
        auto& received = *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<M>>();
        if constexpr (requires { request.UserID; }) request.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(request));
        EXPECT_TRUE(Run([&] { return !received.Messages.empty(); })) << M::Name() << " has no reply";
        return received.Messages.empty() ? typename M::SMsg() : received.Messages.front();
    }
};

}  // namespace game
