#include "tutorial/dialogue_system.h"

namespace game {

SYSTEM(DialogueSystem)

}  // namespace game
