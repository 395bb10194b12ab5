#pragma once
// The window on the player's desk, or the picture that a headless run can save: the same scenes either way.

#include <memory>
#include <string>

#include "engine/draw/painter.h"

union SDL_Event;

namespace app {

class Window {
public:
    // Without a display it falls back to headless.
    explicit Window(bool headless);

    bool IsHeadless() const { return !painter_->Window(); }
    void TakeInput();  // of the player's mouse and keys, into the engine
    void Draw();
    bool Save(const std::string& picture);  // of what is on the screen now

private:
    void Take(const SDL_Event& event);
    void Measure();

    std::unique_ptr<engine::Painter> painter_;
};

}  // namespace app
