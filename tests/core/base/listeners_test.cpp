/*
 * Checks singletons, message listeners and the dispatcher together. A CMsg passed to
 * Dispatcher::Send reaches PingServer, which sends back an SMsg with the count plus one, and
 * PingScreen stores it. Sending a request doesn't create the server, so tests that expect an
 * answer call PingServer::Instance() first. Destroyed objects disappear at the end of a frame,
 * which is why many checks follow a Step().
 */
#include "core/base/listeners.h"

#include "core/base/dispatcher.h"
#include "core/messages/define.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"

using namespace game;
using engine::Object;
using engine::Ref;
using engine::Loop::Step;

namespace {

MESSAGE(MPing, ANONYMOUS_REQUEST(int Count = 0;) REPLY(int Count = 0;))

// Answers requests with a negative count only in the next frame.
class PingServer final : public ListenerHandlerSingleton<PingServer, IMessageHandler<MPing, MsgSender::Client>> {
public:
    DESCRIBE(PingServer)
    engine::Routine Handle(MPing::CMsg request) override {
        // Handle has no co_await and so is an ordinary function: the exception leaves the call
        // itself, before there is a routine that could hold it.
        if (request.Count == 0) throw std::runtime_error("nothing to count");
        return Count(request);
    }
    int looks = 0;

private:
    engine::Routine Count(MPing::CMsg request) {
        // Waiting inside a second routine makes two levels that must both stop if the server is
        // destroyed. Other counts skip the wait and are answered during the call.
        if (request.Count < 0) co_await Look();
        Dispatcher::Send(MPing::SMsg{.Count = request.Count + 1});
    }
    engine::Routine Look() {
        co_await engine::NextFrame();
        // Counts how often the code after the wait was reached, which shows whether a task went
        // on.
        ++looks;
    }
};

class PingScreen final : public ListenerHandlerComponent<IMessageHandler<MPing, MsgSender::Server>> {
public:
    engine::Routine Handle(MPing::SMsg reply) override {
        received = reply.Count;
        // Makes this function a coroutine although it has nothing to wait for.
        co_return;
    }
    int received = 0;
};

// Keeper and Guest differ only in IPersistent, so a different fate of the two in a reload must
// come from that.
class Keeper final : public MonoSingleton<Keeper>, public IPersistent {
public:
    DESCRIBE(Keeper)
};
class Guest final : public MonoSingleton<Guest> {
public:
    DESCRIBE(Guest)
};

class ListenersTest : public EngineTest {};

}  // namespace

namespace game {
SYSTEM(PingServer)
SYSTEM(Keeper)
SYSTEM(Guest)
}  // namespace game

TEST_F(ListenersTest, SingletonIsCreatedOnceAndNamed) {
    EXPECT_TRUE(Guest::IsNull());
    Guest* guest = Guest::Instance();
    EXPECT_EQ(guest, Guest::Instance());
    EXPECT_EQ(guest->Name(), "(singleton) Guest");
    EXPECT_EQ(Object::FindAll<Guest>().size(), 1u);

    guest->ClearInstance();
    EXPECT_TRUE(Guest::IsNull());
    engine::LogCapture log;
    Object::Create("One")->Add<Guest>();
    Ref<Guest> twin = Object::Create("Two")->Add<Guest>();
    EXPECT_EQ(Guest::Instance()->Name(), "One");
    EXPECT_TRUE(log.Has("Something went really wrong One"));
    twin->GetObject()->Destroy();  // even a destroyed duplicate resets the instance; the next call searches again
    Step();
    EXPECT_TRUE(Guest::IsNull());
    EXPECT_EQ(Guest::Instance()->Name(), "(singleton) Guest");
}

TEST_F(ListenersTest, SystemOutlivesTheSceneThatUsedItFirst) {
    engine::Scene::AddSource([](std::string_view name, engine::Scene& scene) {
        if (name == "Harbour") Object::Create("Guest", scene)->Add<Guest>();
        return name == "Harbour";
    });
    const engine::Async<engine::Scene*> harbour = engine::Scene::Load("Harbour");
    engine::Loop::RunFrames(3);
    // Harbour is made the active scene before the server is first used, so a system that simply
    // joined the active scene would be unloaded with it.
    engine::Scene::SetActive(harbour.Result());
    const Ref<PingServer> server = PingServer::Instance();
    const Ref<Guest> guest = Guest::Instance();
    engine::Scene::Unload(harbour.Result());
    engine::Loop::RunFrames(3);
    EXPECT_EQ(PingServer::Instance(), server);
    // The Ref turns false once its object is gone, where a plain pointer would dangle.
    EXPECT_FALSE(guest) << "the guest was part of the unloaded scene";
}

TEST_F(ListenersTest, AReloadKeepsPersistentSingletons) {
    Ref<Guest> guest = Guest::Instance();
    Ref<Keeper> keeper = Keeper::Instance();
    MonoSingletonBase::ClearAllSingletons();
    Step();
    EXPECT_FALSE(guest);
    EXPECT_EQ(keeper, Keeper::Instance());
    // The list is empty although Keeper is still alive, so it can't be used to find the singletons
    // that survived.
    EXPECT_TRUE(MonoSingletonBase::ActiveMonoSingletons().empty());
}

