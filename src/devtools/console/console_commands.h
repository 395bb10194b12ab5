#pragma once
// What the console can do by itself. A new command is a row in console_commands.cpp.

#include <span>

#include "devtools/console/console_words.h"
#include "engine/core/task.h"

namespace game {

struct ConsoleCommand {
    std::string_view name, words, help;
    // What its first word can be; none: anything.
    std::vector<std::string> (*choices)() = nullptr;

    // One of the two. The first asks the server to change the player's records: the game starts afresh with them. The
    // second does something in the game as it is then.
    void (*ask)(const ConsoleWords& words) = nullptr;
    engine::Routine (*act)(ConsoleWords words) = nullptr;

    static std::span<const ConsoleCommand> All();
    static const ConsoleCommand* Find(std::string_view name);  // null when there is none
};

}  // namespace game
