#pragma once
// A system whose screen may open by itself when the player comes to the map or the hub. AutoOpenStateSystem asks it
// whether it has something to show, and calls it when its turn comes. When the screen closes, the system says so:
//
//   AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(this, true);

namespace game {

class IAutoOpenScreen {
public:
    virtual ~IAutoOpenScreen() = default;

    // Its turn has come. False when there is nothing to show any more: the next one follows.
    virtual bool AutoOpen() = 0;
};

}  // namespace game
