#pragma once
// A thread pool for work that consists of many similar pieces, such as the rows of a picture. The caller works, too,
// and ParallelFor returns when all pieces are done.
//
//   ThreadPool::ParallelFor(height, [&](int row) { ... });
//
// Several threads may call it at the same time, and a piece of work may itself call it.

#include <functional>

namespace engine::ThreadPool {

enum class Priority {
    Now,  // before all waiting work, on all free threads if there are enough pieces
    // Like Now, but only wakes as many threads as it takes to finish in a few milliseconds: waking each costs time.
    Soon,
    Later,  // the caller works at once, but the pool's threads only help when they have no other work
};

void ParallelFor(int pieces, const std::function<void(int)>& work, Priority priority = Priority::Now);
int Size();  // the most threads that work on one call, including the caller's

}  // namespace engine::ThreadPool
