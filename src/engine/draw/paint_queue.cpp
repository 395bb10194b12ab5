#include "engine/draw/paint_queue.h"

#include <sys/resource.h>

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/thread_pool.h"
#include "engine/draw/picture_memory.h"

namespace engine::PaintQueue {
namespace {

std::atomic<uint64_t> drawn = 0;  // number of frames drawn so far
uint64_t uncovered_at = 0;        // the frame in which a curtain last opened

// A picture that has been painted, or will be.
struct Piece {
    explicit Piece(std::function<Bitmap()> make, Priority priority) : make(std::move(make)), priority(priority) {}
    explicit Piece(Bitmap finished) : priority(Priority::Now), bitmap(std::move(finished)), is_done(true) {}

    const std::function<Bitmap()> make;
    const Priority priority;
    mutable std::mutex at_work;
    mutable Bitmap bitmap;
    mutable std::atomic<bool> is_done = false, is_evicted = false;
    mutable std::atomic<uint64_t> wanted = drawn.load();  // the last frame that needed the picture

    // The first thread that calls this makes the picture, and others wait for it.
    void Finish() const {
        const std::lock_guard lock(at_work);
        if (is_done) return;
        bitmap = make();
        is_evicted = false;
        is_done = true;
    }
    void Evict() const {
        const std::lock_guard lock(at_work);
        is_done = false;
        is_evicted = true;
        bitmap = {};
    }
    size_t Bytes() const { return is_done ? bitmap.pixels.size() * sizeof(uint32_t) : 0; }
};
using PiecePtr = std::shared_ptr<const Piece>;

// All pictures that are in use and can be made again. If they take too much memory, EvictUnseen() frees some.
struct Shelf {
    std::mutex mutex;
    std::vector<std::weak_ptr<const Piece>> pictures;
    size_t tidy_at = 64;  // removes unused entries when there are this many

    void Add(const PiecePtr& picture) {
        const std::lock_guard lock(mutex);
        if (pictures.size() >= tidy_at) {
            Tidy();
            tidy_at = std::max<size_t>(64, 2 * pictures.size());
        }
        pictures.push_back(picture);
    }
    std::vector<PiecePtr> All() {
        const std::lock_guard lock(mutex);
        Tidy();
        std::vector<PiecePtr> all;
        for (const auto& picture : pictures)
            if (PiecePtr alive = picture.lock()) all.push_back(std::move(alive));
        return all;
    }

private:
    void Tidy() {
        std::erase_if(pictures, [](const auto& picture) { return picture.expired(); });
    }
};
Shelf& TheShelf() {
    static auto* shelf = new Shelf;
    return *shelf;
}

// The threads that paint pictures of one priority, and their queue.
class Workers {
public:
    explicit Workers(Priority priority) : priority_(priority) {
        ThreadPool::Size();  // creates the thread pool: painters share their work with it, so it has to outlive them
    }
    ~Workers() { Close(); }

    void Close() {
        {
            const std::lock_guard lock(mutex_);
            closing_ = true;
        }
        wake_.notify_all();
        for (std::thread& thread : threads_)
            if (thread.joinable()) thread.join();
    }

    // Before Open(), nothing is queued: Open() takes the pictures from the shelf, if they are still needed by then.
    void Add(PiecePtr picture) {
        {
            const std::lock_guard lock(mutex_);
            if (threads_.empty()) return;
            tasks_.push_back(std::move(picture));
        }
        wake_.notify_one();
    }

    void Open() {
        const std::lock_guard lock(mutex_);
        if (!threads_.empty()) return;
        for (PiecePtr& picture : TheShelf().All())
            if (picture->priority == priority_ && !picture->is_done) tasks_.push_back(std::move(picture));
        const int count = std::clamp(ThreadPool::Size() / 2, 1, 4);
        for (int i = 0; i < count; ++i) threads_.emplace_back([this] { Work(); });
    }

