#pragma once
// Makes pictures on background threads: painted scenery, outlines, enlarged emoji. Callers that need a picture at once
// wait for it; the window draws without it until it is done.

#include <functional>
#include <memory>

#include "engine/draw/bitmap.h"

namespace engine::PaintQueue {

enum class Priority {
    Now,    // the picture is needed: curtains stay closed until it is done
    Later,  // not urgent, such as an improved version of what is shown already; has a lower priority than the game
};

// A picture that is done or will be, shared by all copies of the job. A default job has none.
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

// Pictures of the same priority are started in the order of these calls. So `make` may wait for one that was ordered
// before, with the same or a higher priority.
Job Make(std::function<Bitmap()> make, Priority priority = Priority::Now);
Job Done(Bitmap bitmap);  // for a picture that exists already

// Starts the threads, the first time that it is called: a program that never draws paints nothing.
void Open();
int Unfinished();  // how many pictures for Now aren't done; 0 also before Open()

}  // namespace engine::PaintQueue
