/*
 * Drives a window on SDL's dummy video driver with synthetic events and compares the results in
 * the engine, the stored preferences and the pixels. Push and PressKey merely put events into
 * SDL's queue; they take effect when the test calls TakeInput on the window, and some results also
 * need a step of the engine's loop. OurWindow finds the SDL handle behind the window, so that
 * tests can resize, hide or inspect it. The fixture resets the global input and device state that
 * a window changes. The last test needs no window and checks the choice of a place against a
 * table.
 */
#include "app/window.h"

#include <SDL.h>

#include "app/window_place.h"
#include "engine/core/engine_test.h"
#include "engine/core/loop.h"
#include "engine/draw/paint_queue.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/platform/temporary_data.h"
#include "engine/ui/input.h"

namespace {

// Writes down the callbacks in the order of their arrival, so that one comparison of text checks
// both their order and their number.
class Diary final : public engine::Component {
public:
    void OnFocus(bool focused) override { text += focused ? "back, " : "away, "; }
    void OnQuit() override { text += "over"; }
    std::string text;
};

// SDL_Event is a union, so the window's event code is written only for window events. Other types
// keep the zeros from the initialisation.
void Push(Uint32 type, Uint8 window_event = 0) {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_WINDOWEVENT) event.window.event = window_event;
    SDL_PushEvent(&event);
}

// Queues a key that goes down, without a release. A repeat is what SDL reports while a key is
// held.
void PressKey(SDL_Keycode key, Uint16 modifiers = 0, bool is_repeat = false) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym = {.sym = key, .mod = modifiers};
    event.key.repeat = is_repeat;
    SDL_PushEvent(&event);
}

// Tries IDs from 0 and returns the first that belongs to a window, or null if none below 100 does.
SDL_Window* OurWindow() {
    SDL_Window* ours = nullptr;
    for (Uint32 number = 0; !ours && number < 100; ++number) ours = SDL_GetWindowFromID(number);
    return ours;
}

class WindowTest : public EngineTest {
protected:
    // Both values are global and outlive the window, which is a local of the test and already
    // destroyed here.
    void TearDown() override {
        engine::Input::double_tap_time = 0;  // a window sets it, and other tests tap too quickly for that
        engine::Device().has_focus = true;   // otherwise the battles of other tests would begin with a pause
        EngineTest::TearDown();
    }
};

}  // namespace

TEST_F(WindowTest, GameGetsNoMoreEventsAfterItsEnd) {
    // SDL reads this variable when its video starts, so it must be set before the window is
    // created.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    app::Window window(false);
    ASSERT_FALSE(window.IsHeadless());
    window.TakeInput();  // drop the events of the window's opening

    // The diary is added after the first TakeInput, so its text begins with the events pushed
    // below.
    const auto* diary = engine::Object::Create("Diary")->Add<Diary>();
    Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED);
    Push(SDL_QUIT);
    Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    window.TakeInput();
    // The loss of focus behind SDL_QUIT is taken in the same call. If it still reached the game,
    // the text would end with "overaway, ".
    EXPECT_EQ(diary->text, "away, back, over");
}

TEST_F(WindowTest, KeysForConfirmingFullScreenAndQuittingWork) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    app::Window window(false);
    window.TakeInput();  // drop the events of the window's opening
    // One call passes the queued events on, runs a single step of the loop and then reads the
    // result, so each key is judged in a step of its own.
    const auto was_confirmed = [&window] {
        window.TakeInput();
        engine::Loop::Step();
        return engine::Input::WasConfirmPressed();
    };
    for (const SDL_Keycode key : {SDLK_RETURN, SDLK_SPACE, SDLK_KP_ENTER}) {
        PressKey(key);
        EXPECT_TRUE(was_confirmed());
        PressKey(key, 0, true);
        EXPECT_FALSE(was_confirmed()) << "a key that is held down must count only once";
    }
    // SDL's flag for desktop full screen contains the bit of SDL_WINDOW_FULLSCREEN, so this mask
    // recognises both kinds.
    const auto fills_screen = [] { return (SDL_GetWindowFlags(OurWindow()) & SDL_WINDOW_FULLSCREEN) != 0; };
    PressKey(SDLK_F11);
    EXPECT_FALSE(was_confirmed());
    EXPECT_TRUE(fills_screen());
    // Return confirms when pressed alone. With Alt it must switch the full screen off and not
    // confirm as well.
    PressKey(SDLK_RETURN, KMOD_LALT);
    EXPECT_FALSE(was_confirmed());
    EXPECT_FALSE(fills_screen());
    PressKey(SDLK_q, KMOD_LCTRL);
    window.TakeInput();
    EXPECT_TRUE(engine::Loop::IsQuitting());
}

