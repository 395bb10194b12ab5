/*
 * Starts "going_victorious" on the skeleton of the child with the given name, queues "idle" behind
 * it, and passes restarts to GameBaseLoader.
 */
#include "map/lakeside_view.h"

#include "start/game_base_loader.h"

namespace game {

REGISTER(LakesideView)

void LakesideView::Greet(std::string creature) {
    auto* skeleton = GetObject()->Child(creature)->Get<engine::Skeleton>();
    skeleton->Set("going_victorious");
    skeleton->Queue("idle", true);
}

void LakesideView::StartAfresh() {
    GameBaseLoader::Instance()->ReloadGame();
}

}  // namespace game
