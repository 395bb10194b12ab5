/*
 * Checks HttpGet with file addresses and with a small web server that runs on its own thread.
 * HttpGet returns at once, and its callback runs later on the main thread, out of RunPosted. The
 * tests therefore turn frames with RunFramesUntil until the answer is there, and Get wraps both
 * steps into one call that waits. The answers are then sorted into successes, HTTP errors and
 * network errors.
 */
#include "engine/platform/http.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "engine/platform/main_queue.h"
#include "engine/platform/temporary_data.h"

using namespace engine;

namespace {

// A web server on this machine. It answers one request after the other, but never one for "/silent", and takes its time
// for "/slow".
class LocalServer {
public:
    LocalServer() : listening_(socket(AF_INET, SOCK_STREAM, 0)) {
        // The port stays 0, so that the system picks a free one and test runs side by side don't
        // collide.
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(listening_, reinterpret_cast<sockaddr*>(&address), size), 0);
        EXPECT_EQ(listen(listening_, 16), 0);
        // Only after bind does the socket have its port, which is read back here for root_.
        getsockname(listening_, reinterpret_cast<sockaddr*>(&address), &size);
        root_ = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        // Started last, because Serve uses the listening socket. Clients that connect earlier wait
        // in its queue.
        thread_ = std::thread([this] { Serve(); });
    }
    ~LocalServer() {
        // Wakes the accept that Serve is blocked in and makes it fail, which ends the loop. The
        // socket is closed only after the join, so that the thread never works with a closed or
        // reused descriptor.
        shutdown(listening_, SHUT_RDWR);
        thread_.join();
        close(listening_);
    }
    std::string operator()(const std::string& path) const { return root_ + path; }

private:
    void Serve() {
        std::vector<int> silent;
        for (int client; (client = accept(listening_, nullptr, nullptr)) >= 0;) {
            char request[4096] = "";
            if (read(client, request, sizeof request - 1) <= 0) request[0] = 0;
            // In "GET /slow HTTP/1.1" the path starts at index 4 and the next space is at 9, which
            // gives 5 characters: "/slow".
            const std::string path = std::string(request).substr(4, std::string(request).find(' ', 4) - 4);
            if (path == "/silent") {
                // The connection is kept open, because closing it would end the request with an
                // error instead of leaving it without an answer.
                silent.push_back(client);
                continue;
            }
            if (path == "/slow") std::this_thread::sleep_for(std::chrono::milliseconds(20));
            // There is no Content-Length: the body ends where the connection is closed. Answer
            // stops before the empty line that ends the headers, so one more header fits in.
            const std::string answer = Answer(path) + "Connection: close\r\n\r\n" + "body of " + path;
            EXPECT_EQ(write(client, answer.data(), answer.size()), ssize_t(answer.size()));
            close(client);
        }
        for (int client : silent) close(client);
    }

    static std::string Answer(const std::string& path) {
        if (path == "/missing") return "HTTP/1.1 404 Not Found\r\n";
        if (path == "/moved") return "HTTP/1.1 302 Found\r\nLocation: /found\r\n";
        if (path == "/trap") return "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\n";
        return "HTTP/1.1 200 OK\r\n";
    }

    int listening_;
    std::string root_;
    std::thread thread_;
};

// The callbacks only run inside RunPosted, so merely sleeping would wait in vain. The limit of 20
// seconds turns a lost answer into a failed check instead of a test that hangs.
void RunFramesUntil(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end) {
        RunPosted();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(condition());
}

HttpResponse Get(const std::string& address, double timeout = 20) {
    HttpResponse result;
    bool arrived = false;
    HttpGet(
        address,
        [&](const HttpResponse& answer) {
            EXPECT_TRUE(OnMainThread());
            result = answer;
            arrived = true;
        },
        timeout);
    EXPECT_FALSE(arrived) << "the callback must not run before HttpGet returns";
    RunFramesUntil([&] { return arrived; });
    return result;
}

}  // namespace

