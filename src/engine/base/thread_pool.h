#pragma once
// A thread pool for work that consists of many equal pieces, such as the rows of a picture. The caller works, too, and
// Share returns when all pieces are done.
//
//   ThreadPool::ParallelFor(height, [&](int row) { ... });
//
// Several threads may call it at the same time, and a piece of work may call it again.

#include <functional>

namespace engine::ThreadPool {

enum class Priority {
    Now,  // before all other work, on all threads
    // Like Now, but on no more threads than it takes to finish in a few milliseconds: waking each of them costs time.
    Soon,
    Later,  // only when there is no other work
};

void ParallelFor(int pieces, const std::function<void(int)>& work, Priority priority = Priority::Now);
int Size();  // the most threads that work at the same time, including the caller's

}  // namespace engine::ThreadPool
