#pragma once
// How many tokens of a creature the player has won in each battle of the map, without those for watching ads. Once this
// reaches a limit, the battle gives no more.

#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace game {

struct MonsterTokenOnNode {
    game::BattleTier BattleTier = BattleTier::Normal;
    int BattleId = 0;
    int Quantity = 0;
    DESCRIBE(MonsterTokenOnNode, fields(BattleTier, BattleId, Quantity))
};

// One difficulty: tokens by battle. Files hold it as a text, "12=3;15=1;".
struct MonsterTokenTierProgression {
    engine::OrderedMap<int, int> MonsterTokensOnNode;
};

struct MonsterTokenProgression {
    MonsterTokenTierProgression MonsterTokenProgressionT1, MonsterTokenProgressionT2, MonsterTokenProgressionT3;

    void AddMonsterToken(const MonsterTokenOnNode& grant);
    int GetMonsterTokenCount(BattleTier tier, int battleId) const;

    DESCRIBE(MonsterTokenProgression, stored(MonsterTokenProgressionT1, "_monsterTokenProgressionT1"),
             stored(MonsterTokenProgressionT2, "_monsterTokenProgressionT2"),
             stored(MonsterTokenProgressionT3, "_monsterTokenProgressionT3"))
};

}  // namespace game

template <>
struct engine::Codec<game::MonsterTokenTierProgression> {
    static void Read(game::MonsterTokenTierProgression& tier, Reader& in);
    static void Write(const game::MonsterTokenTierProgression& tier, Writer& out);
};
