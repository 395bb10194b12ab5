#pragma once
// Makes pictures beside the game, on threads of its own: painted scenery, outlines, enlarged emoji. Who needs one at
// once waits for it; the window rather draws without it for a frame or two.

#include <functional>
#include <future>

#include "engine/draw/bitmap.h"

namespace engine::Workshop {

using Order = std::shared_future<Bitmap>;

// In the order they were asked for, so one may wait for another that was ordered before it.
Order Make(std::function<Bitmap()> make);
inline bool IsDone(const Order& order) {
    return order.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

// Work begins when this is called for the first time: a program that never draws paints nothing.
void Open();
int Unfinished();  // 0 also while nothing has been opened

}  // namespace engine::Workshop
