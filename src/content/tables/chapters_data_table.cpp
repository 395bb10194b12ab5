/*
 * Finds chapters by act, by neighbouring PID and by the battles on their nodes.
 * OnTableLoadComplete() groups the chapters by act for IsLastChapter(), while the node methods
 * scan NodesDataTable, which must be loaded for them to find anything. GetLatestChapterPID() leads
 * from the player's next battle to its node and so to a chapter.
 */
#include "content/tables/chapters_data_table.h"

#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"

namespace game {

SYSTEM(ChaptersDataTable)

void ChaptersDataTable::OnTableLoadComplete() {
    // The lists hold plain pointers to chapters that Data owns. Clearing them first keeps a
    // repeated load from appending to old ones.
    ActCaverns.Clear();
    for (const auto& [pid, chapter] : Data) ActCaverns[chapter->Act].push_back(chapter.get());
}

const ChapterData* ChaptersDataTable::GetCavernData(int act, int cavern) const {
    const ChapterData* chapter = GetValue(cavern);
    return chapter && chapter->Act == act ? chapter : nullptr;
}

const ChapterData* ChaptersDataTable::GetNextChapter(int pid) const {
    const ChapterData* next = nullptr;
    // Doesn't rely on the order of Data: with PIDs 1, 5 and 3, the chapter after 1 is 3.
    for (const auto& [other, chapter] : Data)
        if (other > pid && (!next || other < next->PID)) next = chapter.get();
    return next;
}

const ChapterData* ChaptersDataTable::GetPreviousChapter(int pid) const {
    const ChapterData* previous = nullptr;
    for (const auto& [other, chapter] : Data)
        if (other < pid && (!previous || other > previous->PID)) previous = chapter.get();
    return previous;
}

bool ChaptersDataTable::IsLastChapter(int chapterPID) const {
    // The act with the highest number counts, but within it the chapter that was added last, not
    // the one with the highest PID.
    const auto last_act = std::ranges::max_element(ActCaverns, {}, [](const auto& act) { return act.first; });
    return last_act != ActCaverns.end() && last_act->second.back()->PID == chapterPID;
}

const NodeDataTableEntry* ChaptersDataTable::FirstNodeOfChapter(int chapterPID) const {
    for (const auto& [pid, node] : NodesDataTable::Instance()->Data)
        if (node->Chapter == chapterPID && ExtensionMethods::IsMainNode(node->NodeType)) return node.get();
    return nullptr;
}

const NodeDataTableEntry* ChaptersDataTable::LastNodeOfChapter(int chapterPID) const {
    const NodeDataTableEntry* last = nullptr;
    for (const auto& [pid, node] : NodesDataTable::Instance()->Data)
        if (node->Chapter == chapterPID && ExtensionMethods::IsMainNode(node->NodeType)) last = node.get();
    return last;
}

int ChaptersDataTable::GetChapterPID(int battlePID) {
    const NodeDataTableEntry* node = NodesDataTable::Instance()->GetNodeForBattle(battlePID);
    return node ? node->Chapter : -1;
}

int ChaptersDataTable::GetLatestChapterPID(BattleTier battleTier) {
    const int battle = BattlesDataTable::GetLatestBattlePID(battleTier), chapter = GetChapterPID(battle);
    if (chapter >= 0) return chapter;
    // The player's record may contain a battle that has been removed from the story. Then use the last
    // chapter that ends before that battle.
    int last = -1;
    // If the battle is 50 and chapters 1 to 3 end at battles 20, 45 and 60, the result is 2. It
    // stays -1 if no chapter ends earlier.
    for (const auto& [pid, data] : Instance()->Data) {
        const NodeDataTableEntry* end = Instance()->LastNodeOfChapter(pid);
        if (end && end->BattlePID < battle) last = std::max(last, pid);
    }
    return last;
}

}  // namespace game
