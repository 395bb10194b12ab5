/*
 * Checks that an orb from the claw machine gives its effect to the fight only after it has
 * disappeared. The test builds the orb from its components, lets it come to rest, then starts its
 * collection and its processing and compares the picture and the attack bonus before and after the
 * delay.
 */
#include "board/claw/combat_effect_collectable.h"
#include "combat/effects/sparring.h"
#include "engine/core/engine_test.h"

namespace game {

class ClawItemsTest : public EngineTest {};

TEST_F(ClawItemsTest, AnOrbTakesEffectWhenItHasDisappeared) {
    Sparring fight;
    Sparring::Effects(R"({"EffectTypeName":"Orb_Fire","Modifiers":[
        {"Type":"OrbAttack","Scope":"self","ValueTypeName":"Number","Levels":[{"Value":10}]}]})");
    engine::Object* object = engine::Object::Create("Orb");
    auto* picture = object->Add<engine::SpriteRenderer>();
    object->Add<engine::RigidBody2D>();
    auto* orb = object->Add<OrbCollectable>();
    orb->CombatEffectReference = {.EffectType = EffectType::Orb_Fire};
    orb->CanBreakCasings = true;
    orb->DisappearingDelay = 1;
    engine::Loop::RunFrames(2);
    EXPECT_FALSE(orb->CanBreakCasings);  // the orb lies still
    orb->Start(orb->Collect());
    // Processing waits for DisappearingDelay first, so directly after the start the picture is
    // still visible and the attack bonus still 0. When the task ends, the bonus is the 10 from the
    // modifier's first level.
    const engine::TaskHandle task = orb->Start(orb->ProcessCoroutine(false));
    EXPECT_TRUE(picture->Enabled());
    EXPECT_EQ(fight.friends[0]->AttackAddModifier, 0);
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !task; }, 200));
    EXPECT_FALSE(picture->Enabled());
    EXPECT_EQ(fight.friends[0]->AttackAddModifier, 10);
}

}  // namespace game
