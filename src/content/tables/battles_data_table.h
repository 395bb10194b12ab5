#pragma once
// All battles of the story, a group for each chapter. What concerns all chapters is known from the start; the battles
// themselves are loaded for the chapter in which the player is.

#include "content/tables/battle_table_entry.h"

namespace game {

struct BattleTableGroup : BinaryTableGroup {
    int Chapter = -1;
    std::vector<int> BossBattlePIDs, MiniBossBattlePIDs, SideBattlePIDs;
    std::vector<int> SingleCompleteBattlePIDs;                       // one win completes them, without a medal
    engine::OrderedMap<int, std::vector<bool>> ExcludedBattleTiers;  // by battle: true where a difficulty isn't offered

    DESCRIBE(BattleTableGroup, base(BinaryTableGroup),
             fields(Chapter, BossBattlePIDs, MiniBossBattlePIDs, SideBattlePIDs, SingleCompleteBattlePIDs,
                    ExcludedBattleTiers))
};

class BattlesDataTable final : public BinaryDataTableBase<BattlesDataTable, BattleTableGroup, BattleTableEntry> {
public:
    static std::string BuildChapterGroupName(int chapterIndex);
    engine::TaskHandle LoadGroupForChapter(int chapterIndex) { return LoadGroup(BuildChapterGroupName(chapterIndex)); }
    void LoadGroupForChapterFireAndForget(int chapterIndex) { LoadGroupForChapter(chapterIndex); }

    // ---- About battles of all chapters ----

    bool IsBossBattle(int pid) const;
    bool IsMiniBossBattle(int pid) const;
    bool IsSideBattle(int pid) const;
    bool IsSingleCompleteBattle(int pid) const;
    bool IsCampaignBattle(int pid) const { return !IsSideBattle(pid); }
    int GetBattleChapter(int pid) const;  // -1 when there is no such battle

    bool IsBattleTierExcluded(int pid, BattleTier tier) const;
    int GetBattleTierCount(int pid) const;  // how many difficulties are offered

    // ---- Where the player is ----

    static int GetCurrentBattlePID(BattleTier battleTier);  // the furthest battle that he won; -1 for none
    static int GetLatestBattlePID(BattleTier battleTier);   // the one that comes next
    int GetFirstBattle(BattleTier battleTier) const;        // 0 when there is none

    DESCRIBE(BattlesDataTable)

protected:
    std::string ManifestFileName() const override { return "battles/battles.manifest.encrypted"; }

private:
    bool IsIn(std::vector<int> BattleTableGroup::*list, int pid) const;
};

}  // namespace game
