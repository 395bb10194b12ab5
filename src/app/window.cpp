/*
 * Owns the surface that the game is drawn on, and connects SDL with the engine. The constructor
 * opens a real window or, without a display, an invisible picture of fixed size, and IsHeadless()
 * tells them apart from then on. TakeInput passes on the waiting events, then stores the window's
 * place and measures the game's area again, so that the next frame fits a changed window. Show and
 * Picture share the same drawing, with the margins first and the game above them.
 */
#include "app/window.h"

#include <SDL.h>

#include <utility>

#include "app/icon.h"
#include "devtools/console/debug_console.h"
#include "devtools/developer_mode.h"
#include "engine/core/call_each.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/ui/input.h"
#include "engine/view/view.h"
#include "services/notifications.h"
#include "ui/fx/debug_overlays.h"

namespace app {
namespace {

using engine::Input::Key;

constexpr int kWidth = 1080, kHeight = 1920;                               // pixels of the picture in a headless run
// Measure() keeps the game's area between these two shapes, width divided by height.
constexpr float kMaxAspectRatio = 9.0f / 16, kMinAspectRatio = 9.0f / 21;  // of phones

const engine::Color kGround(0.051f, 0.082f, 0.188f);  // the colour of the curtain, and of margins without a picture

// Only keys that don't produce text are needed here. Letters arrive as SDL_TEXTINPUT, already in
// the player's keyboard layout.
constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
    {SDLK_ESCAPE, Key::Escape}, {SDLK_RETURN, Key::Return},      {SDLK_KP_ENTER, Key::Return}, {SDLK_SPACE, Key::Space},
    {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},          {SDLK_RIGHT, Key::Right},     {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},       {SDLK_BACKSPACE, Key::Backspace}};

std::optional<Key> KeyOf(SDL_Keycode code) {
    for (const auto& [theirs, ours] : kKeys)
        if (theirs == code) return ours;
    return {};
}

// While the developers' console is open, it gets the keys instead of the game, except for F2 to F12.
using game::DebugConsole;
constexpr std::pair<SDL_Keycode, void (DebugConsole::*)()> kConsoleKeys[] = {
    {SDLK_ESCAPE, &DebugConsole::Toggle},   {SDLK_RETURN, &DebugConsole::Enter}, {SDLK_KP_ENTER, &DebugConsole::Enter},
    {SDLK_BACKSPACE, &DebugConsole::Erase}, {SDLK_TAB, &DebugConsole::Complete}, {SDLK_UP, &DebugConsole::Earlier},
    {SDLK_DOWN, &DebugConsole::Later}};

bool IsConsoleOpen() {
    // The mode is checked first, so the console isn't even asked for in a normal game.
    return game::DeveloperMode::IsOn && DebugConsole::Instance()->IsOpen();
}

void TellFocus(bool focused) {
    // Set before the components are told, so that those that look at the device in OnFocus find
    // the new state.
    engine::Device().has_focus = focused;
    if (focused) engine::Input::NoteWindowReturn();
    engine::objects::CallEach([&](engine::Component& component) { component.OnFocus(focused); });
}

// Without a display SDL falls back to an invisible one. That only counts if SDL_VIDEODRIVER asks for it.
bool HasDisplay() {
    if (SDL_Init(SDL_INIT_VIDEO) != 0) return false;
    return std::getenv("SDL_VIDEODRIVER") || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
}

// Fills the margins beside the game, if the window has any: there the lake of the title screen continues, dim and
// blurred, and fades out towards the game.
void DrawMargins(engine::Painter& painter) {
    constexpr float kMaxPlainMargins = 24;  // pixels, both margins together
    const engine::Vec2 pixels = painter.PixelSize();
    // Narrow margins stay plain in the ground colour that Draw() has filled the window with.
    if (pixels.x <= engine::Device().screen_size.x + kMaxPlainMargins) return;
    // Static, so the sprites are made once, when margins first appear, and not in each frame.
    static const engine::Sprite lake = engine::Sprite::Parse("painted:wide_lakeland");
    static const engine::Sprite shade = engine::Sprite::Of({.fill = kGround, .glow = kGround, .glow_size = 240});
    // The lake has the game's full height and at least the window's shape. In a window of 1920 x
    // 1080 it is 1920 * 1.78 = 3413 units wide or more, and starting at (1080 - 3413) / 2 = -1167
    // keeps its middle behind the game.
    const float width = kHeight * std::max(lake.Size().x / lake.Size().y, pixels.x / pixels.y);
    painter.SetView(engine::FitView({kWidth, kHeight}, pixels));
    painter.Draw(lake, engine::Rect{(kWidth - width) / 2, 0, width, kHeight}, {}, engine::Color(1, 1, 1, 0.3f));
    // Covers the lake behind the game. Its glow reaches beyond the edges and makes the fade.
    painter.Draw(shade, engine::Rect{0, 0, kWidth, kHeight});
}

}  // namespace

Window::Window(bool headless) {
    if (!headless && HasDisplay()) painter_ = engine::Painter::ForWindow("Duskmere", kWidth / 2, kHeight / 2);
    // Open() restores the stored size and shows the window, so it must come before Measure().
    if (painter_) place_.Open(painter_->Window());
    if (!headless) engine::Input::double_tap_time = 0.4;
    // Reached in a headless run, but also when no window could be had. Everything after this can
    // rely on a painter.
    if (!painter_) painter_ = engine::Painter::Offscreen(kWidth, kHeight);
    Measure();
    if (IsHeadless()) return;
    // Painted as a job, so that the start needn't wait for it. TakeInput() sets it when it is
    // done.
    icon_ = PaintIcon();
    reminder_ = services::Notifications::Instance().OnClicked([this](const std::string&) {
        SDL_RestoreWindow(painter_->Window());
        SDL_RaiseWindow(painter_->Window());
    });
}

