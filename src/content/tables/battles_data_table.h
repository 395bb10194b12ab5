#pragma once
// All battles of the story, in a group for each chapter. The groups stay in memory; the battles themselves are loaded
// only for the chapters where they are needed.

#include "content/tables/battle_table_entry.h"

namespace game {

struct BattleTableGroup : BinaryTableGroup {
    int Chapter = -1;
    std::vector<int> BossBattlePIDs, MiniBossBattlePIDs, SideBattlePIDs;
    std::vector<int> SingleCompleteBattlePIDs;  // one win completes these, and they have no medals
    // By battle PID: true for each difficulty that isn't offered.
    engine::OrderedMap<int, std::vector<bool>> ExcludedBattleTiers;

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
    int GetBattleChapter(int pid) const;  // -1 if there is no such battle

    bool IsBattleTierExcluded(int pid, BattleTier tier) const;
    int GetBattleTierCount(int pid) const;  // number of difficulties that are offered

    // ---- The player's progress ----

    static int GetCurrentBattlePID(BattleTier battleTier);  // the last main battle that the player has won; -1: none
    static int GetLatestBattlePID(BattleTier battleTier);   // the next battle; the last one if all are won
    int GetFirstBattle(BattleTier battleTier) const;        // 0 if there is none

    DESCRIBE(BattlesDataTable)

protected:
    std::string ManifestFileName() const override { return "battles/battles.manifest.encrypted"; }

private:
    bool IsIn(std::vector<int> BattleTableGroup::* list, int pid) const;
};

}  // namespace game
