#include "engine/core/life.h"

#include <cstdlib>
#include <deque>

namespace engine {
namespace {

// Slots are reused in turn, so that it takes as long as possible until a slot's generation wraps around.
std::deque<uint32_t>& FreeSlots() {
    static auto* slots = new std::deque<uint32_t>;  // never destroyed: static objects may still end a Life
    return *slots;
}
uint32_t slot_count = 0;

}  // namespace

Life Life::Begin() {
    std::deque<uint32_t>& free = FreeSlots();
    if (free.empty()) {
        const uint32_t old_count = slot_count;
        slot_count = old_count ? old_count * 2 : 1024;
        generations_ = static_cast<uint32_t*>(std::realloc(generations_, slot_count * sizeof(uint32_t)));
        if (!generations_) std::abort();
        for (uint32_t slot = old_count; slot < slot_count; ++slot) {
            generations_[slot] = 1;
            if (slot) free.push_back(slot);
        }
    }
    Life life;
    life.slot_ = free.front();
    free.pop_front();
    life.generation_ = generations_[life.slot_];
    return life;
}

void Life::End() {
    if (!Exists()) return;
    ++generations_[slot_];
    FreeSlots().push_back(slot_);
}

}  // namespace engine
