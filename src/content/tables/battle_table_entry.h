#pragma once
// One battle of the story: its costs and rewards, its enemies and its board, at each of the three difficulties.
//
//   battle->SetUserSelectedTier(BattleTier::Hard);        // the code that prepares a battle does this
//   battle->Rounds[0].Monsters()                          // the first enemies, at that difficulty

#include <array>

#include "content/catalogue/generic_conditional.h"
#include "content/tables/binary_data_table.h"
#include "content/types/rollable_data.h"
#include "content/types/vocabulary.h"
#include "data/records/bit_sets.h"

namespace game {

// Returns the value for a difficulty. If the list is too short, its last value applies; if it is empty, `none` does.
template <class V>
V ForTier(const std::vector<V>& values, int tier, V none = {}) {
    if (values.empty()) return none;
    return values[size_t(std::clamp(tier, 0, int(values.size()) - 1))];
}
template <class V>
V ForTier(const std::vector<V>& values, BattleTier tier, V none = {}) {
    return ForTier(values, int(tier), none);
}

// A round: enemies that fight as a team.
struct BattleTableRoundEntry {
    struct MonsterData {
        int PID = 0;  // PID of the species
        int Level = 0;
        DESCRIBE(BattleTableRoundEntry::MonsterData, fields(PID, Level))
    };
    using MonstersByTier = std::array<std::vector<MonsterData>, 3>;
    struct ConditionalMonsterData {
        std::shared_ptr<GenericConditionalBase> Conditional;
        MonstersByTier MonstersInternal;
        DESCRIBE(BattleTableRoundEntry::ConditionalMonsterData, fields(Conditional, MonstersInternal))
    };

    int PID = 0;
    int BattlePID = 0;
    MonstersByTier MonstersInternal;
    bool DoEnemyCollection = false;             // the enemy also plays on the board
    std::vector<bool> DoEnemyCollectionByTier;  // by difficulty; empty: DoEnemyCollection applies
    MonsterGrade EnemyVisualGrade = MonsterGrade::Unset;
    bool UseConditionalMonsters = false;
    std::vector<ConditionalMonsterData> ConditionalMonsters;  // the first that applies replaces MonstersInternal
    BattleTier UserSelectedTier = BattleTier::Normal;         // set by BattleTableEntry

    const std::vector<MonsterData>& Monsters() const;
    int NumberOfMonsters() const { return int(Monsters().size()); }

    DESCRIBE(BattleTableRoundEntry, fields(PID, BattlePID, MonstersInternal, DoEnemyCollection, DoEnemyCollectionByTier,
                                           EnemyVisualGrade, UseConditionalMonsters, ConditionalMonsters))
};

struct BattleTableEntry : BinaryTableEntry, IRollableConditionalData, IRollableValueData {
    // ---- Place in the story ----
    int NextBattleID = 0;
    int Act = 0, Chapter = 0, Index = 0;
    game::BattleType BattleType = game::BattleType::Invalid;
    std::string dialogue_id;  // the conversation before the battle at normal difficulty, until it is won
    std::string OpponentSprite;

    // ---- Costs and rewards. Lists have a value for each difficulty ----
    int SPCost = 0, SPCostSecondary = 0;
    int XP = 0;
    // Loot tables for the first win, for later ones, and for every win. Without FirstTimeRewards, SecondaryRewards also
    // apply to the first win.
    std::vector<std::string> FirstTimeRewards, SecondaryRewards, CommonRewards;
    std::vector<int> MonsterTokens;                  // PIDs of the species whose tokens can be won
    std::vector<MedalQuality> MinimumMedalQualitys;  // the least medal that a win earns
    bool PreventAdDoubling = false;

