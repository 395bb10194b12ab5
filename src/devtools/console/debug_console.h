#pragma once
// The console of those who make the game: F1 opens it, Tab completes, and the arrows bring back what was typed. It is
// there at any time, also while the game loads or is stuck.
//
//   DebugConsole::Instance()->Run("level 20; fight 31");       // as if somebody had typed it
//
// Its commands are those of console_commands.h, and the methods of objects that have entered themselves.

#include <deque>
#include <functional>

#include "core/base/singleton.h"
#include "devtools/console/console_commands.h"
#include "engine/ui/text.h"

namespace game {

class DebugConsole final : public MonoSingleton<DebugConsole>, public IPersistent {
public:
    // Every method that the object's class describes is a command of its name from now on.
    void Register(engine::Component* object);
    void Unregister(const engine::Component* object);
    std::vector<std::string> CommandNames() const;

    // Several commands have ';' between them. One line after the other; a line is done when the game shows what has
    // changed. The game may start afresh meanwhile, so nobody can wait for it but by this call.
    void Run(const std::string& line, std::function<void()> done = {});
    void Write(const std::string& text);  // below what stands there
    const std::deque<std::string>& Lines() const { return lines_; }
    std::vector<std::string> Choices(std::string_view typed) const;  // what its last word can become

    // The player's records have changed: before anything else happens in the game, it starts afresh. The second one is
    // over when the game is there, with all that has changed.
    void ExpectChanges() { has_changes_ = true; }
    engine::Routine Refresh();
    // The game changes under the player's hands: Beginner holds still. While the console rests, he plays on with all that
    // has changed.
    static bool IsAtWork();
    engine::Routine Rest(float seconds);

    // ---- The keyboard ----
    bool IsOpen() const { return bool(look_); }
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

    std::vector<engine::Ref<engine::Component>> objects_;  // that have entered themselves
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
    engine::Ref<engine::Object> look_;
};

}  // namespace game
