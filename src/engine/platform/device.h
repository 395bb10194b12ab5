#pragma once
// Facts about this machine, and what the game can ask of it. The facts are plain values, so tests can set what they
// need. The time zone is in base/date.h; Loop::Quit ends the game.

#include <string>
#include <vector>

#include "engine/base/transform.h"

namespace engine {

struct DeviceFacts {
    int memory_megabytes = 4096;
    Vec2 screen_size = {1080, 1920};      // in pixels
    Rect safe_area = {0, 0, 1080, 1920};  // the part of the screen that nothing covers
    float pixels_per_inch = 400;
    Quaternion attitude;               // how its gyroscope says that it is held; a desktop has none, and never moves
    Vec3 rotation_rate;                // radians a second, about its own axes
    std::string language = "English";  // its English name, or a code like "sv" if device.cpp has no name for it
    std::vector<std::string> other_languages;  // the player's next choices, in this order
    std::string platform = "android";
    std::string model = "Desktop";
    std::string system;       // name and version of a phone's operating system; empty on a desktop
    std::string app_version;  // from project() in CMakeLists.txt
    std::string package_id;
    std::vector<std::string> command_line;
    bool has_window = false;  // without a window, OpenAddress and the clipboard don't reach the desktop
    bool has_focus = true;    // false while the game's window has lost it
};

DeviceFacts& Device();

void ReadDevice();                                 // fills in memory, languages and, if known, the model
void SetScreen(Vec2 size, float pixels_per_inch);  // for a window: nothing covers it, so safe_area is all of it

inline constexpr int kNeverSleep = -1, kSleepAsUsual = -2;
void SetSleepTimeout(int timeout);

enum class ScreenOrientation { Portrait, Landscape };
inline void SetScreenOrientation(ScreenOrientation) {}  // a desktop window doesn't turn

bool OpenAddress(const std::string& address);  // in the browser
const std::string& LastOpenedAddress();

void SetClipboard(const std::string& text);
std::string Clipboard();

}  // namespace engine