    // ---- Strength ----
    // A rating is the average of the enemies' ratings, lowered if the player can't have a full team yet. It determines
    // the loot. A strength is what the player sees: the rating that a team needs for a fair fight. Teams between
    // MinRatings and MaxRatings are a fair match.
    std::vector<int> Ratings, Strengths, MinRatings, MaxRatings;
    int Strength() const { return GetStrength(UserSelectedTier()); }
    int GetStrength(BattleTier tier) const { return ForTier(Strengths.empty() ? Ratings : Strengths, tier); }
    int Rating() const { return GetRating(UserSelectedTier()); }
    int MinRating() const { return GetMinRating(UserSelectedTier()); }
    int MaxRating() const { return GetMaxRating(UserSelectedTier()); }
    int GetRating(BattleTier tier) const { return ForTier(Ratings, tier); }
    int GetMinRating(BattleTier tier) const { return ForTier(MinRatings, tier); }
    int GetMaxRating(BattleTier tier) const { return ForTier(MaxRatings, tier); }
    MedalQuality MinimumMedalQuality() const { return ForTier(MinimumMedalQualitys, UserSelectedTier()); }
    // At normal difficulty, the player's creatures are shown with at least this grade until the battle is won.
    MonsterGrade MinimumPlayerMonsterGrade = MonsterGrade::Unset;

    // ---- Enemies ----
    std::vector<BattleTableRoundEntry> Rounds;
    int ai_tagging_level = 0, ai_special_level = 0;
    // Factors for the rating and the health of all enemies; empty: 1. `Ratings` already includes EnemyStrength.
    std::vector<float> EnemyStrength, EnemyHealth;
    std::vector<int> AICollectionLevel;  // a row of board/opponents.json; empty or 0: each creature has its own

    // ---- The board ----
    struct ConditionalSpawnTable {
        std::shared_ptr<GenericConditionalBase> Conditional;
        std::string SpawnTableOverrideInternal;
        DESCRIBE(BattleTableEntry::ConditionalSpawnTable, fields(Conditional, SpawnTableOverrideInternal))
    };
    std::vector<int> CollectionConfigs;  // see DropCollectionConfigDataTable
    std::vector<float> DangerZoneMultipliers;
    float DangerZoneMultiplier() const { return ForTier(DangerZoneMultipliers, UserSelectedTier()); }
    bool DisableCascades = false;
    bool PreventDefaultEnemyCollection = false;
    std::string SpawnTableOverrideInternal;
    bool UseConditionalSpawnTableOverride = false;
    std::vector<ConditionalSpawnTable> ConditionalSpawnTables;
    const std::string& SpawnTableOverride() const;  // replaces the spawn table of the board; may be empty

    // Battle files can contain these, but the game reads them from BattleTableGroup.
    std::vector<bool> ExcludedDifficulties;
    bool SingleComplete = false;

    // ---- The chosen difficulty. All code shares this object, so a change applies everywhere ----
    BattleTier UserSelectedTier() const { return internalUserSelectedTier; }
    void SetUserSelectedTier(BattleTier tier);
    int UserDisplayedRating = 1;  // loot depends on this rating

    DESCRIBE(BattleTableEntry, base(BinaryTableEntry),
             fields(NextBattleID, Act, Chapter, Index, SPCost, SPCostSecondary, XP, DangerZoneMultipliers,
                    DisableCascades, BattleType, dialogue_id, ai_tagging_level, ai_special_level,
                    SpawnTableOverrideInternal, UseConditionalSpawnTableOverride, ConditionalSpawnTables,
                    OpponentSprite, MinimumPlayerMonsterGrade, ExcludedDifficulties, FirstTimeRewards, SecondaryRewards,
                    CommonRewards, CollectionConfigs, MinimumMedalQualitys, Ratings, Strengths, MinRatings, MaxRatings,
                    MonsterTokens, Rounds, SingleComplete, PreventDefaultEnemyCollection, PreventAdDoubling,
                    EnemyStrength, EnemyHealth, AICollectionLevel))

private:
    BattleTier internalUserSelectedTier = BattleTier::Normal;
};

}  // namespace game
