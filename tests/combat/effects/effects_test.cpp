#include "board/text_board.h"
#include "combat/effects/sparring.h"
#include "engine/core/engine_test.h"

namespace game {

class EffectsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        fight.emplace();
        leader = fight->friends[0];
        enemy = fight->enemies[0];
    }
    std::optional<Sparring> fight;
    SparringPartner *leader, *enemy;
};

TEST_F(EffectsTest, AScopeSaysWhomItReaches) {
    Sparring::Effects(R"({"EffectTypeName":"Stun","Modifiers":[{"Type":"Stun","Scope":"OpposingTeam","Levels":[{}]}]},
        {"EffectTypeName":"Fear","Modifiers":[{"Type":"Fear","Scope":"offscreenteam","Levels":[{}]},
                                              {"Type":"fear","Scope":"self","Levels":[{}]},
                                              {"Type":"Fear","Scope":"everybody","Levels":[{}]},
                                              {"Type":"Fear","Scope":"dropcollection","Levels":[{}]},
                                              {"Type":"Confuse","Scope":"opponent","Levels":[{}]}]})");
    Sparring::Add(EffectType::Stun);
    for (const SparringPartner* one : fight->enemies) EXPECT_TRUE(one->IsStunned && !one->CanTag);
    for (const SparringPartner* one : fight->friends) EXPECT_FALSE(one->IsStunned);

    fight->TakeTurns();
    Sparring::Add(EffectType::Fear, 0, 1, 2);  // the unreadable ones don't count
    EXPECT_TRUE(fight->enemies[1]->IsFeared && !fight->enemies[1]->CanAttack && fight->enemies[2]->IsFeared);
    EXPECT_FALSE(enemy->IsFeared || leader->IsConfused);
    Sparring::Add(EffectType::Fear);
    EXPECT_TRUE(leader->IsConfused);

    const CombatEffectResolver::EffectsOf ours(leader->Team);
    Sparring::Add(EffectType::Fear);
    EXPECT_TRUE(fight->friends[1]->IsFeared && enemy->IsConfused);
}

}  // namespace game
