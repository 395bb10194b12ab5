/*
 * Answers questions about map nodes: which ones lie in a chapter, which one starts a battle, and
 * what label players see. OnTableLoadComplete() groups the loaded records by chapter, and the
 * chapter look-ups depend on it; look-ups by battle scan Data directly.
 */
#include "content/tables/nodes_data_table.h"

#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"

namespace game {

SYSTEM(NodesDataTable)

void NodesDataTable::OnTableLoadComplete() {
    // The lists hold plain pointers to records owned by Data, so they are rebuilt from nothing;
    // otherwise a repeated call would add to the old lists.
    ChapterNodes.Clear();
    for (const auto& [pid, node] : Data) {
        Nodes& nodes = ChapterNodes[node->Chapter];
        nodes.push_back(node.get());
        node->NodeIndexInCavern = int(nodes.size());
    }
}

NodesDataTable::Nodes NodesDataTable::GetNodesForChapter(int chapterIndex) const {
    const Nodes* nodes = ChapterNodes.Find(chapterIndex);
    return nodes ? *nodes : Nodes();
}

const NodeDataTableEntry* NodesDataTable::GetNodeForBattle(int battlePID) const {
    for (const auto& [pid, node] : Data)
        if (node->BattlePID == battlePID) return node.get();
    return nullptr;
}

int NodesDataTable::GetNodePIDForBattle(int battlePID) const {
    const NodeDataTableEntry* node = GetNodeForBattle(battlePID);
    return node ? node->PID : -1;
}

int NodesDataTable::GetLatestNodePID(BattleTier battleTier) {
    return Instance()->GetNodePIDForBattle(BattlesDataTable::GetLatestBattlePID(battleTier));
}

int NodesDataTable::GetLastBattlePIDInSubChapter(int chapterIndex, int subSection) const {
    // The last match in list order wins, which need not be the highest PID.
    int last = -1;
    for (const NodeDataTableEntry* node : GetNodesForChapter(chapterIndex))
        if (node->Subsection == subSection) last = node->BattlePID;
    return last;
}

int NodesDataTable::GetNodeDisplayID(int nodePID) {
    // If LastTutorialNodeID is 10 and NumTutorialNodesRemoved is 3, PID 9 stays number 10, but PID
    // 10 becomes 11 - 3 = 8. Numbers from StartingSidePathID on are not shifted.
    const int number = nodePID + 1;
    const bool is_after_tutorial = number > Global::CConfig->LastTutorialNodeID;
    const bool is_on_main_path = number < Global::GConfig->StartingSidePathID;
    return is_after_tutorial && is_on_main_path ? number - Global::CConfig->NumTutorialNodesRemoved : number;
}

std::optional<std::string> NodesDataTable::GetNodeDisplayString(int nodePID) const {
    const NodeDataTableEntry* node = GetValue(nodePID);
    if (!node) return std::nullopt;
    if (node->NodeName.empty()) return engine::ToText(GetNodeDisplayID(nodePID));
    return LocaliseOr(node->NodeName, node->NodeName);
}

}  // namespace game
