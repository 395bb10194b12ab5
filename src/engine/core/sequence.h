#pragma once
// A sequence is an animated presentation that the player can skip with a tap, for example while a chest opens. Skipping
// loses nothing: motions and clips jump to their end, pauses end, and each line of the task still runs.
//
//   show_ = Sequence(this, Show());          // like Start(Show()): runs up to its first wait
//   void OnClick(...) { show_.Hurry(); }     // harmless when it has ended
//   co_await show_;
//
// Pauses (Seconds), motions, clips and other tasks belong to the sequence if the task's code starts them. Conditions,
// timelines (Director) and other sequences are still waited for. Skipping lasts until the sequence ends, so a
// presentation that asks the player something in the middle needs one sequence before and one after that.

#include "engine/core/task.h"

namespace engine {

class Sequence {
public:
    Sequence() = default;  // already ended
    Sequence(Component* owner, Routine routine);

    void Hurry();
    void Stop() { task_.Stop(); }
    explicit operator bool() const { return bool(task_); }
    bool IsHurried() const { return task_ && task::IsHurried(number_); }

    bool Ready() const { return task_.Ready(); }
    void Suspend(task::WaitEntry& entry) const { task_.Suspend(entry); }
    void Result() const {}

private:
    TaskHandle task_;
    uint16_t number_ = 0;
};

}  // namespace engine
