#pragma once
// Opens the window at the size and place that the player gave it last time, which are stored in the preferences. If the
// screen has become too small for that, the window is moved or shrunk, but the stored place stays the same: it applies
// again at the next start with enough room.

#include <SDL_rect.h>

#include <optional>
#include <span>

struct SDL_Window;

namespace app {

class WindowPlace {
public:
    void Open(SDL_Window* window);    // the window must still be hidden
    void Follow(SDL_Window* window);  // call it in each frame: stores the place once it stops changing
    static void SwitchFullScreen(SDL_Window* window);

    // Returns where to open the window. `frame` is the height in pixels of what the desktop adds above and below it.
    // `screens` are the parts of the screens that no panel covers, with the main screen first. A window without a
    // stored place is centred. Others stay where they were if they fit there. Otherwise they are moved into the screen
    // that has the largest part of them, or else the main one, and are shrunk if necessary.
    static SDL_Rect Find(const SDL_Rect& wished, int frame, std::span<const SDL_Rect> screens);

private:
    enum Look { Free, Maximised, FullScreen };
    static Look LookOf(SDL_Window* window);

    SDL_Rect area_{};                // upper left corner of the frame, and size of the window inside
    std::optional<SDL_Rect> given_;  // where the window was opened; an empty area once the player has moved it
    Look look_ = Free;
    Uint64 since_ = 0;  // milliseconds: when area_ or look_ last changed
};

}  // namespace app
