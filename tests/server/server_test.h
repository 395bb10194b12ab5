#pragma once
// For tests of the server alone: a guest who has logged in, and a client that asks.
//
//   const auto reply = Ask<MKeyRecharge>({.LastRechargeTime = 5});     // the UserID is filled in
//   EXPECT_EQ(Stored("user_keys")["_keys"], 5);                        // what the cloud has

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/messages/session.h"
#include "data/messages/records.h"
#include "data/storage/data_encryption.h"
#include "devtools/developers_game.h"
#include "engine/base/log.h"
#include "online/cloud_test.h"
#include "online/server_connector.h"
#include "server/core/dev_server.h"

namespace game {

// A failure says "DailyBonusTimeSpoof", and not the bytes of its number.
template <engine::DescribedEnum E>
void PrintTo(const E& value, std::ostream* out) {
    *out << engine::EnumName(value);
}

// What the server has sent of one kind.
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
        DevelopersGame::IsOn = true;
        user = OrvaneAccounts::UserID();
        StartServer();
    }

    // The next start of the program: nothing is known but what was stored.
    void Restart() {
        CloudTest::Restart();
        StartServer();
    }
    void LogIn() { Ask<MUserLogin>({.Account = DataEncryption::Instance()->Encrypt(user)}); }

    template <class M>
    static Received<M>& Listen() {
        return *engine::Object::Create("Client")->Add<Received<M>>();
    }

    // The reply.
    template <class M>
    typename M::SMsg Ask(typename M::CMsg request) {
        auto& received = Listen<M>();
        Send<M>(std::move(request));
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return !received.Messages.empty(); })) << M::Name() << " has no reply";
        return received.Messages.empty() ? typename M::SMsg() : received.Messages.front();
    }
    // Without a reply: until the server has done it.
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

    // Puts it into the cloud as if it had been there. Log in again for the server to see it.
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
