#pragma once
// A fight for tests of effects: two teams of three creatures that do nothing themselves. The modifiers come from the
// content if it is loaded, otherwise from a short list in sparring.cpp.
//
//   Sparring fight;
//   fight.Effects(R"({"EffectTypeName":"Stun","Modifiers":[{"Type":"Stun","Scope":"opponent","Levels":[{}]}]})");
//   fight.Add(EffectType::Stun);
//   EXPECT_TRUE(fight.enemies[0]->IsStunned);

#include <array>
#include <string_view>

#include "combat/effects/combat_effect_resolver.h"
#include "combat/system/combat_system_base.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "data/monsters/monster_data.h"

namespace game {

class SparringPartner final : public CombatantBase {
public:
    struct Damage {
        float amount;
        FlyingNumberType number;
        bool ignores_element;
    };
    std::vector<Damage> damages;
    std::string heard;  // what happened to this creature's modifiers, such as "added Stun, again Stun, over Stun"

    int HealthMax() const override { return health_max_; }
    void SetHealthMax(int health) override { health_max_ = health; }
    int CurrentHealth() const override { return health_; }
    void SetCurrentHealth(int health) override { health_ = health; }
    int CurrentShield() const override { return shield_; }
    void SetCurrentShield(int shield) override { shield_ = shield; }
    int CurrentSpecial() const override { return special_; }
    void SetCurrentSpecial(int charge) override { special_ = charge; }
    float CalculateFinalAttack() const override { return float(Attack + AttackAddModifier); }
    float CalculateFinalAbility() const override { return Ability; }
    void TakeDamage(float amount, int, FlyingNumberType number, bool ignores_element, ElementType) override {
        damages.push_back({amount, number, ignores_element});
    }

    bool CheckApplicationConditions(ModifierScope scope) override;
    bool CheckReapplicationConditions() override { return health_ > 0; }
    void ModifierAdded(ICombatModifierBase& modifier) override { Hear("added", modifier.InstanceEnumType); }
    void InstantModifierApplied(ICombatModifierBase& modifier) override { Hear("at once", modifier.InstanceEnumType); }
    void LifetimeModifierApplied(ICombatModifierBase& modifier) override { Hear("again", modifier.InstanceEnumType); }
    void ModifierDepleted(ModifierType type) override { Hear("over", type); }

    void PerformAttack() override {}
    void TakeHit(CombatantBase*, int, FlyingNumberType) override {}
    void RegisterHitDamage(float) override {}
    void KO() override {}
    void Victorious() override {}
    void Revive() override {}
    void EnterCombat() override {}
    void ExitCombat() override {}
    engine::Routine AttackCoroutine() override { co_return; }
    engine::Routine TakeDamageCoroutine() override { co_return; }
    engine::Routine KOCoroutine() override { co_return; }
    engine::Routine VictoriousCoroutine() override { co_return; }
    engine::Routine VictoriousLoopCoroutine() override { co_return; }
    engine::Routine EnterCombatCoroutine() override { co_return; }
    engine::Routine ExitCombatCoroutine() override { co_return; }
    void InitialiseCombatant(std::shared_ptr<game::MonsterData>, CombatOrientation) override {}
    void SetOpponent(CombatantBase* opponent) override { Opponent = opponent; }
    void OnOpponentDeath(CombatantBase*) override {}
    void SetCombatantTagTab(CombatTagTab*) override {}

private:
    void Hear(const char* event, ModifierType type) {
        heard += (heard.empty() ? "" : ", ") + std::string(event) + " " + std::string(engine::EnumName(type));
    }
    int health_max_ = 1000, health_ = 1000, shield_ = 0, special_ = 0;

    DESCRIBE(SparringPartner, base(CombatantBase))
};

class Sparring {
public:
    using Team = std::array<SparringPartner*, 3>;  // the first one leads, and is on the field

    Sparring();

    // Adds one or more effects to the table, written as in the published config/combat_effects.json.
    static void Effects(std::string_view json);
    static void Add(EffectType effect, int level = 0, float strength = 1, int most = -1) {
        CombatEffectResolver::Instance()->AddCombatEffect(effect, level, strength, most);
    }
    void TakeTurns() { flow->ActiveTeamIndex = flow->OpposingTeamIndex(); }  // now it is the other team's turn
    // Makes the creature's lasting modifiers of this phase act.
    static void Turn(SparringPartner* combatant, ModifierLifetimePhase phase = ModifierLifetimePhase::TurnStart) {
        CombatEffectResolver::Instance()->ExecuteLifetimePhaseReapplication(combatant, phase);
    }

    Team friends, enemies;
    CombatFlowBase* flow;
};

}  // namespace game