TEST(Http, FetchesLocalFiles) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("ü 100% #1?.txt", "content"));
    ASSERT_TRUE(PlayerData().Write("empty", ""));
    // FileAddress has to escape this name: a bare "#" or "?" would cut the path short, and "%"
    // would start an escape sequence.
    const std::string address = FileAddress(PlayerData().PathOf("ü 100% #1?.txt"));
    EXPECT_EQ(Get(address).body, "content");
    EXPECT_EQ(Get(address + "?version=3").body, "content") << "the query should be ignored";
    // An empty file exists, but still doesn't count as a success.
    EXPECT_FALSE(Get(FileAddress(PlayerData().PathOf("empty"))).Succeeded());

    // The added "x" names a file that doesn't exist. It is reported like a web server's 404, not
    // as a network error.
    const HttpResponse missing = Get(address + "x");
    EXPECT_TRUE(missing.http_error && !missing.network_error && !missing.Succeeded());
    EXPECT_EQ(missing.status, 404);
    EXPECT_NE(missing.error, "");
}

TEST(Http, TellsHttpErrorsFromNetworkErrors) {
    std::string closed;
    {
        LocalServer server;
        // Kept beyond the life of the server, so that the request after this block meets a port
        // where nobody listens.
        closed = server("/found");
        // The redirect is followed without the caller noticing: the body is that of /found.
        const HttpResponse found = Get(server("/moved"));
        EXPECT_TRUE(found.Succeeded());
        EXPECT_EQ(found.body, "body of /found");

        const HttpResponse missing = Get(server("/missing"));
        EXPECT_TRUE(missing.http_error && !missing.network_error);
        EXPECT_EQ(missing.error, "HTTP status 404");

        // Running out of time, here after 50 ms, counts as a network error.
        EXPECT_TRUE(Get(server("/silent"), 0.05).network_error);
        EXPECT_TRUE(Get(server("/trap")).network_error) << "a server must not redirect to a local file";
    }
    EXPECT_TRUE(Get(closed).network_error);
    EXPECT_TRUE(Get("nonsense://address").network_error);
}

TEST(Http, RunsSeveralRequestsAtOnceAndCanCancelThem) {
    LocalServer server;
    int arrived = 0;
    auto count = [&](const HttpResponse& answer) { arrived += answer.Succeeded(); };
    HttpRequest silent =
        HttpGet(server("/silent"), [](const HttpResponse&) { ADD_FAILURE() << "a cancelled request was answered"; });
    constexpr int kRequests = 100;  // the server would drop that many connections, and needs two seconds for all
    // The server needs 100 × 20 ms = 2 s for all, but each request has only 1.5 s. All of them
    // arrive only if the time spent waiting for a turn doesn't count. The returned HttpRequest is
    // dropped, which must not cancel anything.
    for (int i = 0; i < kRequests; ++i) HttpGet(server("/slow"), count, 1.5);
    RunFramesUntil([&] { return arrived == kRequests; });
    EXPECT_TRUE(silent.IsRunning());
    silent.Cancel();
    // Cancelling twice, or cancelling an HttpRequest that was never started as below, does
    // nothing.
    silent.Cancel();
    EXPECT_FALSE(silent.IsRunning());
    HttpRequest().Cancel();
    // One more complete request gives a wrongly delivered answer to the cancelled one time to show
    // up.
    Get(server("/later"));
}

TEST(Http, OnlyLocalFilesAreFetchedWhileOffline) {
    TemporaryData data;
    ASSERT_TRUE(PlayerData().Write("file", "content"));
    LocalServer server;

    HttpResponse running;
    // Started while still online: going offline must also end requests that are already running.
    HttpGet(server("/found"), [&](const HttpResponse& answer) { running = answer; });
    SetNetworkReachable(false);
    EXPECT_TRUE(Get(server("/found")).network_error);
    RunFramesUntil([&] { return running.network_error; });
    EXPECT_TRUE(Get(FileAddress(PlayerData().PathOf("file"))).Succeeded());
    // The setting outlasts this test, so later ones would find the network switched off.
    SetNetworkReachable(true);
    EXPECT_TRUE(Get(server("/found")).Succeeded());
}
