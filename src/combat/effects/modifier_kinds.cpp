/*
 * Builds the modifier object for a table record and defines what each kind does to a creature.
 * Kinds that change a stat or flag do so in a single Change method, which gets 1 to apply and -1
 * to undo, while the acting kinds do their work on each call and have an empty undo. Kinds with an
 * amount read ValueType to choose between a flat number and a share. At the end, kKinds ties the
 * types to their classes, and both public functions look them up there.
 */
#include "combat/effects/modifier_kinds.h"

#include <cassert>

#include "board/cells/block_modifier.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/team/team_base.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "data/monsters/monster_data.h"
#include "data/rules/feature_controller.h"
#include "engine/base/number.h"

namespace game {
namespace {

using Of = ModifierValueType;
using engine::FloorToInt;

// `part` has only single precision, but 70 % of 1000 must not become 699.
int PartOf(int whole, float part) {
    // As a float, 0.7 is about 0.69999999, so 1000 times it is 699.99999 and would be floored to
    // 699. The added 0.00014 lifts it to 700.0001, which gives 700. The margin is relative because
    // the error of a float grows with its size; abs makes it point upwards for negative products
    // too, as flooring goes down.
    const double product = double(whole) * part;
    return FloorToInt(product + std::abs(product) * 2e-7);
}

// ---- Changes that removing the modifier undoes ----

class ChangingModifier : public CombatantModifierBase {
public:
    using CombatantModifierBase::CombatantModifierBase;

protected:
    // An override must arrive at the same amount for both signs, or part of the change stays
    // behind after the removal. The amount therefore shouldn't depend on a stat that other
    // modifiers alter in the meantime.
    virtual void Change(CombatantBase& combatant, int sign) = 0;
    void ApplyModifierInternal(CombatantBase& combatant) final { Change(combatant, 1); }
    void ForceRemoveModifierInternal(CombatantBase& combatant) final { Change(combatant, -1); }
};

class AttackModifier : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override {
        // Floors before the sign is applied, so that both directions match: 2.5 adds 2 and later
        // takes away 2, while flooring -2.5 would take away 3.
        if (ValueType == Of::Number) combatant.AttackAddModifier += sign * FloorToInt(Value());
        if (ValueType == Of::Percentage) combatant.AddAttackPercentage(float(sign) * Value());
    }
};

// Attack from a collected block. The creature counts these modifiers, because enough of them give it a big hit.
class OrbAttackModifier final : public AttackModifier {
public:
    using AttackModifier::AttackModifier;
};

class AbilityModifier final : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override {
        if (ValueType == Of::Number) combatant.AbilityAddModifier += sign * FloorToInt(Value());
        // Percentages add up instead of compounding: two of 0.2 raise the multiplier by 0.4, not
        // 0.44.
        if (ValueType == Of::Percentage) combatant.AbilityMultiplyModifier += float(sign) * Value();
    }
};

class AccuracyModifier final : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override {
        if (ValueType == Of::Number) combatant.Accuracy += float(sign) * Value();
        // Value is a fraction here but Accuracy runs from 0 to 100, so 0.2 means 20 points.
        if (ValueType == Of::Percentage) combatant.Accuracy += float(sign) * Value() * 100;
        combatant.Accuracy = std::clamp(combatant.Accuracy, 0.0f, 100.0f);
    }
};

// A percentage refers to the creature's base health, without what other modifiers have added.
class MaxHealthModifier final : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override {
        int health = 0;
        if (ValueType == Of::Number) health = FloorToInt(Value());
        // Taking the share of HealthMax would break the undo: 10 % of 1000 adds 100, but 10 % of
        // the resulting 1100 would take away 110. Without MonsterData the change stays 0 and
        // SetHealthMax isn't called.
        if (ValueType == Of::Percentage && combatant.MonsterData)
            health = PartOf(combatant.MonsterData->Health, Value());
        if (health != 0) combatant.SetHealthMax(combatant.HealthMax() + sign * health);
    }
};

class SpecialMeterModifier final : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override {
        if (!FeatureController::IsFeatureUnlocked(Feature::MonsterSpecial)) return;
        int charge = 0;
        if (ValueType == Of::Number) charge = FloorToInt(Value());
        // A share of SpecialRequired, not of the charge so far: 0.25 with a SpecialRequired of 40
        // gives 10.
        if (ValueType == Of::Percentage) charge = PartOf(combatant.SpecialRequired, Value());
        if (charge != 0) combatant.SetCurrentSpecial(combatant.CurrentSpecial() + sign * charge);
    }
};

