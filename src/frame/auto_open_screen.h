#pragma once
// A system whose screen may open by itself on the map or in the hub. AutoOpenStateSystem checks whether the screen is
// due, and calls AutoOpen() when its turn comes. It notices by itself when the login calendar, the news or a
// full-screen announcement has closed. All other systems must report it:
//
//   AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(this, true);

namespace game {

class IAutoOpenScreen {
public:
    virtual ~IAutoOpenScreen() = default;

    // Opens the screen. Returns false if there is nothing to show any more: then the next screen opens.
    virtual bool AutoOpen() = 0;
};

}  // namespace game
