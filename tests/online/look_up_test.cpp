// Finding the address of the server. These tests only connect to this machine.
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/temporary_data.h"
#include "online/ip_router.h"
#include "online/tcp_client.h"

using namespace game;

class LookUpTest : public EngineTest {
protected:
    // SetDay() replaces a clock that is shared by the whole program, so it has to be put back for
    // the next test.
    void TearDown() override {
        engine::SetDeviceClock({});
        EngineTest::TearDown();
    }
    template <class T>
    static T Wait(engine::Async<T> call) {
        // Sleeps in real time as well as running frames, because the sockets and threads here do
        // not follow the engine's clock.
        while (!call.IsDone()) {
            engine::Loop::Step(0.001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return call.Result();
    }
    // Counts days from 1 January 1970, so day 0 is that date.
    static void SetDay(int day) {
        engine::SetDeviceClock([day] { return engine::kUnixEpoch + engine::TimeSpan::FromSeconds(day * 86'400.0); });
    }
    // Reads until the empty string that marks the end of the list. This also brings the router
    // back to its first address for the next call.
    static std::string Ranked() {
        std::string all;
        for (std::string ip = IPRouter::Instance()->GetAnotherIP(); !ip.empty();
             ip = IPRouter::Instance()->GetAnotherIP())
            all += ip + " ";
        return all;
    }

    // Lasts longer than Loop::Restart(), so the history that was saved before a restart can be
    // read after it.
    engine::TemporaryData data_;
    engine::LogCapture log;
};

TEST_F(LookUpTest, FastAndReliableAddressesComeFirst) {
    SetDay(100);
    IPRouter* router = IPRouter::Instance();
    // The numbers are connection times, so smaller is better, except that -1 is a failed attempt
    // and ranks last.
    router->SelectFastIP({{"far", 300}, {"near", 30}, {"dead", -1}, {"other", 900}});
    EXPECT_EQ(Ranked(), "near far other dead ");
    EXPECT_EQ(Ranked(), "near far other dead ") << "after the last address, the list starts again";
    engine::Loop::Restart();
    SetDay(101);
    // Fetches the router again, as `router` dates from before the restart. Addresses that are not
    // in this call still appear in the ranking, from their stored results.
    IPRouter::Instance()->SelectFastIP({{"far", -1}, {"new", 950}});
    EXPECT_EQ(Ranked(), "new far other near dead ") << "the results of earlier days count, too";
}

TEST_F(LookUpTest, HistoryOfAnAddressKeepsSevenDays) {
    IPAddressHistoryData address;
    for (int day = 1; day <= 8; ++day) address.AddHistory(50, day);
    EXPECT_EQ(address.historydata.size(), 7u);
    // New days go to the front. The eighth pushes out day 1, which leaves day 2 at the back.
    EXPECT_EQ(address.historydata.back().day, 2);
    IPAddressHistoryData shaky{.historydata = {{.connectSpeeds = {40, -1, 60, 0}, .day = 8}}};
    shaky.SetScore(10);
    EXPECT_EQ(shaky.historydata[0].score, 2.5);
    EXPECT_EQ(shaky.score, 1.25);
}

TEST_F(LookUpTest, LookUpCompletesDespiteADamagedFileOrAnInvalidAddress) {
    // Cut off in the middle of the list, so that it cannot be parsed. The look-up must still
    // complete.
    ASSERT_TRUE(engine::PlayerData().Write("IPRouter.json", "{\"ipAddresses\": [7"));
    EXPECT_EQ(Wait(IPRouter::Instance()->IPAddressRouter("127.0.0.1")), "127.0.0.1");
    // The empty part between the two dots makes the name invalid. The result is an empty string,
    // not an exception.
    EXPECT_EQ(Wait(IPRouter::Instance()->IPAddressRouter("not..a.host")), "");
    EXPECT_TRUE(log.Has("host error:"));
}

// A server that sends these bytes to its first caller.
class Speaker {
public:
    explicit Speaker(std::string bytes) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
        // Leaves the port at 0, so the system picks a free one, and getsockname() reads it back
        // below.
        sockaddr_in address = {.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(socket_, reinterpret_cast<sockaddr*>(&address), size), 0);
        // Listens before the thread starts, so a client can connect as soon as the constructor
        // returns, even if accept() has not been reached.
        EXPECT_EQ(listen(socket_, 1), 0);
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        // Copies the bytes, because the parameter may be gone before a caller arrives. Closing the
        // connection then marks the end of the answer.
        thread_ = std::jthread([this, bytes] {
            const int caller = accept(socket_, nullptr, nullptr);
            EXPECT_EQ(write(caller, bytes.data(), bytes.size()), ssize_t(bytes.size()));
            close(caller);
        });
    }
    ~Speaker() {
        // Joins here because members are destroyed after this body, when the socket would already
        // be closed under accept(). It waits for a caller, so a Speaker that nobody connects to
        // would block.
        thread_.join();
        close(socket_);
    }
    int port = 0;

private:
    int socket_;
    std::jthread thread_;
};

TEST_F(LookUpTest, LookUpServerNamesAServerAndAPort) {
    struct Case {
        std::string answer, domain;
        int port;
        bool warns;
    };
    // Long enough that the length needs two bytes. With "|4444" the text has 135 bytes, written as
    // 0x87 0x01: 7 + 1 * 128.
    const std::string long_name(130, 'a');
    // An answer is a length, in groups of 7 bits with the lowest first, and then "domain|port".
    // Empty parts are skipped, so "||" works like "|". The second case announces 136 bytes but has
    // 135. Three parts give no server, but no warning either. Port 99999 is above 65535, so it
    // stays 0 while the domain is kept. The last two are a length beyond 32 bits and no bytes at
    // all.
    for (const auto& [answer, domain, port, warns] :
         {Case{"\x0fplay.here||4444", "play.here", 4444, false}, Case{"\x88\x01" + long_name + "|4444", "", 0, true},
          Case{"\x87\x01" + long_name + "|4444", long_name, 4444, false},
          Case{"\x05"
               "a|b|1",
               "", 0, false},
          Case{"\x07"
               "a|99999",
               "a", 0, true},
          Case{"\xff\xff\xff\xff\xff\x01"
               "a|1",
               "", 0, true},
          Case{"", "", 0, true}}) {
        // Starts with a new client, so that a case that expects no domain and port 0 cannot see
        // the result of the one before.
        engine::Loop::Restart();
        // The log covers all cases, so only the increase during this one counts.
        const int warnings = log.Count(engine::LogLevel::Warning);
        const Speaker speaker(answer);
        Wait(TCPClient::Instance()->LookUp("127.0.0.1", speaker.port));
        EXPECT_EQ(TCPClient::Instance()->ConnectionDomain, domain) << answer;
        EXPECT_EQ(TCPClient::Instance()->ConnectionPort, port) << answer;
        EXPECT_EQ(log.Count(engine::LogLevel::Warning) > warnings, warns) << answer;
    }
}