    int Unfinished() {
        const std::lock_guard lock(mutex_);
        return threads_.empty() ? 0 : int(tasks_.size()) + at_work_;
    }

private:
    void Work() {
        if (priority_ == Priority::Later) setpriority(PRIO_PROCESS, 0, 5);  // for this thread only
        std::unique_lock lock(mutex_);
        for (;;) {
            wake_.wait(lock, [this] { return closing_ || !tasks_.empty(); });
            if (closing_) return;
            PiecePtr picture = std::move(tasks_.front());
            tasks_.pop_front();
            ++at_work_;
            lock.unlock();
            picture->Finish();
            picture.reset();
            lock.lock();
            --at_work_;
        }
    }

    const Priority priority_;
    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<PiecePtr> tasks_;
    int at_work_ = 0;
    bool closing_ = false;
    std::vector<std::thread> threads_;
};

Workers& WorkersFor(Priority priority) {
    // `later` is destroyed first, because its pictures may wait for those of `now`.
    static Workers now(Priority::Now), later(Priority::Later);
    return priority == Priority::Now ? now : later;
}

const std::thread::id kMainThread = std::this_thread::get_id();

// Painters use globals that are made after the workers, and so are destroyed before them when the program ends.
// Thread-local objects of the main thread are destroyed before all globals: so one of these ends the work.
struct EndOfWork {
    ~EndOfWork() {
        for (const Priority priority : {Priority::Later, Priority::Now}) WorkersFor(priority).Close();
    }
};
void EndWithTheProgram() {
    if (std::this_thread::get_id() != kMainThread) return;
    thread_local const EndOfWork end;
}

size_t BytesOf(const std::vector<PiecePtr>& pictures) {
    size_t bytes = 0;
    for (const PiecePtr& picture : pictures) bytes += picture->Bytes();
    return bytes;
}

}  // namespace

struct Job::Picture : Piece {
    using Piece::Piece;
};

bool Job::IsDone() const {
    picture_->wanted = drawn.load();
    if (picture_->is_evicted.exchange(false)) WorkersFor(picture_->priority).Add(picture_);
    return picture_->is_done;
}
const Bitmap& Job::Get() const {
    picture_->wanted = drawn.load();
    if (!picture_->is_done) picture_->Finish();
    return picture_->bitmap;
}

Job Make(std::function<Bitmap()> make, Priority priority) {
    const auto picture = std::make_shared<const Job::Picture>(std::move(make), priority);
    TheShelf().Add(picture);
    WorkersFor(priority).Add(picture);
    Job job;
    job.picture_ = picture;
    return job;
}
Job Done(Bitmap bitmap) {
    Job job;
    job.picture_ = std::make_shared<const Job::Picture>(std::move(bitmap));
    return job;
}
void Open() {
    EndWithTheProgram();
    for (const Priority priority : {Priority::Now, Priority::Later}) WorkersFor(priority).Open();
}
int Unfinished() {
    return WorkersFor(Priority::Now).Unfinished();
}

void EvictUnseen(size_t most_bytes) {
    constexpr uint64_t kEvictionInterval = 60, kMinUnseenTime = 180;  // frames
    // Smaller pictures, such as signs, are freed last: they take little memory, and the player would miss them.
    constexpr size_t kLargePictureBytes = 512u << 10;
    static uint64_t due = 0;
    if (++drawn < due) return;
    // Running paint jobs may still read pictures that would be freed here.
    if (WorkersFor(Priority::Now).Unfinished() + WorkersFor(Priority::Later).Unfinished() > 0) return;
    due = drawn + kEvictionInterval;
    std::vector<PiecePtr> pictures = TheShelf().All();
    size_t bytes = BytesOf(pictures);
    if (bytes <= most_bytes) return;
    std::ranges::sort(pictures, {}, [](const PiecePtr& picture) {
        return std::pair(picture->Bytes() < kLargePictureBytes, picture->wanted.load());
    });
    for (const PiecePtr& picture : pictures) {
        if (bytes <= most_bytes) return;
        if (picture->Bytes() == 0 || picture->wanted + kMinUnseenTime > drawn) continue;
        bytes -= picture->Bytes();
        picture->Evict();
    }
}
size_t Bytes() {
    return BytesOf(TheShelf().All());
}
uint64_t Drawn() {
    return drawn;
}
void NoteCurtainOpened() {
    uncovered_at = drawn;
}
uint64_t CurtainOpenedAt() {
    return uncovered_at;
}

}  // namespace engine::PaintQueue
