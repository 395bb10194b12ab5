#pragma once
// One battle of the story: what it costs and gives, who fights in it, and how, at each of the three difficulties.
//
//   battle->SetUserSelectedTier(BattleTier::Hard);        // whoever prepares a battle does this
//   battle->Rounds[0].Monsters()                          // who comes first, at that difficulty

#include <array>

#include "content/catalogue/generic_conditional.h"
#include "content/tables/binary_data_table.h"
#include "content/types/rollable_data.h"
#include "content/types/vocabulary.h"
#include "data/records/bit_sets.h"

namespace game {

// A value for each difficulty. A list that is too short has its last value for the rest.
template <class V>
V ForTier(const std::vector<V>& values, int tier, V none = {}) {
    if (values.empty()) return none;
    return values[size_t(std::clamp(tier, 0, int(values.size()) - 1))];
}
template <class V>
V ForTier(const std::vector<V>& values, BattleTier tier, V none = {}) {
    return ForTier(values, int(tier), none);
}

// The enemies that come together.
struct BattleTableRoundEntry {
    struct MonsterData {
        int PID = 0;  // of the species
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
    bool DoEnemyCollection = false;             // the enemy plays on the board, too
    std::vector<bool> DoEnemyCollectionByTier;  // empty: as above, at each difficulty
    MonsterGrade EnemyVisualGrade = MonsterGrade::Unset;
    bool UseConditionalMonsters = false;
    std::vector<ConditionalMonsterData> ConditionalMonsters;  // the first whose condition holds comes instead
    BattleTier UserSelectedTier = BattleTier::Normal;         // see BattleTableEntry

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
    std::string dialogue_id;  // played before the first win
    std::string OpponentSprite;

    // ---- Costs and rewards. Lists have a value for each difficulty ----
    int SPCost = 0, SPCostSecondary = 0;
    int XP = 0;
    std::vector<std::string> FirstTimeRewards, SecondaryRewards,
        CommonRewards;                               // loot tables: first win, later, always
    std::vector<int> MonsterTokens;                  // for which species
    std::vector<MedalQuality> MinimumMedalQualitys;  // that a win earns
    bool PreventAdDoubling = false;

    // ---- Strength ----
    // Ratings sum up the enemies, and loot follows from them. Strengths say how strong a team has to be for a fair fight:
    // that is what the player is told. A team from Min to Max is near enough.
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
    MonsterGrade MinimumPlayerMonsterGrade = MonsterGrade::Unset;  // how the player's creatures look, at the least

    // ---- Enemies ----
    std::vector<BattleTableRoundEntry> Rounds;
    int ai_tagging_level = 0, ai_special_level = 0;
    // As a share of what others of their kind and level have; empty: as much. Strength is all that a rating sums up.
    std::vector<float> EnemyStrength, EnemyHealth;
    std::vector<int> AICollectionLevel;  // a row of board/opponents.json. Empty or 0: each plays as his kind does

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
    const std::string& SpawnTableOverride() const;  // in place of the table of the board; may be empty

    // Not used: the groups of the table say it.
    std::vector<bool> ExcludedDifficulties;
    bool SingleComplete = false;

    // ---- The player's choice. It holds for all who read this battle ----
    BattleTier UserSelectedTier() const { return internalUserSelectedTier; }
    void SetUserSelectedTier(BattleTier tier);
    int UserDisplayedRating = 1;  // the one that loot follows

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
