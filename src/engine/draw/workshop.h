#pragma once
// Makes pictures beside the game, on threads of its own: painted scenery, outlines, enlarged emoji. Who needs one at
// once waits for it; the window rather draws without it for a frame or two.

#include <functional>
#include <memory>

#include "engine/draw/bitmap.h"

namespace engine::Workshop {

enum class Haste {
    Now,    // it is missed: curtains stay closed until it is there
    Later,  // a better one than what is shown already; the game goes first
};

// A picture that is made or will be, for all who want it. A default one is none.
class Order {
public:
    explicit operator bool() const { return picture_ != nullptr; }
    bool IsDone() const;
    const Bitmap& Get() const;  // waits for it

private:
    friend Order Make(std::function<Bitmap()> make, Haste haste);
    friend Order Done(Bitmap bitmap);
    struct Picture;  // how the threads hand it over stays in workshop.cpp: every screen includes this file
    std::shared_ptr<const Picture> picture_;
};

// In the order they were asked for, so one may wait for another that was ordered before it, with no less haste.
Order Make(std::function<Bitmap()> make, Haste haste = Haste::Now);
Order Done(Bitmap bitmap);  // nothing is left to do

// Work begins when this is called for the first time: a program that never draws paints nothing.
void Open();
int Unfinished();  // of those that are missed; 0 also while nothing has been opened

}  // namespace engine::Workshop
