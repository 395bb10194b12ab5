/*
 * Runs downloads with curl's multi interface on one worker thread and hands the answers to the
 * main thread. HttpGet puts a shared State into the worker's queue and wakes it; Run starts the
 * transfer, Finish fills in the answer, and Deliver posts the callback to the main thread. The
 * handle, the worker and the posted callback share the State, so it outlives a handle that is
 * dropped early. Cancelling clears the callback on the main thread and sets a flag for the worker.
 */
#include "engine/platform/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/platform/main_queue.h"

namespace engine {

// `done` is only used on the main thread, because its captures must be destroyed there.
struct HttpRequest::State {
    std::string address;
    double timeout = 0;
    std::function<void(const HttpResponse&)> done;
    std::atomic<bool> cancelled = false;
    // Filled by the worker until Finish hands the State to Deliver, and read on the main thread
    // only after that.
    HttpResponse answer;

    bool IsFile() const { return address.starts_with("file:"); }
};

namespace {

bool reachable = true;

HttpResponse Offline() {
    return {.network_error = true, .error = "The network cannot be reached"};
}

}  // namespace

// All transfers share one thread, which sleeps while there are none.
class HttpWorker {
public:
    using State = HttpRequest::State;

    static HttpWorker& Instance() {
        static HttpWorker worker;
        return worker;
    }

    void Add(std::shared_ptr<State> state) {
        // Counted before the request is queued, so HttpIsBusy is already true when HttpGet
        // returns, and the worker can't count it down first.
        ++under_way_;
        {
            std::lock_guard lock(mutex_);
            added_.push_back(std::move(state));
        }
        Wake();
    }

    // Builds new objects over the old ones without destroying those: the copied std::thread still
    // counts as joinable, and its destructor would end the program. The thread comes last because
    // Run uses the mutex and multi_ at once.
    void RestartInFork() {
        new (&mutex_) std::mutex;    // the parent's worker thread may have held it during the fork
        multi_ = curl_multi_init();  // the old one would wake the parent's thread
        new (&thread_) std::thread([this] { Run(); });
    }

    void Wake() { curl_multi_wakeup(multi_); }
    bool IsBusy() const { return under_way_ > 0; }

    static void Deliver(std::shared_ptr<State> state) {
        PostToMain([state = std::move(state)] {
            // Taken out before the call, so IsRunning is already false inside the callback, and
            // its captures are destroyed here on the main thread. It is null if the request was
            // cancelled after its transfer had finished.
            const auto done = std::exchange(state->done, nullptr);
            if (!done) return;
            // Checked at delivery, so a web answer that arrives after the network was switched off
            // is replaced by the offline error.
            done(reachable || state->IsFile() ? state->answer : Offline());
        });
    }

private:
    // curl keeps pointers to this object and its error buffer, so it must not move. That is why
    // transfers_ holds unique_ptrs.
    struct Transfer {
        CURL* easy;
        std::shared_ptr<State> state;
        char error[CURL_ERROR_SIZE] = "";
    };

