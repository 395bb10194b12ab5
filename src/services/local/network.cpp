/*
 * Looks up hosts, measures how fast they respond and reads short texts from them over TCP. These
 * jobs block, so Machines runs each on a thread of its own through Elsewhere, while the caller's
 * coroutine sleeps. The result or a ServiceError is posted to the main thread, which completes
 * what the caller awaits. Inside a job, Find fills an Addresses and a Connection is opened to the
 * first entry.
 */
#include "services/network.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <future>

#include "engine/platform/main_queue.h"
#include "services/local/local_service.h"

namespace services {
namespace {

using Clock = std::chrono::steady_clock;

constexpr auto kConnectionTimeout = std::chrono::seconds(2);
constexpr auto kFinished = std::future_status::ready;
constexpr int kEchoPort = 7;
constexpr size_t kLongestText = 1024;  // bytes

// Owns the list from getaddrinfo, so that it is freed on exceptions too.
struct Addresses {
    addrinfo* first = nullptr;
    ~Addresses() { freeaddrinfo(first); }
};

// Fills the caller's object instead of returning one, because a copy of Addresses would free the
// same list twice.
void Find(Addresses& addresses, const std::string& host, int port) {
    // Both IPv4 and IPv6 are welcome. Without the socket type, an address could be listed once for
    // each type.
    const addrinfo wish = {.ai_family = AF_UNSPEC, .ai_socktype = SOCK_STREAM};
    const int problem = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wish, &addresses.first);
    if (problem != 0) throw ServiceError(host + ": " + gai_strerror(problem));
}

std::string ToText(const sockaddr* address) {
    char text[INET6_ADDRSTRLEN] = "";
    // The two families keep the number at different places in their structures. The buffer is long
    // enough for either.
    const void* number = address->sa_family == AF_INET6
                             ? static_cast<const void*>(&reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr)
                             : &reinterpret_cast<const sockaddr_in*>(address)->sin_addr;
    inet_ntop(address->sa_family, number, text, sizeof text);
    return text;
}

// A connection that throws if opening it and reading from it take longer than kConnectionTimeout in total.
class Connection {
public:
    // The socket doesn't block, so connect usually returns EINPROGRESS at once and Wait can
    // enforce the time limit. Failures to connect don't throw but are kept for Refusal, because
    // for a ping a refusal is a result.
    explicit Connection(const addrinfo& address)
        : socket_{socket(address.ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)} {
        if (connect(socket_.id, address.ai_addr, address.ai_addrlen) == 0) return;
        if (errno == EINPROGRESS) {
            Wait(POLLOUT);
            // The socket becomes writable when the attempt is over, whether it succeeded or not.
            // SO_ERROR tells which.
            socklen_t size = sizeof refusal_;
            getsockopt(socket_.id, SOL_SOCKET, SO_ERROR, &refusal_, &size);
        } else {
            refusal_ = errno;
        }
    }
    // A copy would close the same socket twice.
    Connection(const Connection&) = delete;

    int Refusal() const { return refusal_; }  // an errno; 0 if the connection is open

    std::uint8_t ReadByte() {
        std::uint8_t byte = 0;
        for (;;) {
            const ssize_t count = recv(socket_.id, &byte, 1, 0);
            if (count == 1) return byte;
            // 0 bytes mean that the other side has finished sending.
            if (count == 0) throw ServiceError("The connection was closed");
            if (errno != EAGAIN && errno != EINTR) throw ServiceError(std::strerror(errno));
            // Nothing has arrived yet, so this waits and then tries again.
            Wait(POLLIN);
        }
    }

private:
    void Wait(short event) const {
        pollfd wait = {.fd = socket_.id, .events = event};
        // What is left of the common limit: if connecting took 1500 ms, all reads together have
        // 500 ms.
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end_ - Clock::now());
        // The time must be checked first, because poll would wait forever with a negative one.
        if (left.count() <= 0 || poll(&wait, 1, int(left.count())) <= 0) throw ServiceError("There is no answer");
    }

