#pragma once
// What a run of the program opens, what happens in it without the player, and when it ends by itself. Developers choose
// this with options. Without them, it is the game, until the player closes it.

#include <optional>

#include "app/options.h"
#include "devtools/beginner_bot.h"
#include "engine/core/task.h"

namespace app {

class Run {
public:
    explicit Run(const Options& options) : options_(options) {}
    engine::Async<void> Begin();      // opens the game, or the single screen or scene that was requested
    void BeforeStep();                // call it in each frame
    static std::string ScreenName();  // changes of screens and the loading screen have names of their own
    bool IsOver() const;
    bool HasSucceeded() const;    // false if something that was requested didn't happen; the log then says what
    std::string Failure() const;  // why the game or the scene couldn't start; empty if it could

private:
    engine::Async<void> OpenScene();
    bool HasLostDisk() const;

    const Options& options_;
    game::BeginnerBot beginner_;
    std::optional<double> begun_;  // when the time of --seconds began; empty: it hasn't begun yet
    double saved_at_ = 0;          // when nothing on the disk prevented saving
    std::string failure_;
};

}  // namespace app
