#pragma once
// The options on the command line.

#include <string>
#include <vector>

#include "content/types/state_type.h"
#include "engine/base/date.h"

namespace app {

struct Options {
    bool headless = false;
    bool fast = false;
    double offline = 0;  // seconds at the start without a connection
    double seconds = 0;  // of play, until the game ends; 0: no limit
    std::string screenshot;
    std::string film;
    double apart = 0.1;  // seconds between two pictures of the film
    bool large = false;
    bool beginner = false;            // the game is played automatically, as by a new player
    bool developers = false;          // with a console and cheats
    std::vector<std::string> orders;  // commands for the developers' console, in this order
    std::string frames;               // file for how long each frame took
    std::string music;                // file for the music that was heard
    std::string data;
    std::optional<engine::DateTime> date;  // at which the device's clock starts
    std::string scene;
    game::State::Type screen;       // opened at once
    game::State::Type until;        // the game ends when this screen is open and all orders are done
    std::vector<std::string> taps;  // names of objects, in this order
    bool help = false;
    bool version = false;
    std::string error;  // if not empty, the options are wrong, and the game must not start

    bool HasInventedPlayer() const { return screen || !scene.empty(); }
};

Options ParseOptions(const std::vector<std::string>& arguments);
std::string OptionList();  // the text for --help

}  // namespace app
