#include "engine/draw/workshop.h"

#include <sys/resource.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/crew.h"

namespace engine::Workshop {
namespace {

class Room {
public:
    Room() { Crew::Size(); }  // its painters share their work with the crew, which has to outlive them
    ~Room() {
        {
            const std::lock_guard lock(mutex_);
            closing_ = true;
        }
        wake_.notify_all();
        for (std::thread& thread : threads_) thread.join();
    }

    Order Add(std::function<Bitmap()> make) {
        std::packaged_task<Bitmap()> task(std::move(make));
        Order order = task.get_future().share();
        {
            const std::lock_guard lock(mutex_);
            tasks_.push_back(std::move(task));
        }
        wake_.notify_one();
        return order;
    }

    void Open() {
        const std::lock_guard lock(mutex_);
        if (!threads_.empty()) return;
        const int count = std::clamp(Crew::Size() / 2, 1, 4);
        for (int i = 0; i < count; ++i) threads_.emplace_back([this] { Work(); });
    }

    int Unfinished() {
        const std::lock_guard lock(mutex_);
        return threads_.empty() ? 0 : int(tasks_.size()) + at_work_;
    }

private:
    void Work() {
        setpriority(PRIO_PROCESS, 0, 5);  // of this thread: the game goes first
        std::unique_lock lock(mutex_);
        for (;;) {
            wake_.wait(lock, [this] { return closing_ || !tasks_.empty(); });
            if (closing_) return;
            std::packaged_task<Bitmap()> task = std::move(tasks_.front());
            tasks_.pop_front();
            ++at_work_;
            lock.unlock();
            task();
            lock.lock();
            --at_work_;
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::packaged_task<Bitmap()>> tasks_;
    int at_work_ = 0;
    bool closing_ = false;
    std::vector<std::thread> threads_;
};

Room& The() {
    static Room room;
    return room;
}

}  // namespace

Order Make(std::function<Bitmap()> make) {
    return The().Add(std::move(make));
}
void Open() {
    The().Open();
}
int Unfinished() {
    return The().Unfinished();
}

}  // namespace engine::Workshop
