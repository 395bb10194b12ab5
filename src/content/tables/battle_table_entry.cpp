/*
 * Picks the monsters and the spawn table of a battle. Conditions are checked at every call, so the
 * answer can change between calls, while the tier stays as SetUserSelectedTier last passed it to
 * the rounds.
 */
#include "content/tables/battle_table_entry.h"

namespace game {
namespace {

// Returns the first alternative whose condition holds, or null if there is none.
template <class T>
const T* Choose(bool has_alternatives, const std::vector<T>& alternatives) {
    if (!has_alternatives) return nullptr;
    // The order of the alternatives decides if several conditions hold. Entries without a
    // condition are skipped.
    const auto found = std::ranges::find_if(
        alternatives, [](const T& entry) { return entry.Conditional && entry.Conditional->CheckCondition(); });
    return found == alternatives.end() ? nullptr : &*found;
}

}  // namespace

const std::vector<BattleTableRoundEntry::MonsterData>& BattleTableRoundEntry::Monsters() const {
    const ConditionalMonsterData* instead = Choose(UseConditionalMonsters, ConditionalMonsters);
    const MonstersByTier& monsters = instead ? instead->MonstersInternal : MonstersInternal;
    // A tier beyond the lists takes the last one: with three lists, tier 5 reads index 2.
    return monsters[size_t(std::clamp(int(UserSelectedTier), 0, int(monsters.size()) - 1))];
}

const std::string& BattleTableEntry::SpawnTableOverride() const {
    const ConditionalSpawnTable* instead = Choose(UseConditionalSpawnTableOverride, ConditionalSpawnTables);
    return instead ? instead->SpawnTableOverrideInternal : SpawnTableOverrideInternal;
}

void BattleTableEntry::SetUserSelectedTier(BattleTier tier) {
    internalUserSelectedTier = tier;
    for (BattleTableRoundEntry& round : Rounds) {
        round.UserSelectedTier = tier;
        // The result replaces the value passed in, so the earlier one isn't kept.
        round.DoEnemyCollection = ForTier(round.DoEnemyCollectionByTier, tier, round.DoEnemyCollection);
    }
}

}  // namespace game
