/*
 * Other threads append calls to a list under a mutex, and the main loop takes the list and runs it
 * in the order of posting. The atomic flag tells whether the list has entries, so a frame without
 * calls takes no lock.
 */
#include "engine/platform/main_queue.h"

#include <atomic>
#include <exception>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace engine {
namespace {

const std::thread::id main_thread = std::this_thread::get_id();
std::mutex mutex;
std::vector<std::function<void()>> posted;
std::atomic<bool> any_posted = false;

}  // namespace

void PostToMain(std::function<void()> call) {
    std::lock_guard lock(mutex);
    posted.push_back(std::move(call));
    any_posted = true;
}

bool OnMainThread() {
    return std::this_thread::get_id() == main_thread;
}

void RunPosted() {
    if (!any_posted) return;
    // Swapping the list out releases the mutex before the calls run, so a call can itself use
    // PostToMain() without a deadlock.
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(mutex);
        calls.swap(posted);
        any_posted = false;
    }
    for (const std::function<void()>& call : calls) {
        try {
            call();
        } catch (const std::exception& error) {
            LogError(std::string("A call from another thread failed: ") + error.what());
        } catch (...) {
            LogError("A call from another thread failed");
        }
    }
}

}  // namespace engine
