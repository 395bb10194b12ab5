#include "app/window.h"

#include <SDL.h>

#include "engine/core/engine_test.h"

namespace {

class Diary final : public engine::Component {
public:
    void OnFocus(bool focused) override { text += focused ? "back, " : "away, "; }
    void OnQuit() override { text += "over"; }
    std::string text;
};

void Push(Uint32 type, Uint8 window_event = 0) {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_WINDOWEVENT) event.window.event = window_event;
    SDL_PushEvent(&event);
}

class WindowTest : public EngineTest {};

}  // namespace

TEST_F(WindowTest, TheGameHearsNothingAfterItsEnd) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    app::Window window(false);
    ASSERT_FALSE(window.IsHeadless());
    window.TakeInput();  // what the window said as it opened

    const auto* diary = engine::Object::Create("Diary")->Add<Diary>();
    Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED);
    Push(SDL_QUIT);
    Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
    window.TakeInput();
    EXPECT_EQ(diary->text, "away, back, over");
}