// The game fills an upright part of the window, whatever shape the player gives the window.
void Window::Measure() {
    engine::Device().has_window = !IsHeadless();
    // A window of 1920 x 1080 is too wide: the game gets 1080 * 9 / 16 = 608 by 1080. One of 1080
    // x 2640 is too high: the game gets 1080 by 1080 * 21 / 9 = 2520. Any shape in between is
    // filled completely.
    const engine::Vec2 pixels = painter_->PixelSize();
    const engine::Vec2 size{std::min(pixels.x, std::round(pixels.y * kMaxAspectRatio)),
                            std::min(pixels.y, std::round(pixels.x / kMinAspectRatio))};
    // Pixels per inch: 400 at the full height of 1920 pixels, as on a phone.
    if (engine::Device().screen_size != size) engine::SetScreen(size, 400 * size.y / float(kHeight));
}

void Window::TakeInput() {
    if (IsHeadless()) return;
    // The exchange empties icon_, so the icon is set only once.
    if (icon_ && icon_.IsDone()) SetIcon(painter_->Window(), std::exchange(icon_, {}).Get());
    // Once the game is quitting, the remaining events are left alone, even those that already wait
    // behind the one that ended it.
    for (SDL_Event event; !engine::Loop::IsQuitting() && SDL_PollEvent(&event);) Take(event);
    place_.Follow(painter_->Window());
    Measure();
}

void Window::Take(const SDL_Event& event) {
    const auto place = [&](int x, int y) {
        // From the window's coordinates to pixels, then back through the view to the coordinates
        // in which the game is laid out.
        return painter_->View().Inverse() * painter_->FromWindow({float(x), float(y)});
    };
    switch (event.type) {
        case SDL_QUIT:
            engine::Loop::Quit();
            break;
        case SDL_MOUSEMOTION:
            engine::Input::Move(place(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) engine::Input::Press(place(event.button.x, event.button.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) engine::Input::Release(place(event.button.x, event.button.y));
            break;
        case SDL_MOUSEWHEEL:
            engine::Input::Wheel(place(event.wheel.mouseX, event.wheel.mouseY),
                                 {event.wheel.preciseX, event.wheel.preciseY});
            break;
        case SDL_KEYDOWN:
            TakeKey(event.key);
            break;
        case SDL_TEXTINPUT:
            if (IsConsoleOpen())
                DebugConsole::Instance()->Type(event.text.text);
            else
                engine::Input::Text(event.text.text);
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) TellFocus(true);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) TellFocus(false);
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) SetAway(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED) SetAway(false);
            break;
        default:
            break;
    }
}

void Window::SetAway(bool away) {
    // SDL also reports a window as restored when it was maximised before. Only real changes get
    // through, so components never hear the same state twice in a row.
    if (std::exchange(is_away_, away) == away) return;
    engine::objects::CallEach([away](engine::Component& component) { component.OnPause(away); });
}

// The order of the checks decides who gets a key: first F1 for the console, then the open console,
// then shortcuts, and the game last. Nearly every branch returns, so that a key doesn't act twice.
void Window::TakeKey(const SDL_KeyboardEvent& event) {
    const SDL_Keycode code = event.keysym.sym;
    // Comes before the console's own keys, so F1 closes it as well. Without the check for repeats,
    // holding the key would make it flicker.
    if (code == SDLK_F1 && game::DeveloperMode::IsOn && !event.repeat) return DebugConsole::Instance()->Toggle();
    if (IsConsoleOpen()) {
        for (const auto& [key, act] : kConsoleKeys)
            if (key == code) (DebugConsole::Instance()->*act)();
        // Also returns when Escape has just closed the console, so the game doesn't react to the
        // same key.
        if (code < SDLK_F2 || code > SDLK_F12) return;
    }
    // Stands before the check for repeats, so holding the keys pastes again and again.
    if (code == SDLK_v && event.keysym.mod & KMOD_CTRL) return engine::Input::Text(engine::Clipboard());
    if (code == SDLK_a && event.keysym.mod & KMOD_CTRL) return engine::Input::KeyDown(Key::MarkAll);
    const std::optional<Key> key = KeyOf(code);
    const bool edits = key && *key != Key::Escape && *key != Key::Return && *key != Key::Space;
    if (event.repeat && !edits) return;  // only keys for editing repeat while they are held down
    if (code == SDLK_q && event.keysym.mod & KMOD_CTRL) return engine::Loop::Quit();
    // Returns before the end, so Alt and Return don't also confirm something in the game.
    if (code == SDLK_F11 || (key == Key::Return && event.keysym.mod & KMOD_ALT))
        return WindowPlace::SwitchFullScreen(painter_->Window());
    if (code == SDLK_F2) game::FPSDisplay::Instance()->Toggle();
    if (code == SDLK_F3) game::TimeDisplay::Instance()->Toggle();
    if (code == SDLK_F4 && game::DeveloperMode::IsOn) game::DeveloperMode::ToggleStatistics();
    // Keys without an entry in kKeys, such as F2, end here without reaching the game.
    if (key) engine::Input::KeyDown(*key);
}

void Window::Show() {
    if (IsHeadless() || SDL_GetWindowFlags(painter_->Window()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    Draw();
}

void Window::Draw() {
    painter_->Begin(kGround);
    DrawMargins(*painter_);
    engine::View::Draw(*painter_);
    painter_->End();
}

engine::Bitmap Window::Picture() {
    // Draws afresh instead of relying on Show(), which does nothing in a headless run or while the
    // window is minimised.
    Draw();
    return painter_->Read();
}

}  // namespace app