// The stored window can be too large for the screen, for example after a laptop was unplugged from its monitor.
TEST_F(WindowTest, StoredPlaceChangesOnlyWhenThePlayerMovesTheWindow) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    // Declared before the window and therefore destroyed after it, so it still exists while the
    // window closes.
    const engine::TemporaryData data;
    namespace Preferences = engine::Preferences;
    for (const char* side : {"Window_X", "Window_Y"}) Preferences::SetInt(side, 60);
    Preferences::SetInt("Window_Width", 1800);
    Preferences::SetInt("Window_Height", 3200);
    app::Window window(false);
    // Polls the window for about 0.7 seconds of real time, so that a change that is stored with a
    // delay is stored before the checks.
    const auto rest = [&window] {
        for (int i = 0; i < 7; ++i) SDL_Delay(100), window.TakeInput();
    };
    rest();
    int width = 0, height = 0;
    SDL_GetWindowSize(OurWindow(), &width, &height);
    EXPECT_LT(height, 1000);
    // The window was shrunk to fit the screen, but the wish for 3200 must survive for the day when
    // the large monitor is back.
    EXPECT_EQ(Preferences::GetInt("Window_Height"), 3200);
    SDL_SetWindowSize(OurWindow(), 300, 500);
    rest();
    EXPECT_EQ(Preferences::GetInt("Window_Height"), 500);
}

// While no scene is loaded, the game draws nothing. The lake beside the game must not show in its place.
TEST_F(WindowTest, LakeFillsOnlyTheMarginsOfAWideWindow) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    app::Window window(false);
    SDL_SetWindowSize(OurWindow(), 1600, 900);
    window.TakeInput();
    engine::Bitmap picture;
    // Compares a whole column with the top pixel of column 800, the middle of the window. An empty
    // picture has no rows and counts as plain.
    const auto is_plain = [&picture](int x) {
        for (int y = 0; y < picture.height; ++y)
            if (picture.Row(y)[x] != picture.Row(0)[800]) return false;
        return true;
    };
    window.Picture();  // begins to paint the lake, after all that earlier tests have queued
    while (engine::PaintQueue::Unfinished() > 0) SDL_Delay(10);
    // The lake appears some time after it was requested. The loop ends as soon as column 100 shows
    // it, or after about 10 seconds.
    for (int i = 0; i < 1000 && (!picture || is_plain(100)); ++i) SDL_Delay(10), picture = window.Picture();
    for (const int beside : {100, 1500}) EXPECT_FALSE(is_plain(beside));
    // A centred strip of 9:16 is about 506 pixels wide at a height of 900, from 547 to 1053.
    // Columns 560 and 1040 are therefore just inside its edges.
    for (const int inside : {560, 800, 1040}) EXPECT_TRUE(is_plain(inside));

    // The player sees the window, which is a copy of the picture.
    SDL_Surface* shown = SDL_GetWindowSurface(OurWindow());
    ASSERT_TRUE(shown && shown->w == picture.width && shown->h == picture.height);
    // Reads the surface by its pitch, which counts bytes and may exceed the width of a row. The
    // shift by 8 drops the top byte: 0xFF102030 and 0x00102030 differ by 0xFF000000, which becomes
    // 0.
    const auto wrong_pixels = [&] {
        int wrong = 0;
        for (int y = 0; y < picture.height; ++y) {
            const auto* row =
                reinterpret_cast<const uint32_t*>(static_cast<const char*>(shown->pixels) + y * shown->pitch);
            for (int x = 0; x < picture.width; ++x) wrong += (row[x] ^ picture.Row(y)[x]) << 8 != 0;  // without alpha
        }
        return wrong;
    };
    EXPECT_EQ(wrong_pixels(), 0) << "the window must show the same as the picture";
    // Wiping the surface while it is hidden shows whether the next call copies the picture again
    // instead of skipping an unchanged one.
    SDL_HideWindow(OurWindow());
    SDL_FillRect(shown, nullptr, 0);
    SDL_ShowWindow(OurWindow());
    picture = window.Picture();
    EXPECT_EQ(wrong_pixels(), 0) << "what was hidden must be shown again, even if the picture hasn't changed";
}

TEST(WindowPlace, FitsTheScreensThatAreConnected) {
    const SDL_Rect laptop{0, 27, 1366, 741}, beside{1366, 0, 2560, 1440}, unknown{};
    struct Case {
        SDL_Rect wished;
        std::vector<SDL_Rect> screens;
        SDL_Rect place;
    };
    // On the laptop alone, the height of 1280 shrinks to 666, nine tenths of 741, and the width in
    // proportion to 375. The right edge then limits x to 1366 - 375 = 991. In the case that is
    // mostly off screen, y becomes 27 + 741 - 20 - 658 = 90, where 20 is the second argument of
    // Find. Without screens, the wish is ignored.
    for (const Case& each : {Case{unknown, {laptop, beside}, {496, 54, 374, 666}},      // a first start
                             Case{{100, 40, 370, 658}, {laptop}, {100, 40, 370, 658}},  // the stored place fits
                             Case{{2000, 50, 720, 1280}, {laptop, beside}, {2000, 50, 720, 1280}},
                             Case{{2000, 50, 720, 1280}, {laptop}, {991, 50, 375, 666}},  // `beside` is unplugged
                             Case{{-200, 700, 370, 658}, {laptop}, {0, 90, 370, 658}},    // mostly off screen
                             Case{{9, 9, 370, 658}, {}, {54, 86, 972, 1728}}}) {
        const SDL_Rect place = app::WindowPlace::Find(each.wished, 20, each.screens);
        EXPECT_TRUE(SDL_RectEquals(&place, &each.place))
            << place.x << ' ' << place.y << ' ' << place.w << ' ' << place.h;
    }
}
