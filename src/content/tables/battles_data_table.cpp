/*
 * Answers questions about story battles by PID and finds where the player stands. The questions
 * about a battle search Groups, so they work without loading any entries but need the list of
 * groups from InitAsync(). The progress methods combine the player's record from DataLayer with
 * those groups: GetLatestBattlePID() builds on GetCurrentBattlePID() and falls back to
 * GetFirstBattle().
 */
#include "content/tables/battles_data_table.h"

#include "data/layer/data_layer.h"

namespace game {

SYSTEM(BattlesDataTable)

std::string BattlesDataTable::BuildChapterGroupName(int chapterIndex) {
    // Negative indexes give the name of chapter 0, so -1 becomes "_Chapter0".
    return "_Chapter" + engine::ToText(std::max(chapterIndex, 0));
}

bool BattlesDataTable::IsIn(std::vector<int> BattleTableGroup::* list, int pid) const {
    return std::ranges::any_of(
        Groups, [&](const auto& group) { return std::ranges::count(group.second.get()->*list, pid) > 0; });
}

bool BattlesDataTable::IsBossBattle(int pid) const {
    return IsIn(&BattleTableGroup::BossBattlePIDs, pid);
}
bool BattlesDataTable::IsMiniBossBattle(int pid) const {
    return IsIn(&BattleTableGroup::MiniBossBattlePIDs, pid);
}
bool BattlesDataTable::IsSideBattle(int pid) const {
    return IsIn(&BattleTableGroup::SideBattlePIDs, pid);
}
bool BattlesDataTable::IsSingleCompleteBattle(int pid) const {
    return IsIn(&BattleTableGroup::SingleCompleteBattlePIDs, pid);
}

int BattlesDataTable::GetBattleChapter(int pid) const {
    const BattleTableGroup* group = FindGroup(pid);
    return group ? group->Chapter : -1;
}

bool BattlesDataTable::IsBattleTierExcluded(int pid, BattleTier tier) const {
    const BattleTableGroup* group = FindGroup(pid);
    const std::vector<bool>* excluded = group ? group->ExcludedBattleTiers.Find(pid) : nullptr;
    // A battle without a list, or a tier beyond the end of its list, counts as offered. With
    // {true, false}, only tier 0 is excluded.
    return excluded && int(tier) >= 0 && int(tier) < int(excluded->size()) && (*excluded)[size_t(tier)];
}

int BattlesDataTable::GetBattleTierCount(int pid) const {
    const BattleTableGroup* group = FindGroup(pid);
    const std::vector<bool>* excluded = group ? group->ExcludedBattleTiers.Find(pid) : nullptr;
    // Without a list, all three difficulties count as offered; this is also the answer for an
    // unknown PID.
    return excluded ? int(std::ranges::count(*excluded, false)) : 3;
}

int BattlesDataTable::GetCurrentBattlePID(BattleTier battleTier) {
    const std::shared_ptr<UserData> user = DataLayer::Instance()->UserGameData;
    if (!user) return -1;
    // TierCount stands for the player's current difficulty.
    if (battleTier == BattleTier::TierCount) battleTier = user->CurrentBattleTier();
    switch (battleTier) {
        case BattleTier::Normal:
            return user->BattleProgressT1.GetHighestSetBit();
        case BattleTier::Hard:
            return user->BattleProgressT2.GetHighestSetBit();
        case BattleTier::Extreme:
            return user->BattleProgressT3.GetHighestSetBit();
        default:
            return -1;
    }
}

int BattlesDataTable::GetLatestBattlePID(BattleTier battleTier) {
    const std::shared_ptr<UserData> user = DataLayer::Instance()->UserGameData;
    if (battleTier == BattleTier::TierCount) battleTier = user ? user->CurrentBattleTier() : BattleTier::Normal;
    const BattlesDataTable* table = Instance();
    const int won = GetCurrentBattlePID(battleTier);
    if (won == -1) return table->GetFirstBattle(battleTier);
    // After battle 10 this tries 11 to 14, including battles of chapters that aren't loaded. A
    // larger gap ends the search and returns 10.
    for (int next = won + 1; next <= won + 4; ++next)  // there can be gaps between the PIDs
        if (table->ContainsEntry(next)) return next;
    return won;
}

int BattlesDataTable::GetFirstBattle(BattleTier battleTier) const {
    const BattleTableGroup* first_chapter = nullptr;
    int first = 0;
    for (const auto& [name, group] : Groups) {
        // The lowest chapter number wins, whatever the order of Groups. A chapter without a battle
        // at this difficulty is passed over below.
        if (first_chapter && first_chapter->Chapter <= group->Chapter) continue;
        const auto pid =
            std::ranges::find_if(group->PIDs, [&](int battle) { return !IsBattleTierExcluded(battle, battleTier); });
        if (pid == group->PIDs.end()) continue;
        first_chapter = group.get();
        first = *pid;
    }
    return first;
}

}  // namespace game
