#pragma once

namespace app {

// If the game crashes from now on, tells the player what to do. The shell only says "Segmentation fault".
void AnnounceCrashes();

}  // namespace app
