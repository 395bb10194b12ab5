#pragma once
// A system whose screen may open by itself when the player comes to the map or the hub. AutoOpenStateSystem asks
// whether the screen is due, and calls AutoOpen() when it is its turn. The system must report when the screen has
// closed:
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
