#pragma once
// The chapters of the world map, grouped by acts. Chapters are also called caverns. The PID of a chapter is its index.

#include "content/tables/data_table.h"
#include "content/tables/number_list.h"
#include "content/types/vocabulary.h"

namespace game {

struct NodeDataTableEntry;

struct ChapterData : DataTableEntryBase {
    int Act = 0;
    NumberList SubchapterPIDs;  // PIDs of its parts, in order
    std::string BundleName, SceneName;
    std::string DataPageName;   // loot table page with the creatures that offer their help here
    std::string UnlockNodeSet;  // nodes to win before it opens; "12&13|20": both 12 and 13, or just 20
    // Its tile on the world map.
    std::string WorldMapAssetBundleName, WorldMapResourcePath;
    float WorldMapPrefabHeight = 0;
    // Unused: dialogues belong to nodes.
    std::string PreCavernMoveDialogueID, PreCavernRevealDialogueID, PostCavernFogDialogueID, PostCavernRevealDialogueID;

    DESCRIBE(ChapterData, base(DataTableEntryBase), fields(Act), stored(SubchapterPIDs, "Subchapters"),
             fields(BundleName, SceneName, DataPageName, PreCavernMoveDialogueID, PreCavernRevealDialogueID,
                    PostCavernFogDialogueID, PostCavernRevealDialogueID, UnlockNodeSet, WorldMapAssetBundleName,
                    WorldMapResourcePath, WorldMapPrefabHeight))
};

class ChaptersDataTable final : public SimpleDataTableBase<ChaptersDataTable, ChapterData> {
public:
    using Chapters = std::vector<const ChapterData*>;
    engine::OrderedMap<int, Chapters> ActCaverns;  // by act; filled when the table is loaded

    const Chapters* GetChaptersForAct(int act) const { return ActCaverns.Find(act); }  // null if there is no such act
    const ChapterData* GetCavernData(int act, int cavern) const;
    // The chapter with the next higher or lower index, in any act; null at the ends.
    const ChapterData* GetNextChapter(int pid) const;
    const ChapterData* GetPreviousChapter(int pid) const;
    bool IsLastChapter(int chapterPID) const;  // of the last act

    // Both look only at nodes on the main path.
    const NodeDataTableEntry* FirstNodeOfChapter(int chapterPID) const;
    const NodeDataTableEntry* LastNodeOfChapter(int chapterPID) const;

    static int GetChapterPID(int battlePID);                // -1 if the battle isn't on any node
    static int GetLatestChapterPID(BattleTier battleTier);  // of the next battle, or of the last one if all are won

    DESCRIBE(ChaptersDataTable)

protected:
    std::string TableFilePath() const override { return "config/chapters.json"; }
    void OnTableLoadComplete() override;
};

}  // namespace game
