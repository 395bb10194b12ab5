#include "map/map_manager.h"

#include "content/tables/subchapters_data_table.h"
#include "core/state/state_manager.h"
#include "core/state/state_root_component.h"

namespace game {

SYSTEM(MapManager)

void MapManager::OnEnterState(State::Map, State::Type) {
    ShowContent(true);
    SubchapterChangedEvent.Raise({SubchaptersDataTable::GetLatestSubchapterPID(BattleTier::Normal)});
}

void MapManager::ShowContent(bool show) {
    const StateRootComponent* root = StateManager::Instance()->GetRoot(State::Map());
    if (root && root->ContentObject) root->ContentObject->SetActive(show);
}

}  // namespace game
