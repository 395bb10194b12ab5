/*
 * Translates SDL events into calls to Input. Positions are converted from the window's points to
 * screen pixels, and key codes go through KeyOf, which drops those that Input has no use for.
 * Typed and pasted text both arrive through Input::Text.
 */
#include "engine/ui/window_input.h"

#include <SDL_events.h>

#include <optional>

#include "engine/platform/device.h"
#include "engine/ui/input.h"

namespace engine {

namespace {

// The back button of Android counts as Escape, and the Enter key of the number pad as Return.
std::optional<Input::Key> KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Input::Key::Escape;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Input::Key::Return;
        case SDLK_BACKSPACE:
            return Input::Key::Backspace;
        case SDLK_DELETE:
            return Input::Key::Delete;
        case SDLK_LEFT:
            return Input::Key::Left;
        case SDLK_RIGHT:
            return Input::Key::Right;
        case SDLK_HOME:
            return Input::Key::Home;
        case SDLK_END:
            return Input::Key::End;
        default:
            return std::nullopt;
    }
}

}  // namespace

void TakeWindowEvent(const SDL_Event& event, Vec2 window_size) {
    const Vec2 screen = Device().screen_size;
    // Scales to pixels and turns y upwards: with a window of 400 x 300 and a screen of 800 x 600,
    // (100, 75) becomes (200, 450). Neither side of window_size may be 0.
    const auto point = [&](int x, int y) {  // windows count from the upper left
        return Vec2{float(x) * screen.x / window_size.x, screen.y - float(y) * screen.y / window_size.y};
    };
    switch (event.type) {
        case SDL_MOUSEMOTION:
            return Input::Move(point(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) Input::Press(point(event.button.x, event.button.y));
            return;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) Input::Release(point(event.button.x, event.button.y));
            return;
        case SDL_MOUSEWHEEL:
            return Input::Wheel(point(event.wheel.mouseX, event.wheel.mouseY),
                                {event.wheel.preciseX, event.wheel.preciseY});
        case SDL_TEXTINPUT:
            return Input::Text(event.text.text);
        case SDL_KEYDOWN:
            // A key that is held down repeats only if it comes after Return in Input::Key, so the
            // order of that enum matters: one long press of Escape or Return counts once.
            if (const auto key = KeyOf(event.key.keysym.sym); key && (!event.key.repeat || *key > Input::Key::Return))
                Input::KeyDown(*key);
            // Ctrl+V, or Cmd+V on a Mac, enters the clipboard as if it had been typed.
            if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)))
                Input::Text(Clipboard());
            return;
        default:
            return;
    }
}

}  // namespace engine
