#pragma once
// Makes pictures on background threads: painted scenery, outlines, enlarged emoji. Callers that need a picture at once
// wait for it; the window draws without it until it is done.

#include <functional>
#include <memory>

#include "engine/draw/bitmap.h"

namespace engine::PaintQueue {

enum class Priority {
    Now,    // the picture is needed: curtains stay closed until it is done
    Later,  // not urgent, such as an improved version of what is shown already; painted at a low thread priority
};

// A picture that is done or will be, shared by all copies of the job. A default-constructed job has no picture.
class Job {
public:
    explicit operator bool() const { return picture_ != nullptr; }
    bool IsDone() const;
    const Bitmap& Get() const;  // waits until the picture is done; makes it here if no thread has begun

private:
    friend Job Make(std::function<Bitmap()> make, Priority priority);
    friend Job Done(Bitmap bitmap);
    struct Picture;  // defined in paint_queue.cpp, because every screen includes this file
    std::shared_ptr<const Picture> picture_;
};

// Queues a picture. `make` is usually called on another thread. It may call Get() of jobs that were queued before, with
// the same or a higher priority.
Job Make(std::function<Bitmap()> make, Priority priority = Priority::Now);
Job Done(Bitmap bitmap);  // for a picture that exists already

// Starts the threads when it is first called, so that a program that never draws has none.
void Open();
int Unfinished();  // number of queued pictures with Priority::Now that aren't done; 0 before Open()

}  // namespace engine::PaintQueue
