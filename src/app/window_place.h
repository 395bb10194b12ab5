#pragma once
// Where the window stands: as large as its player has made it, and where he has put it. The preferences keep that from
// one evening to the next. It is put right when there is less room by then, but only for that evening: whoever has his
// large screen again finds it there as it was.

#include <SDL_rect.h>

#include <optional>
#include <span>

struct SDL_Window;

namespace app {

class WindowPlace {
public:
    void Open(SDL_Window* window);    // that is still hidden
    void Follow(SDL_Window* window);  // each frame: keeps its place once it has come to rest there
    static void SwitchFullScreen(SDL_Window* window);

    // Of each screen what no panel covers; the first one is the main screen. The frame is what the desktop puts above
    // and below the window, in pixels.
    // A window that nobody has placed yet stands in the middle. Another one stays where it is if all of it can be seen
    // there, else it goes to the nearest place where it can, and gets smaller if it must.
    static SDL_Rect Find(const SDL_Rect& wished, int frame, std::span<const SDL_Rect> screens);

private:
    enum Look { Free, Maximised, FullScreen };
    static Look LookOf(SDL_Window* window);

    SDL_Rect area_{};                // from the frame's upper left corner on
    std::optional<SDL_Rect> given_;  // where it came to rest by itself
    Look look_ = Free;
    Uint64 since_ = 0;  // when the window has been like that
};

}  // namespace app
