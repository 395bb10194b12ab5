#pragma once
// For tests of the server alone: a guest who has logged in, and a client that asks.
//
//   const auto reply = Ask<MKeyRecharge>({.LastRechargeTime = 5});     // the UserID is filled in
//   EXPECT_EQ(Stored("user_keys")["_keys"], 5);                        // what the cloud has

#include <nlohmann/json.hpp>

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/records.h"
#include "data/messages/session.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"
#include "persistence/codec/data_encryption.h"
#include "persistence/orvane_accounts.h"
#include "persistence/remote_data_saver.h"
#include "persistence/server_connector.h"
#include "server/core/dev_server.h"
#include "services/record_store.h"

namespace game {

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

class ServerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        OrvaneAccounts::Instance()->CreateGuestAccountAsync();
        ASSERT_TRUE(engine::Loop::RunUntil([] { return !OrvaneAccounts::UserID().empty(); }));
        user = OrvaneAccounts::UserID();
        StartServer();
    }

    // As after a restart of the game: nothing is known but what was stored.
    void StartServer() {
        RemoteDataSaver::Instance()->Initialise();
        ServerConnector::ForceInitSingleton();
        DevServer::ForceInitSingleton();
        DevServer::TouchSingletons();
        LogIn();
    }
    void LogIn() { Ask<MUserLogin>({.Account = DataEncryption::Instance()->Encrypt(user)}); }

    template <class M>
    static Received<M>& Listen() {
        return *engine::Object::Create("Client")->Add<Received<M>>();
    }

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

    // What the cloud has of the player under this name; null when there is nothing.
    engine::Json Stored(const std::string& folder) const { return StoredAt(folder + "/" + user); }
    static engine::Json StoredAt(const std::string& path) {
        const auto found = services::RecordStore::Of("DEV").Get(path);
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return found.IsDone(); }));
        return found.Result().value_or(engine::Json());
    }
    void Store(const std::string& folder, const std::string& member, const engine::Json& value) const {
        const auto done = services::RecordStore::Of("DEV").Set(folder + "/" + user + "/" + member, value);
        EXPECT_TRUE(engine::Loop::RunUntil([&] { return done.IsDone(); }));
    }

    std::string user;

private:
    engine::TemporaryData data_;
};

}  // namespace game
