/*
 * Makes bitmaps on background threads and hands out orders, through which a caller can poll for
 * the result or wait for it. Each Haste has a room with its own queue and threads. What is ordered
 * before Open() stays queued until the threads start.
 */
#include "engine/draw/workshop.h"

#include <sys/resource.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/base/crew.h"

namespace engine::Workshop {

struct Order::Picture {
    std::shared_future<Bitmap> bitmap;
};

bool Order::IsDone() const {
    // A wait of zero only polls. A task that threw counts as done, and Get() throws its exception
    // again.
    return picture_->bitmap.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
const Bitmap& Order::Get() const {
    return picture_->bitmap.get();
}

namespace {

class Room {
public:
    explicit Room(Haste haste) : haste_(haste) {
        Crew::Size();  // its painters share their work with the crew, which has to outlive them
    }
    ~Room() { Close(); }

    // Tasks at work are finished, queued ones are not begun. This may run twice, at the end of the
    // main thread and in the destructor, so joined threads are skipped.
    void Close() {
        {
            const std::lock_guard lock(mutex_);
            closing_ = true;
        }
        wake_.notify_all();
        for (std::thread& thread : threads_)
            if (thread.joinable()) thread.join();
    }

    std::shared_future<Bitmap> Add(std::function<Bitmap()> make) {
        std::packaged_task<Bitmap()> task(std::move(make));
        // The future has to be taken before the task moves into the queue.
        std::shared_future<Bitmap> result = task.get_future().share();
        {
            const std::lock_guard lock(mutex_);
            tasks_.push_back(std::move(task));
        }
        wake_.notify_one();
        return result;
    }

    void Open() {
        const std::lock_guard lock(mutex_);
        if (!threads_.empty()) return;
        // Half the crew, within limits: a size of 1 gives one thread, 6 gives three and 16 gives
        // four.
        const int count = std::clamp(Crew::Size() / 2, 1, 4);
        for (int i = 0; i < count; ++i) threads_.emplace_back([this] { Work(); });
    }

    int Unfinished() {
        const std::lock_guard lock(mutex_);
        return threads_.empty() ? 0 : int(tasks_.size()) + at_work_;
    }

private:
    void Work() {
        if (haste_ == Haste::Later) setpriority(PRIO_PROCESS, 0, 5);  // of this thread
        std::unique_lock lock(mutex_);
        for (;;) {
            wake_.wait(lock, [this] { return closing_ || !tasks_.empty(); });
            if (closing_) return;
            std::packaged_task<Bitmap()> task = std::move(tasks_.front());
            tasks_.pop_front();
            // Counted under the same lock that took it from the queue, so Unfinished() can't miss
            // it in between.
            ++at_work_;
            lock.unlock();
            // Runs unlocked, so that others can add and take tasks meanwhile. An exception ends up
            // in the future, not in this loop.
            task();
            lock.lock();
            --at_work_;
        }
    }

    const Haste haste_;
    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::packaged_task<Bitmap()>> tasks_;
    int at_work_ = 0;
    bool closing_ = false;
    std::vector<std::thread> threads_;
};

Room& RoomFor(Haste haste) {
    static Room now(Haste::Now), later(Haste::Later);  // the later ones may wait for the others, also at the end
    return haste == Haste::Now ? now : later;
}

const std::thread::id kMainThread = std::this_thread::get_id();

// Painters use lists and names that are younger than the rooms, and gone before them when the program ends. What
// belongs to the main thread goes first of all, and with it the work.
struct EndOfWork {
    ~EndOfWork() {
        for (const Haste haste : {Haste::Later, Haste::Now}) RoomFor(haste).Close();
    }
};
void EndWithTheProgram() {
    // On another thread, the object below would close the rooms as soon as that thread ended.
    if (std::this_thread::get_id() != kMainThread) return;
    thread_local const EndOfWork end;
}

}  // namespace

Order Make(std::function<Bitmap()> make, Haste haste) {
    Order order;
    order.picture_ = std::make_shared<Order::Picture>(RoomFor(haste).Add(std::move(make)));
    return order;
}
Order Done(Bitmap bitmap) {
    // The result is there from the start, so this needs neither a room nor Open().
    std::promise<Bitmap> done;
    done.set_value(std::move(bitmap));
    Order order;
    order.picture_ = std::make_shared<Order::Picture>(done.get_future().share());
    return order;
}
void Open() {
    EndWithTheProgram();
    for (const Haste haste : {Haste::Now, Haste::Later}) RoomFor(haste).Open();
}
int Unfinished() {
    return RoomFor(Haste::Now).Unfinished();
}

}  // namespace engine::Workshop
