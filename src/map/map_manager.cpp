#include "map/map_manager.h"

#include <algorithm>

#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "core/state/state_manager.h"
#include "core/state/state_root_component.h"
#include "data/layer/data_layer.h"
#include "engine/base/log.h"

namespace game {

SYSTEM(MapManager)

void ResourceNodeData::OnAfterRead() {
    if (NodeDisplayName.empty() && NodePID >= Global::CConfig->LastTutorialNodeID)
        NodeDisplayName = engine::ToText(NodePID - Global::CConfig->NumTutorialNodesRemoved + 1);
}

// ---- What is known of all chapters ----

engine::Async<void> MapManager::SetupPersistentDataFireAndForget() {
    const engine::Ref<MapManager> self = this;
    co_await engine::Until([] {
        return DataLayer::UserDataInitialised && ChaptersDataTable::Instance()->IsLoaded &&
               NodesDataTable::Instance()->IsLoaded && BattlesDataTable::Instance()->IsInitialised;
    });
    if (!self) co_return;
    std::vector<int> chapters;
    for (const auto& [pid, chapter] : ChaptersDataTable::Instance()->Data) chapters.push_back(pid);
    std::ranges::sort(chapters);
    for (const int pid : chapters) {
        PersistentChapterData[pid] = std::make_shared<ChapterMetaData>();
        PersistentChapterData[pid]->Initialise(pid);
    }

    // A new player sees how the first node opens.
    const auto* first = PersistentChapterData.Find(0);
    NodeMetaData* first_node = first ? (*first)->FindNode(0) : nullptr;
    if (first_node && !DataLayer::Instance()->UserGameData->BattleProgressT1.IsBattleComplete(0)) {
        first_node->UnlockNodePending = true;
        first_node->State = NodeState::Locked;
    }

    // Without these the map is only less helpful, so it doesn't wait for ever.
    try {
        using Places = engine::OrderedMap<unsigned, ResourceToNodeData>;
        const auto places =
            co_await DataLoader::Instance()->StreamBsonDataAsync<Places>("config/node_resources.bson.encrypted");
        if (self && places) ResourceToNode = std::move(*places);
    } catch (const std::exception& error) {
        engine::LogError(std::string("Nobody knows where tokens are found: ") + error.what());
    }
    if (self) HasPersistentData = true;
}

void MapManager::OnEnterState(State::Map, State::Type) {
    ShowContent(true);
    SubchapterChangedEvent.Raise({SubchaptersDataTable::GetLatestSubchapterPID(BattleTier::Normal)});
}

void MapManager::ShowContent(bool show) {
    const StateRootComponent* root = StateManager::Instance()->GetRoot(State::Map());
    if (root && root->ContentObject) root->ContentObject->SetActive(show);
}

}  // namespace game
