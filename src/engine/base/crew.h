#pragma once
// Threads that share work which consists of many equal pieces: the rows of a picture. The caller works along and goes
// on when all is done.
//
//   Crew::Share(height, [&](int row) { ... });
//
// Anyone may call it, also several threads at once, and from within a piece of such work.

#include <functional>

namespace engine::Crew {

enum class Haste {
    Now,    // goes first, with all there are
    Soon,   // the same, but with no more of them than it takes to be done in a few milliseconds: each one costs
    Later,  // when nothing else is wanted
};

void Share(int pieces, const std::function<void(int)>& work, Haste haste = Haste::Now);
int Size();  // how many work at most, the caller included

}  // namespace engine::Crew
