#pragma once
// The fixture for tests of the server without the rest of the game. A guest has logged in, and the test sends requests
// in place of the client.
//
//   const auto reply = Ask<MKeyRecharge>({.LastRechargeTime = 5});     // the UserID is filled in
//   EXPECT_EQ(Stored("user_keys")["_keys"], 5);                        // the record in the cloud

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/messages/session.h"
#include "data/messages/records.h"
#include "data/storage/data_encryption.h"
#include "devtools/developer_mode.h"
#include "engine/base/log.h"
#include "online/cloud_test.h"
#include "online/server_connector.h"
#include "server/core/dev_server.h"

namespace game {

// Lets failed assertions print "DailyBonusTimeSpoof" instead of the bytes of its number.
template <engine::DescribedEnum E>
void PrintTo(const E& value, std::ostream* out) {
    *out << engine::EnumName(value);
}

// Collects all messages of one type from the server.
template <class M>
class Received final : public ListenerHandlerComponent<IMessageHandler<M, MsgSender::Server>> {
public:
    std::vector<typename M::SMsg> Messages;

private:
    engine::Routine Handle(M::SMsg message) override {
        Messages.push_back(std::move(message));
        co_return;
    }
};

class ServerTest : public CloudTest {
protected:
    void SetUp() override {
        CloudTest::SetUp();
        ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
        DeveloperMode::IsOn = true;
        user = OrvaneAccounts::UserID();
        StartServer();
    }

    // Restarts the program, which then knows only what was stored.
    void Restart() {
        CloudTest::Restart();
        StartServer();
    }
    void LogIn() { Ask<MUserLogin>({.Account = DataEncryption::Instance()->Encrypt(user)}); }

    template <class M>
    static Received<M>& Listen() {
        return *engine::Object::Create("Client")->Add<Received<M>>();
    }

    // Sends a request and returns the reply.
    template <class M>
    typename M::SMsg Ask(typename M::CMsg request) {
        auto& received = Listen<M>();
        Send<M>(std::move(request));
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return !received.Messages.empty(); })) << M::Name() << " has no reply";
        return received.Messages.empty() ? typename M::SMsg() : received.Messages.front();
    }
    // Sends a request, and waits until the server has handled it, with or without a reply.
    template <class M>
    void Tell(typename M::CMsg request) {
        Send<M>(std::move(request));
        EXPECT_TRUE(engine::Loop::RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    }
    template <class M>
    void Send(typename M::CMsg request) {
        if constexpr (requires { request.UserID; })
            if (request.UserID.empty()) request.UserID = user;
        Dispatcher::Send(std::move(request));
    }

    // Writes a value directly to the cloud. Call LogIn after that, so that the server reads the record again.
    void Store(const std::string& folder, const std::string& member, const engine::Json& value) const {
        Wait(Records().Set(folder + "/" + user + "/" + member, value));
    }

    std::string user;

private:
    void StartServer() {
        ServerConnector::ForceInitSingleton();
        DevServer::ForceInitSingleton();
        DevServer::TouchSingletons();
        LogIn();
    }
};

}  // namespace game
