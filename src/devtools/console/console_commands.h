#pragma once
// The console's own commands. A new command is a row in console_commands.cpp.

#include <span>

#include "devtools/console/console_words.h"
#include "engine/core/task.h"

namespace game {

struct ConsoleCommand {
    std::string_view name, words, help;
    // Returns the possible values of the first word; null: anything.
    std::vector<std::string> (*choices)() = nullptr;

    // One of these two is set. `ask` sends requests to the server, and the game then reloads. `act` does something in
    // the running game.
    void (*ask)(const ConsoleWords& words) = nullptr;
    engine::Routine (*act)(ConsoleWords words) = nullptr;

    static std::span<const ConsoleCommand> All();
    static const ConsoleCommand* Find(std::string_view name);  // null when there is none
};

}  // namespace game
