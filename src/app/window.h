#pragma once
// The window of the game, or the picture that a headless run can save. Both show the same scenes.

#include <memory>
#include <string>

#include "app/window_place.h"
#include "engine/draw/paint_queue.h"
#include "engine/draw/painter.h"
#include "services/service.h"

union SDL_Event;
struct SDL_KeyboardEvent;

namespace app {

class Window {
public:
    explicit Window(bool headless);  // also headless if there is no display

    bool IsHeadless() const { return !painter_->Window(); }
    void TakeInput();          // passes mouse and keyboard events to the engine
    void Show();               // draws the current frame; no-op while no window is shown
    engine::Bitmap Picture();  // a picture of the current frame

private:
    void Draw();
    void Take(const SDL_Event& event);
    void TakeKey(const SDL_KeyboardEvent& event);
    void Measure();
    void SetAway(bool away);

    std::unique_ptr<engine::Painter> painter_;
    WindowPlace place_;
    engine::PaintQueue::Job icon_;     // empty once the window has it
    bool is_away_ = false;             // minimised: the game has been told to pause
    services::Subscription reminder_;  // a click on a reminder brings the window back
};

}  // namespace app
