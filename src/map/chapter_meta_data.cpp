/*
 * Builds the records for the nodes of one chapter and works out from the player's victories
 * whether the chapter is open. Initialise() has to parse the conditions before it sets the state,
 * because CheckForUnlock() reads UnlockBattles. Later changes of the battle progress repeat the
 * test.
 */
#include "map/chapter_meta_data.h"

#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"

namespace game {

void ChapterMetaData::Initialise(int chapterIndex) {
    if (!DataLayer::IsNull()) DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    ChapterData = ChaptersDataTable::Instance()->GetValue(chapterIndex);
    if (!ChapterData) return;
    ParseUnlockSet(ChapterData->UnlockNodeSet);
    for (const NodeDataTableEntry* node : NodesDataTable::Instance()->GetNodesForChapter(chapterIndex)) {
        auto& record = PersistentNodeData[node->PID] = std::make_shared<NodeMetaData>();
        record->Initialise(node->PID);
    }
    SetInitialState();
}

// For chapters, a 0 in the table stands for no condition, not for node 0.
void ChapterMetaData::ParseUnlockSet(const std::string& text) {
    UnlockNodeSet = NodeUnlockSet::Parse(text, ChapterData->Act, ChapterData->PID);
    // Takes out the zeros first and then the lists this leaves empty: {0} disappears altogether,
    // while {0, 5} becomes {5}.
    for (NodeUnlockSet::NodeList& list : UnlockNodeSet.NodeSet)
        std::erase_if(list.Nodes, [](const NodePlacementData& node) { return node.NodeID == 0; });
    std::erase_if(UnlockNodeSet.NodeSet, [](const auto& list) { return list.Nodes.empty(); });
    UnlockBattles = UnlockNodeSet.Battles();
}

bool ChapterMetaData::CheckForUnlock() const {
    return IsAnyWon(UnlockBattles, BattleTier::Normal);
}

NodeMetaData* ChapterMetaData::FindNode(int nodePID) const {
    const auto* node = PersistentNodeData.Find(nodePID);
    return node ? node->get() : nullptr;
}

void ChapterMetaData::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Compares addresses, so changes to another user's data are ignored. Only a locked chapter is
    // tested again, so progress never locks an open one here.
    if (e.Property == "BattleProgressT1" && &e.Data == UtilityMethods::User().get() && IsLocked()) SetInitialState();
}

}  // namespace game