class StunModifier final : public ChangingModifier {
public:
    explicit StunModifier(const CombatModifierInstanceData& record) : ChangingModifier(record) {
        FXVerticalOrientation = ModifierFXVerticalOrientation::Top;
        InstantApplicationFX = "fx_status_stun";
    }

protected:
    void Change(CombatantBase& combatant, int sign) override {
        // Sets the flag instead of counting, so acting again on a later turn changes nothing and
        // one removal is enough to end the stun. CanTag is the opposite of the flag after either
        // call.
        combatant.IsStunned = sign > 0;
        combatant.CanTag = !combatant.IsStunned;
    }
};

class ConfuseModifier final : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override { combatant.IsConfused = sign > 0; }
};

class FearModifier final : public ChangingModifier {
public:
    using ChangingModifier::ChangingModifier;

protected:
    void Change(CombatantBase& combatant, int sign) override {
        combatant.IsFeared = sign > 0;
        combatant.CanAttack = !combatant.IsFeared;
    }
};

// ---- Actions that removing the modifier doesn't undo ----

class ActingModifier : public CombatantModifierBase {
public:
    using CombatantModifierBase::CombatantModifierBase;

protected:
    // Keeps AmountOf from treating the value of a String or HealthMax modifier as a flat number.
    bool IsAmount() const { return ValueType == Of::Number || ValueType == Of::Percentage; }
    float AmountOf(int whole) const { return ValueType == Of::Percentage ? Value() * float(whole) : Value(); }
    void ForceRemoveModifierInternal(CombatantBase&) final {}
};

class DamageModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        // A percentage counts from the maximum health, so the amount is the same however little
        // health is left.
        if (IsAmount())
            combatant.TakeDamage(AmountOf(combatant.HealthMax()), 1, FlyingNumberType::Basic, false, ElementType::None);
    }
};

// Damage that ignores elements.
class PureDamageModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        // Passes its own FlyingNumber, which the conditions may have changed, where DamageModifier
        // uses Basic.
        if (IsAmount()) combatant.TakeDamage(AmountOf(combatant.HealthMax()), 1, FlyingNumber, true, ElementType::None);
    }
};

// Damage based on the attack of the victim's opponent. A victim that isn't on the field has no opponent: then the
// opponent of its teammate on the field counts.
class AttackBasedDamageModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        const CombatantBase* attacker = combatant.Opponent;
        if (!attacker && combatant.Team && combatant.Team->CurrentCombatant)
            attacker = combatant.Team->CurrentCombatant->Opponent;
        if (!attacker || !IsAmount()) return;
        const float attack = float(attacker->Attack);
        // With an attack of 80, a Number of 20 gives 100 and a Percentage of 0.5 gives 40.
        const float damage = ValueType == Of::Number ? Value() + attack : Value() * attack;
        combatant.TakeDamage(damage, 1, FlyingNumber, false, ElementType::None);
    }
};

class ProtagonistDamageModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        if (!IsAmount() || !combatant.MonsterData) return;
        // The amount comes from the creature's own data, and Value isn't used; ValueType only has
        // to be a number or percentage. A ProtagonistDamage of 15 with 200 maximum health gives
        // 30.
        const float percent = float(combatant.MonsterData->ProtagonistDamage);
        combatant.TakeDamage(percent * float(combatant.HealthMax()) / 100, 1, FlyingNumberType::Basic, true,
                             ElementType::None);
    }
};

class HealModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        if (!IsAmount()) return;
        // The share goes through PartOf so that 70 % of 500 heals 350, not 349; a flat value is
        // just floored.
        const int health = ValueType == Of::Percentage ? PartOf(combatant.HealthMax(), Value()) : FloorToInt(Value());
        combatant.SetCurrentHealth(combatant.CurrentHealth() + health);
    }
};

// The shield is a share of the maximum health, or else grows with the creature's level.
class ShieldModifier final : public ActingModifier {
public:
    explicit ShieldModifier(const CombatModifierInstanceData& record) : ActingModifier(record) {
        InstantApplicationFX = "fx_item_shield";
    }

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        int shield = 0;
        if (ValueType == Of::HealthMax) shield = engine::ToInt(Value() * float(combatant.HealthMax()));
        if (IsAmount() && combatant.MonsterData) {
            const ClientConfig& config = *Global::CConfig;
            const float level = std::pow(float(combatant.MonsterData->Level), config.ShieldExponent);
            const float base = config.ShieldBase * Value();
            // The level adds a multiple of the base: with ShieldBase 10, Value 2, ShieldExponent
            // 1, ShieldDivider 5 and level 10, the base is 20 and the shield 20 + 20 * 10 / 5 =
            // 60. ShieldDivider must not be 0.
            shield = FloorToInt(base + base * level / config.ShieldDivider);
        }
        if (shield != 0) combatant.SetCurrentShield(combatant.CurrentShield() + shield);
    }
};

