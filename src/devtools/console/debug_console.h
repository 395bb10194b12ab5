#pragma once
// The developers' console: F1 opens it, Tab completes, and the arrow keys recall earlier lines. It is also available
// while the game loads.
//
//   DebugConsole::Instance()->Run("level 20; fight 31");       // as if it had been typed
//
// Its commands are those of console_commands.h, and the methods of registered objects.

#include <deque>
#include <functional>

#include "core/base/singleton.h"
#include "devtools/console/console_commands.h"
#include "engine/ui/text.h"

namespace game {

class DebugConsole final : public MonoSingleton<DebugConsole>, public IPersistent {
public:
    // Makes each described method of the object's class a command of the same name.
    void Register(engine::Component* object);
    void Unregister(const engine::Component* object);
    std::vector<std::string> CommandNames() const;

    // Runs commands, which are separated by ';'. Lines run one after the other, and `done` is called when the game
    // shows what a line has changed. It is a callback because the game may reload meanwhile, which can end the caller's
    // routines.
    void Run(const std::string& line, std::function<void()> done = {});
    void Write(const std::string& text);   // appends to the text of the console, and to the log
    void Fail(const std::string& reason);  // writes why a command couldn't be run
    static bool HasFailed() { return has_failed_; }
    const std::deque<std::string>& Lines() const { return lines_; }
    std::vector<std::string> Choices(std::string_view typed) const;  // completions of the last word

    // ExpectChanges() notes that the player's records have changed, and that the game must reload to show this.
    // Refresh() reloads it if needed, and ends when it shows the changed records.
    void ExpectChanges() { has_changes_ = true; }
    engine::Routine Refresh();
    // IsAtWork() returns whether commands are changing the loaded game: meanwhile BeginnerBot doesn't tap. Rest() lets
    // the bot play on for some seconds, with all changes applied.
    static bool IsAtWork();
    engine::Routine Rest(float seconds);

    // ---- The keyboard ----
    bool IsOpen() const { return bool(window_); }
    void Toggle();
    void Type(std::string_view text);
    void Erase();     // the last character
    void Complete();  // as far as all choices agree
    void Enter();
    void Earlier() { Recall(-1); }
    void Later() { Recall(1); }

    DESCRIBE(DebugConsole)

private:
    engine::Routine Work();
    engine::Routine SayWhatItWaitsFor();
    engine::Routine RunCommand(std::string text);
    void Recall(int step);
    void Show();

    std::vector<engine::Ref<engine::Component>> objects_;  // their methods are commands
    std::deque<std::string> lines_;
    std::vector<std::string> typed_before_;
    size_t recalled_ = 0;
    std::string typed_;
    struct Line {
        std::string text;
        std::function<void()> done;
    };
    std::deque<Line> to_do_;
    engine::TaskHandle working_;
    bool has_changes_ = false, is_at_work_ = false;
    static inline bool has_failed_ = false;
    engine::Ref<engine::Object> window_;
};

}  // namespace game
