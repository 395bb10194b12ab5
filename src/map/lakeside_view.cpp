#include "map/lakeside_view.h"

#include "data/layer/data_layer.h"
#include "data/records/user_key_data.h"
#include "start/game_base_loader.h"

namespace game {

REGISTER(LakesideView)

void LakesideView::OnEnable() {
    const DataLayer& player = *DataLayer::Instance();
    Level->SetContent(std::to_string(player.UserGameData->lvl));
    Keys->SetContent(std::to_string(player.UserKeyData->keys));
}

void LakesideView::Greet(std::string creature) {
    auto* skeleton = GetObject()->Child(creature)->Get<engine::Skeleton>();
    skeleton->Set("going_victorious");
    skeleton->Queue("idle", true);
}

void LakesideView::StartAfresh() {
    GameBaseLoader::Instance()->ReloadGame();
}

}  // namespace game