TEST_F(ListenersTest, AReplyArrivesBeforeSendReturnsUnlessTheHandlerWaits) {
    PingServer::Instance();
    auto* screen = Object::Create("Screen")->Add<PingScreen>();
    Dispatcher::Send(MPing::CMsg{.Count = 1});
    EXPECT_EQ(screen->received, 2);
    // The server waits for the next frame, so the screen still holds the earlier 2. After Step()
    // the reply is -5 + 1 = -4.
    Dispatcher::Send(MPing::CMsg{.Count = -5});
    EXPECT_EQ(screen->received, 2);
    Step();
    EXPECT_EQ(screen->received, -4);
}

TEST_F(ListenersTest, OnlyTheLastRegisteredHandlerGetsReplies) {
    PingServer::Instance();
    auto* first = Object::Create("First")->Add<PingScreen>();
    auto* second = Object::Create("Second")->Add<PingScreen>();
    Dispatcher::Send(MPing::CMsg{.Count = 1});
    EXPECT_EQ(first->received, 0);
    EXPECT_EQ(second->received, 2);
    // When the second screen goes, the first one doesn't get its place back: its count remains 0
    // after the next reply.
    second->GetObject()->Destroy();
    Step();
    Dispatcher::Send(MPing::CMsg{.Count = 1});
    EXPECT_EQ(first->received, 0);

    // Neither registering a listener nor sending may fail while the dispatcher is inactive.
    Dispatcher::Instance()->GetObject()->SetActive(false);
    Object::Create("Third")->Add<PingScreen>();
    Dispatcher::Send(MPing::CMsg{.Count = 1});  // dropped silently
}

TEST_F(ListenersTest, RequestWithoutAHandlerIsLogged) {
    engine::LogCapture log;
    // No server was created in this test, and Send reports that instead of creating one.
    Dispatcher::Send(MPing::CMsg{.Count = 1});
    EXPECT_TRUE(log.Has("No class of the server handles the request MPing"));
}

TEST_F(ListenersTest, DuplicateSystemIsReportedAndGetsNoMessages) {
    PingServer::Instance();
    engine::LogCapture log;
    Object* twin = Object::Create("Twin");
    twin->Add<PingServer>();
    EXPECT_TRUE(log.Has("Something went really wrong Twin"));
    auto* screen = Object::Create("Screen")->Add<PingScreen>();
    Dispatcher::Send(MPing::CMsg{.Count = 1});
    EXPECT_EQ(screen->received, 2);
    twin->Destroy();
    Step();
    // Destroying the twin must not remove the registration of the real server, which still answers
    // 2 with 3.
    Dispatcher::Send(MPing::CMsg{.Count = 2});
    EXPECT_EQ(screen->received, 3);
}

TEST_F(ListenersTest, TaskOfAHandlerEndsWhenTheHandlerIsDestroyed) {
    PingServer* server = PingServer::Instance();
    auto* screen = Object::Create("Screen")->Add<PingScreen>();
    // The negative count leaves the task waiting in Look(), so the dispatcher counts the server as
    // busy.
    Dispatcher::Send(MPing::CMsg{.Count = -5});
    EXPECT_TRUE(Dispatcher::Instance()->IsServerBusy());
    server->Destroy();  // its memory stays until the frame ends
    // These two steps are called directly instead of Step(), so the waits are handled before the
    // frame ends. A task that wrongly went on would raise `looks`, which can still be read because
    // the server's memory exists.
    engine::task::BeginFrame();
    engine::task::RunFrameWaits();
    EXPECT_EQ(server->looks, 0);
    EXPECT_FALSE(Dispatcher::Instance()->IsServerBusy());
    EXPECT_EQ(screen->received, 0);
}

TEST_F(ListenersTest, ExceptionInAHandlerIsLoggedAndDoesNotReachTheSender) {
    PingServer::Instance();
    engine::LogCapture log;
    // An exception that got through Send would end the test here.
    Dispatcher::Send(MPing::CMsg{.Count = 0});
    EXPECT_TRUE(log.Has("nothing to count"));
}

// Destroys itself when it receives the reply.
class Question final : public ListenerHandlerComponent<IMessageHandler<MPing, MsgSender::Server>> {
    engine::Routine Handle(MPing::SMsg) override {
        GetObject()->Destroy();
        co_await engine::NextFrame();
        went_on = true;
    }

public:
    // Static, because the component no longer exists when the test reads it.
    static inline bool went_on = false;
};

TEST_F(ListenersTest, HandlerThatDestroysItselfStopsAtItsNextWait) {
    Object::Create("Question")->Add<Question>();
    // The reply is sent directly, so no server is needed.
    Dispatcher::Send(MPing::SMsg());
    Step();
    Step();
    EXPECT_FALSE(Question::went_on);
}
