#pragma once
// What the player may say on the command line.

#include <string>
#include <vector>

namespace app {

struct Options {
    bool headless = false;
    bool fast = false;
    double offline = 0;  // seconds at the start without a connection
    double seconds = 0;  // of play, then the game ends; 0: never
    std::string screenshot;
    std::string film;
    double apart = 0.1;  // seconds between two of its pictures
    bool large = false;
    bool beginner = false;            // plays it
    bool developers = false;          // for those who make the game: with a console and cheats
    std::vector<std::string> orders;  // for that console, in this order
    std::string frames;               // how long each took
    std::string music;                // what was heard of it
    std::string data;
    std::string date;  // from when on the device's clock runs
    std::string scene;
    std::string screen;             // opened alone, by somebody made up
    std::string until;              // the screen at which the game ends; not to get there is a failure
    std::vector<std::string> taps;  // in this order
    bool help = false;
    std::string error;  // says what was wrong; the game must not start then
};

Options ParseOptions(const std::vector<std::string>& arguments);
std::string OptionList();  // for the player, a line each

}  // namespace app
