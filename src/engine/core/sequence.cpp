#include "engine/core/sequence.h"

#include "engine/base/contains.h"
#include "engine/core/object.h"

namespace engine {
namespace {

struct Hurried {
    uint16_t number;
    // The sequence is hurried until this task ends. What the task has started may continue, at its usual pace.
    TaskHandle task;
};
std::vector<Hurried>& AllHurried() {
    static auto* all = new std::vector<Hurried>;
    return *all;
}

uint16_t NewNumber() {
    static uint16_t last = 0;
    do ++last;
    while (last == 0 || engine::Contains(AllHurried(), last, &Hurried::number));
    return last;
}

}  // namespace

namespace task {
bool AnyHurried() {
    if (AllHurried().empty()) return false;
    std::erase_if(AllHurried(), [](const Hurried& hurried) { return !hurried.task; });
    return !AllHurried().empty();
}
bool IsHurried(uint16_t sequence) {
    return sequence && AnyHurried() && engine::Contains(AllHurried(), sequence, &Hurried::number);
}
}  // namespace task

Sequence::Sequence(Component* owner, Routine routine) : number_(NewNumber()) {
    const uint16_t before = std::exchange(task::running_sequence, number_);
    task_ = owner->Start(std::move(routine));
    task::running_sequence = before;
}

void Sequence::Hurry() {
    if (task_ && !IsHurried()) AllHurried().push_back({number_, task_});
}

}  // namespace engine
