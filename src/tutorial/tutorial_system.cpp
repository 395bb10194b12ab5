#include "tutorial/tutorial_system.h"

namespace game {

SYSTEM(TutorialSystem)

}  // namespace game
