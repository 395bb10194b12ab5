#pragma once
// A show that the player may hurry: a chest opens, a victory counts up. A tap takes it to its end, and nothing is lost
// on the way: whatever moves is where it was going, pauses are over, and each line of the task has run.
//
//   show_ = Sequence(this, Show());          // as Start(Show()); runs up to its first wait
//   void OnClick(...) { show_.Hurry(); }     // harmless when it has ended
//   co_await show_;
//
// To it belongs everything that its code starts or waits for: pauses (Seconds), motions, clips, other tasks. It goes on
// waiting for conditions, and for sequences of their own: so a show in two parts, with a choice between them, is two
// sequences.

#include "engine/core/task.h"

namespace engine {

class Sequence {
public:
    Sequence() = default;  // ended
    Sequence(Component* owner, Routine routine);

    void Hurry();
    void Stop() { task_.Stop(); }
    explicit operator bool() const { return bool(task_); }
    bool IsHurried() const { return task_ && task::IsHurried(number_); }

    bool Ready() const { return task_.Ready(); }
    void Suspend(task::Place& place) const { task_.Suspend(place); }
    void Result() const {}

private:
    TaskHandle task_;
    uint16_t number_ = 0;
};

}  // namespace engine
