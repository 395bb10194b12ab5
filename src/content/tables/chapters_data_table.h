#pragma once
// The chapters of the world map, in acts. Chapters are also called caverns. The PID of one is its index.

#include "content/tables/data_table.h"
#include "content/tables/number_list.h"
#include "content/types/vocabulary.h"

namespace game {

struct NodeDataTableEntry;

struct ChapterData : DataTableEntryBase {
    int Act = 0;
    NumberList SubchapterPIDs;  // its parts, in order
    std::string BundleName, SceneName;
    std::string DataPageName;   // of its creatures that can be met
    std::string UnlockNodeSet;  // "12&13|20": nodes to pass. All of one set will do
    // Its tile on the overview of the world.
    std::string WorldMapAssetBundleName, WorldMapResourcePath;
    float WorldMapPrefabHeight = 0;
    // Not used: talks belong to places.
    std::string PreCavernMoveDialogueID, PreCavernRevealDialogueID, PostCavernFogDialogueID, PostCavernRevealDialogueID;

    DESCRIBE(ChapterData, base(DataTableEntryBase), fields(Act), stored(SubchapterPIDs, "Subchapters"),
             fields(BundleName, SceneName, DataPageName, PreCavernMoveDialogueID, PreCavernRevealDialogueID,
                    PostCavernFogDialogueID, PostCavernRevealDialogueID, UnlockNodeSet, WorldMapAssetBundleName,
                    WorldMapResourcePath, WorldMapPrefabHeight))
};

class ChaptersDataTable final : public SimpleDataTableBase<ChaptersDataTable, ChapterData> {
public:
    using Chapters = std::vector<const ChapterData*>;
    engine::OrderedMap<int, Chapters> ActCaverns;  // once the table is loaded

    const Chapters* GetChaptersForAct(int act) const { return ActCaverns.Find(act); }  // null when there is no such act
    const ChapterData* GetCavernData(int act, int cavern) const;
    // The one with the next higher or lower index, in whatever act; null at the ends.
    const ChapterData* GetNextChapter(int pid) const;
    const ChapterData* GetPreviousChapter(int pid) const;
    bool IsLastChapter(int chapterPID) const;  // of the last act

    // On the main path.
    const NodeDataTableEntry* FirstNodeOfChapter(int chapterPID) const;
    const NodeDataTableEntry* LastNodeOfChapter(int chapterPID) const;

    // -1 for a battle that is on no node.
    static int GetChapterPID(int battlePID);
    static int GetLatestChapterPID(BattleTier battleTier);  // where the player's next battle is

    DESCRIBE(ChaptersDataTable)

protected:
    std::string TableFilePath() const override { return "config/chapters.json"; }
    void OnTableLoadComplete() override;
};

}  // namespace game
