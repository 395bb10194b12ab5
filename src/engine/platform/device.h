#pragma once
// What the game knows of the machine and asks of it. The facts are plain values: the program reads them at its start,
// tests set what they need. The time zone is in base/date.h; to end the game there is Loop::Quit.

#include <string>
#include <vector>

#include "engine/base/math.h"

namespace engine {

struct DeviceFacts {
    int memory_megabytes = 4096;
    Vec2 screen_size = {1080, 1920};      // in pixels
    Rect safe_area = {0, 0, 1080, 1920};  // the part of it that nothing covers
    float pixels_per_inch = 400;
    std::string language = "English";          // by its English name
    std::vector<std::string> other_languages;  // that will do as well, in this order
    std::string platform = "android";
    std::string model = "Desktop";
    std::string system;  // what a phone's operating system says of itself
    std::string app_version = "1.0.0";
    std::string package_id;
    std::vector<std::string> command_line;
    bool has_window = false;  // without one, addresses and the clipboard stay inside the game
    bool has_focus = true;    // false while the player is at another window
};

DeviceFacts& Device();

void ReadDevice();                                 // fills in memory, language and model of this machine
void SetScreen(Vec2 size, float pixels_per_inch);  // for the window; nothing covers a window, so all of it is safe

inline constexpr int kNeverSleep = -1, kSleepAsUsual = -2;
void SetSleepTimeout(int timeout);

enum class ScreenOrientation { Portrait, Landscape };
inline void SetScreenOrientation(ScreenOrientation) {}  // a window on a desk stays as it is

bool OpenAddress(const std::string& address);  // in the browser
const std::string& LastOpenedAddress();

void SetClipboard(const std::string& text);
std::string Clipboard();

}  // namespace engine