    struct Socket {  // a member, so that it is closed if the constructor of Connection throws
        const int id;
        ~Socket() { close(id); }
    };

    // Set once, when the object is made, and not renewed by later reads.
    const Clock::time_point end_ = Clock::now() + kConnectionTimeout;
    const Socket socket_;
    int refusal_ = 0;
};

// Opens a connection, because sending a ping needs special rights. A refused connection is a response, too.
int MeasureAnswer(const std::string& address) {
    Addresses found;
    Find(found, address, kEchoPort);
    // Taken after the lookup, so that the time for resolving the name isn't counted.
    const Clock::time_point start = Clock::now();
    const Connection connection(*found.first);
    if (connection.Refusal() != 0 && connection.Refusal() != ECONNREFUSED)
        throw ServiceError(address + ": " + std::strerror(connection.Refusal()));
    // At least 1: a response after 0.4 ms would otherwise be rounded down to 0.
    return std::max(1, int(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count()));
}

std::string ReadText(const std::string& host, int port) {
    Addresses found;
    Find(found, host, port);
    Connection connection(*found.first);
    if (connection.Refusal() != 0) throw ServiceError(host + ": " + std::strerror(connection.Refusal()));
    size_t length = 0;
    // The length comes first, in groups of 7 bits with the lowest group first; a set top bit means
    // that another follows. The bytes 0xAC 0x02 give 44 + (2 << 7) = 300.
    for (int shift = 0;; shift += 7) {
        const std::uint8_t group = connection.ReadByte();
        length |= size_t(group & 0x7f) << shift;
        // Checked before any memory is reserved for the text. At most three groups are accepted,
        // with shifts of 0, 7 and 14.
        if (length > kLongestText || shift > 14) throw ServiceError(host + " has sent too long a reply");
        if (group < 0x80) break;
    }
    std::string text(length, '\0');
    for (char& letter : text) letter = char(connection.ReadByte());
    return text;
}

class Machines final : public LocalService<Network> {
public:
    Async<std::vector<std::string>> Resolve(std::string host) override {
        // The host is copied, because the work runs on another thread after this method has
        // returned.
        return Elsewhere([host] {
            Addresses found;
            Find(found, host, 0);
            std::vector<std::string> addresses;
            for (const addrinfo* address = found.first; address; address = address->ai_next)
                addresses.push_back(ToText(address->ai_addr));
            return addresses;
        });
    }
    Async<int> Ping(std::string address) override {
        return Elsewhere([address] { return MeasureAnswer(address); });
    }
    Async<std::string> Receive(std::string host, int port) override {
        return Elsewhere([host, port] { return ReadText(host, port); });
    }

private:
    // Does the work on another thread, because it blocks. The result returns to the main thread.
    template <class Work>
    Async<std::invoke_result_t<Work>> Elsewhere(Work work) {
        co_await NextTurn();
        InjectedFault::Check(*this);
        engine::Completion<std::invoke_result_t<Work>> answer;
        // Must be fetched before `answer` is moved into the task.
        const auto result = answer.Get();
        // Removes only finished tasks: the destructor of a future from std::async waits for its
        // thread, which would stop the game.
        std::erase_if(running_, [](const auto& task) { return task.wait_for(Clock::duration()) == kFinished; });
        // The future must be kept for the same reason. If it were dropped here, this line would
        // block until the work is done.
        running_.push_back(std::async(std::launch::async, [work, answer = std::move(answer)]() mutable {
            try {
                auto value = work();
                // Completed on the main thread, so the waiting coroutine isn't resumed on the
                // worker.
                engine::PostToMain([answer = std::move(answer), value = std::move(value)] { answer.Complete(value); });
            } catch (const ServiceError& error) {
                engine::PostToMain(
                    [answer = std::move(answer), error] { answer.Fail(std::make_exception_ptr(error)); });
            }
        }));
        co_return co_await result;
    }

    // Destroying the list waits for the threads that still run.
    std::vector<std::future<void>> running_;
};

}  // namespace

Network& Network::Instance() {
    static Machines machines;
    return machines;
}

}  // namespace services