// Ends modifiers that act at the start or end of turns, except those that last the whole battle.
class CleanseModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase& combatant) override {
        CombatEffectResolver& resolver = *CombatEffectResolver::Instance();
        resolver.ClearLifetimeModifiers(&combatant, ModifierLifetimePhase::TurnStart, false, true);
        resolver.ClearLifetimeModifiers(&combatant, ModifierLifetimePhase::TurnEnd, false, false);
    }
};

// Adds another effect, which StringValue names. Value is the level of that effect.
class OnHitEffectModifier final : public ActingModifier {
public:
    using ActingModifier::ActingModifier;

protected:
    void ApplyModifierInternal(CombatantBase&) override {
        if (ValueType != Of::String) return;
        // A name that isn't in EffectType is passed on as Invalid. The level is floored, so a
        // Value of 2.9 asks for level 2.
        CombatEffectResolver::Instance()->AddCombatEffect(engine::ParseEnum(StringValue(), EffectType::Invalid),
                                                          FloorToInt(Value()), 1, -1);
    }
};

// ---- The list of all modifiers ----

struct Kind {
    ModifierType type;
    bool for_board;
    std::unique_ptr<ICombatModifierBase> (*make)(const CombatModifierInstanceData& record);
};

// Derives for_board from the class, so the table needs no separate flag that could disagree with
// it. The lambda captures nothing and therefore converts to the plain function pointer that `make`
// holds.
template <class T>
constexpr Kind MakeKind(ModifierType type) {
    return {type, std::is_base_of_v<BlockModifier, T>, [](const CombatModifierInstanceData& record) {
                return std::unique_ptr<ICombatModifierBase>(std::make_unique<T>(record));
            }};
}

using Type = ModifierType;

// The order must be that of the ModifierType enumerators, counted from 0, since KindOf uses the
// type as the index. A new type needs its entry at the matching position. Invalid has no entry.
constexpr Kind kKinds[] = {
    MakeKind<AttackModifier>(Type::Attack),
    MakeKind<DamageModifier>(Type::Damage),
    MakeKind<PureDamageModifier>(Type::PureDamage),
    MakeKind<AttackBasedDamageModifier>(Type::AttackBasedDamage),
    MakeKind<HealModifier>(Type::Heal),
    MakeKind<MaxHealthModifier>(Type::MaxHealth),
    MakeKind<ShieldModifier>(Type::Shield),
    MakeKind<SpecialMeterModifier>(Type::SpecialMeter),
    MakeKind<StunModifier>(Type::Stun),
    MakeKind<ConfuseModifier>(Type::Confuse),
    MakeKind<FearModifier>(Type::Fear),
    MakeKind<OrbAttackModifier>(Type::OrbAttack),
    MakeKind<AccuracyModifier>(Type::Accuracy),
    MakeKind<AbilityModifier>(Type::Ability),
    MakeKind<CleanseModifier>(Type::Cleanse),
    MakeKind<ProtagonistDamageModifier>(Type::ProtagonistDamage),
    MakeKind<FireBlockPotencyModifier>(Type::FireBlockBoost),
    MakeKind<WaterBlockPotencyModifier>(Type::WaterBlockBoost),
    MakeKind<EarthBlockPotencyModifier>(Type::EarthBlockBoost),
    MakeKind<LightBlockPotencyModifier>(Type::LightBlockBoost),
    MakeKind<DarkBlockPotencyModifier>(Type::DarkBlockBoost),
    MakeKind<AllBlockPotencyModifier>(Type::AllBlockBoost),
    MakeKind<FireBlockChanceModifier>(Type::FireBlockChance),
    MakeKind<WaterBlockChanceModifier>(Type::WaterBlockChance),
    MakeKind<EarthBlockChanceModifier>(Type::EarthBlockChance),
    MakeKind<LightBlockChanceModifier>(Type::LightBlockChance),
    MakeKind<DarkBlockChanceModifier>(Type::DarkBlockChance),
    MakeKind<HealBlockChanceModifier>(Type::HealBlockChance),
    MakeKind<OnHitEffectModifier>(Type::OnHitEffect),
    MakeKind<ElementSwapModifier>(Type::ElementSwap),
    MakeKind<NewBoardModifier>(Type::NewBoard),
    MakeKind<BoardClearModifier>(Type::BoardClear),
};

const Kind& KindOf(ModifierType type) {
    // The type must lie within the table: the assert below only compares the entry found with the
    // type, and it is absent when NDEBUG is defined.
    const Kind& kind = kKinds[size_t(type)];
    assert(kind.type == type);
    return kind;
}

}  // namespace

std::unique_ptr<ICombatModifierBase> MakeModifier(const CombatModifierInstanceData& record) {
    return KindOf(record.BaseData->Type).make(record);
}

bool IsBoardModifier(ModifierType type) {
    return KindOf(type).for_board;
}

}  // namespace game
