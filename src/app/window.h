#pragma once
// The window on the player's desk, or the picture that a headless run can save: the same scenes either way.

#include <memory>
#include <string>

#include "app/window_place.h"
#include "engine/draw/painter.h"
#include "engine/draw/workshop.h"
#include "services/service.h"

union SDL_Event;
struct SDL_KeyboardEvent;

namespace app {

class Window {
public:
    explicit Window(bool headless);  // headless all the same, and a log line, where there is no display

    bool IsHeadless() const { return !painter_->Window(); }
    void TakeInput();                       // of the player's mouse and keys, into the engine
    void Show();                            // the picture of now, unless nobody can see it
    engine::Bitmap Picture();               // of now
    bool Save(const std::string& picture);  // of what is on the screen now

private:
    void Draw();
    void Take(const SDL_Event& event);
    void TakeKey(const SDL_KeyboardEvent& event);
    void Measure();
    void SetAway(bool away);

    std::unique_ptr<engine::Painter> painter_;
    WindowPlace place_;
    engine::Workshop::Order icon_;     // until it is painted
    bool is_away_ = false;             // minimised: the game is told that it is paused
    services::Subscription reminder_;  // a click on one brings the window back
};

// For what must be said where there is no game to say it.
void ShowMessage(const std::string& text);

}  // namespace app
