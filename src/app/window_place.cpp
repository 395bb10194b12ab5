#include "app/window_place.h"

#include <SDL.h>

#include <algorithm>
#include <vector>

#include "engine/platform/preferences.h"

namespace app {
namespace {

namespace Preferences = engine::Preferences;

constexpr float kShape = 9.0f / 16;
constexpr int kMaxNewHeight = 1920;                   // of a new window; players can make it higher
constexpr float kPartOfScreen = 0.9f;                 // the rest is for the window's frame
constexpr int kLeastWidth = 270, kLeastHeight = 480;  // in a smaller window blocks are hard to hit

constexpr int kUsualFrame = 30;  // height in pixels of title bar and lower border, until the real one is known

constexpr const char *kLook = "Window_Look", *kFrame = "Window_Frame";

struct Side {
    const char* name;
    int SDL_Rect::* length;
};
constexpr Side kSides[] = {{"Window_X", &SDL_Rect::x},
                           {"Window_Y", &SDL_Rect::y},
                           {"Window_Width", &SDL_Rect::w},
                           {"Window_Height", &SDL_Rect::h}};

int SharedArea(const SDL_Rect& a, const SDL_Rect& b) {
    SDL_Rect shared;
    return SDL_IntersectRect(&a, &b, &shared) ? shared.w * shared.h : 0;
}

SDL_Rect InTheMiddle(const SDL_Rect& screen, int frame) {
    const int height = std::min(kMaxNewHeight, int(float(screen.h) * kPartOfScreen)),
              width = int(float(height) * kShape);
    return {screen.x + (screen.w - width) / 2, screen.y + (screen.h - height - frame) / 2, width, height};
}

std::vector<SDL_Rect> Screens() {
    std::vector<SDL_Rect> screens;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
        if (SDL_Rect screen; SDL_GetDisplayUsableBounds(i, &screen) == 0) screens.push_back(screen);
    return screens;
}

struct Frame {
    int top = 0, left = 0, bottom = 0, right = 0;
};
Frame FrameOf(SDL_Window* window) {
    Frame frame;
    if (SDL_GetWindowBordersSize(window, &frame.top, &frame.left, &frame.bottom, &frame.right) != 0) return {};
    return frame;
}

SDL_Rect AreaOf(SDL_Window* window) {
    SDL_Rect area;
    SDL_GetWindowPosition(window, &area.x, &area.y);
    SDL_GetWindowSize(window, &area.w, &area.h);
    const Frame frame = FrameOf(window);  // windows are placed by the corner of their frame
    return {area.x - frame.left, area.y - frame.top, area.w, area.h};
}

}  // namespace

WindowPlace::Look WindowPlace::LookOf(SDL_Window* window) {
    const Uint32 flags = SDL_GetWindowFlags(window);
    if (flags & SDL_WINDOW_FULLSCREEN) return FullScreen;
    return flags & SDL_WINDOW_MAXIMIZED ? Maximised : Free;
}

SDL_Rect WindowPlace::Find(const SDL_Rect& wished, int frame, std::span<const SDL_Rect> screens) {
    if (screens.empty()) return InTheMiddle({0, 0, 1080, 1920}, frame);
    if (wished.w <= 0 || wished.h <= 0) return InTheMiddle(screens.front(), frame);
    const SDL_Rect& screen =
        *std::ranges::max_element(screens, {}, [&](const SDL_Rect& each) { return SharedArea(wished, each); });
    SDL_Rect place = wished;
    if (wished.w > screen.w || wished.h + frame > screen.h) {
        const float part = std::min(float(screen.w) / float(wished.w), float(screen.h) / float(wished.h));
        place.w = int(float(wished.w) * part * kPartOfScreen);
        place.h = int(float(wished.h) * part * kPartOfScreen);
    }
    place.x = std::clamp(wished.x, screen.x, screen.x + screen.w - place.w);
    place.y = std::clamp(wished.y, screen.y, std::max(screen.y + screen.h - place.h - frame, screen.y));
    return place;
}

void WindowPlace::Open(SDL_Window* window) {
    SDL_Rect wished{};
    for (const Side& side : kSides) wished.*side.length = Preferences::GetInt(side.name);
    const SDL_Rect place = Find(wished, Preferences::GetInt(kFrame, kUsualFrame), Screens());
    SDL_SetWindowMinimumSize(window, std::min(kLeastWidth, place.w), std::min(kLeastHeight, place.h));
    SDL_SetWindowSize(window, place.w, place.h);
    SDL_SetWindowPosition(window, place.x, place.y);
    const int look = Preferences::GetInt(kLook);
    if (look == FullScreen) SwitchFullScreen(window);
    SDL_ShowWindow(window);
    if (look == Maximised) SDL_MaximizeWindow(window);
}

// While the window fills the screen, its place isn't stored, so that it can return to where it was before.
void WindowPlace::Follow(SDL_Window* window) {
    constexpr Uint64 kSettlingTime = 500;  // milliseconds; by then a window has changed both its place and its look
    if (SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    const SDL_Rect area = AreaOf(window);
    const Look look = LookOf(window);
    if (!SDL_RectEquals(&area, &area_) || look != look_) {
        area_ = area;
        look_ = look;
        since_ = SDL_GetTicks64();
    }
    if (SDL_GetTicks64() - since_ < kSettlingTime) return;
    Preferences::SetInt(kLook, look);
    if (look != Free) return;
    const Frame frame = FrameOf(window);
    Preferences::SetInt(kFrame, frame.top + frame.bottom);
    if (!given_) given_ = area;
    if (SDL_RectEquals(&area, &*given_)) return;
    given_ = SDL_Rect{};  // empty: from now on every place is the player's choice
    for (const Side& side : kSides) Preferences::SetInt(side.name, area.*side.length);
}

void WindowPlace::SwitchFullScreen(SDL_Window* window) {
    SDL_SetWindowFullscreen(window, LookOf(window) == FullScreen ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

}  // namespace app