    HttpWorker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { Run(); });
    }

    // The wake-up ends the poll, which could otherwise last a minute. The remaining transfers may
    // be removed only after the join, since until then they belong to the worker.
    ~HttpWorker() {
        stopping_ = true;
        Wake();
        thread_.join();
        while (!transfers_.empty()) Remove(transfers_.back().get());
        curl_multi_cleanup(multi_);
    }

    void Run() {
        while (!stopping_) {
            StartAdded();
            // A request that was cancelled while it waited is started above and removed here,
            // before curl_multi_perform does any work for it.
            RemoveCancelled();
            int running = 0;
            curl_multi_perform(multi_, &running);
            int left = 0;
            // Finish receives the handle and result as values, because curl's message is no longer
            // valid once the handle is removed.
            while (CURLMsg* message = curl_multi_info_read(multi_, &left))
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            // Sleeps until a transfer needs attention, curl's own timers are due, Wake is called
            // or a minute has passed. A wake-up sent before this line isn't lost: it makes the
            // poll return at once.
            curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
        }
    }

    // At its first start, the game asks for hundreds of files at once. A small server would drop so many connections,
    // so most requests wait here. In curl's own queue, their timeouts would already be running.
    void StartAdded() {
        constexpr size_t kMaxTransfers = 12;
        std::lock_guard lock(mutex_);
        // With 30 requests waiting and no transfers, 12 start and 18 stay queued. Each Remove
        // wakes the loop, which then fills the free place.
        for (; !added_.empty() && transfers_.size() < kMaxTransfers; added_.pop_front())
            Start(std::move(added_.front()));
    }

    void Start(std::shared_ptr<State> state) {
        transfers_.push_back(std::make_unique<Transfer>(curl_easy_init(), std::move(state)));
        Transfer& transfer = *transfers_.back();
        CURL* easy = transfer.easy;
        curl_easy_setopt(easy, CURLOPT_PRIVATE, &transfer);
        curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.error);
        curl_easy_setopt(easy, CURLOPT_URL, transfer.state->address.c_str());
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "https,http,file");
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "https,http");  // never redirect to a local file
        curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        // curl takes 0 as no timeout at all, so very short times are raised to 1 millisecond. 20
        // seconds become 20000.
        curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::max(1L, long(transfer.state->timeout * 1000)));
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer.state->answer.body);
        // The plus sign turns the lambda into a plain function pointer, which a variadic function
        // like curl_easy_setopt needs. Returning anything but count would abort the transfer.
        curl_easy_setopt(
            easy, CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t count, std::string* body) {
                body->append(bytes, count);
                return count;
            });
        curl_multi_add_handle(multi_, easy);
    }

    void Finish(CURL* easy, CURLcode result) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(easy, CURLINFO_PRIVATE, &transfer);
        HttpResponse& answer = transfer->state->answer;
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        // File addresses have no HTTP status, so a missing file gets 404 here. It then counts as
        // an http_error and not as a network_error, like a missing page on a server.
        if (result == CURLE_FILE_COULDNT_READ_FILE) status = 404;
        answer.status = int(status);
        answer.http_error = status >= 400;
        answer.network_error = result != CURLE_OK && !answer.http_error;
        // Prefers the detailed text in the transfer's buffer to curl's general one. A 503 that
        // arrived completely has neither, so it gets "HTTP status 503" below.
        if (result != CURLE_OK) answer.error = *transfer->error ? transfer->error : curl_easy_strerror(result);
        if (answer.http_error && answer.error.empty()) answer.error = "HTTP status " + std::to_string(status);
        // Moved out first, because Remove destroys the transfer.
        std::shared_ptr<State> state = std::move(transfer->state);
        Remove(transfer);
        Deliver(std::move(state));
        // Counted down after Deliver, so when HttpIsBusy turns false, the callback has already
        // been posted.
        --under_way_;
    }

    void RemoveCancelled() {
        // Goes backwards because Remove erases the element: only those behind it move, and they
        // have been checked.
        for (size_t i = transfers_.size(); i-- > 0;)
            if (transfers_[i]->state->cancelled) {
                Remove(transfers_[i].get());
                --under_way_;
            }
    }

    void Remove(Transfer* transfer) {
        curl_multi_remove_handle(multi_, transfer->easy);
        curl_easy_cleanup(transfer->easy);
        std::erase_if(transfers_, [&](const auto& each) { return each.get() == transfer; });
        Wake();  // there is room for the next request
    }

    CURLM* multi_;
    std::mutex mutex_;
    // Shared between the main thread and the worker, thus guarded by mutex_. transfers_ needs no
    // lock, as only the worker uses it while it runs.
    std::deque<std::shared_ptr<State>> added_;
    std::vector<std::unique_ptr<Transfer>> transfers_;
    std::atomic<int> under_way_ = 0;  // requests that the thread is still working on
    std::atomic<bool> stopping_ = false;
    std::thread thread_;
};

bool HttpIsBusy() {
    return HttpWorker::Instance().IsBusy();
}

void HttpRestartAfterFork() {
    HttpWorker::Instance().RestartInFork();
}

// A transfer that finishes at the same moment does no harm: its posted function finds done empty
// and returns.
void HttpRequest::Cancel() {
    if (!IsRunning()) return;
    state_->done = nullptr;
    state_->cancelled = true;
    HttpWorker::Instance().Wake();
}

bool HttpRequest::IsRunning() const {
    // A default handle has no State. A request made without a callback counts as not running, even
    // while it downloads.
    return state_ && state_->done;
}

HttpRequest HttpGet(const std::string& address, std::function<void(const HttpResponse&)> done, double timeout) {
    auto state = std::make_shared<HttpRequest::State>();
    state->address = address;
    state->timeout = timeout;
    state->done = std::move(done);
    // An offline web request never reaches the worker, but its error is still posted, so the
    // callback doesn't run inside HttpGet.
    if (reachable || state->IsFile())
        HttpWorker::Instance().Add(state);
    else
        HttpWorker::Deliver(state);
    return HttpRequest(state);
}

std::string FileAddress(const std::filesystem::path& path) {
    constexpr std::string_view plain = "/-._~";
    std::string address = "file://";
    for (const char c : std::filesystem::absolute(path).string()) {
        const auto byte = static_cast<unsigned char>(c);
        if ((byte < 128 && std::isalnum(byte)) || plain.find(c) != plain.npos) {
            address += c;
            continue;
        }
        constexpr const char* digits = "0123456789ABCDEF";
        address += {'%', digits[byte / 16], digits[byte % 16]};
    }
    return address;
}

bool NetworkReachable() {
    return reachable;
}

void SetNetworkReachable(bool now) {
    reachable = now;
}

}  // namespace engine
