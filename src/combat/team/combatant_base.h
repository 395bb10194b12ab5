#pragma once
// A creature in the fight, in the story as in the arena.

#include <memory>

#include "combat/effects/combat_modifier.h"
#include "content/types/vocabulary.h"
#include "core/base/listeners.h"
#include "engine/core/event.h"
#include "engine/ui/canvas.h"

namespace game {

class CombatTagTab;
class CombatantBase;
class MonsterData;
class PlusMonsterVFXController;

// What a blow is worth between two elements; 1 where one of them has no others.
float ElementFactor(ElementType defender, ElementType attacker);

class CombatantModifierBase : public CombatModifierBaseGeneric<CombatantBase> {
public:
    using CombatModifierBaseGeneric::CombatModifierBaseGeneric;
};

class CombatantBase : public ListenerHandlerComponent<
                          ICombatModifierRecipient<CombatantModifierBase, ModifierScope::Self>,
                          ICombatModifierRecipient<CombatantModifierBase, ModifierScope::Team>,
                          ICombatModifierRecipient<CombatantModifierBase, ModifierScope::OffscreenTeam>,
                          ICombatModifierRecipient<CombatantModifierBase, ModifierScope::Opponent>,
                          ICombatModifierRecipient<CombatantModifierBase, ModifierScope::OpposingTeam>,
                          ICombatModifierRecipient<CombatantModifierBase, ModifierScope::OffscreenOpponents>>,
                      public IComModifierRecipientBase {
public:
    engine::Event<CombatantBase*> CombatantDeathEvent, CombatantSpecialEvent;
    engine::Event<CombatantBase*, int, ElementType> CombatantHitEvent;  // who was hit, how hard, by which element

    // ---- What it is ----
    std::shared_ptr<game::MonsterData> MonsterData;
    ElementType CombatantElement = ElementType::Fire;
    MonsterCategory CombatantCategory = MonsterCategory::Beast;
    int Attack = 0;
    float Ability = 0;  // a chance from 0 to 1 for what its class can do
    int SpecialRequired = 0;
    bool PlayerTeam = false;
    CombatOrientation Orientation() const { return orientation_; }
    virtual void SetOrientation(CombatOrientation orientation) { orientation_ = orientation; }

    // ---- Whom it is with, and against ----
    engine::Ref<CombatantBase> Opponent;
    engine::Ref<TeamBase> Team;
    bool InBattle = false;       // on the field
    bool InCurrentTeam = false;  // one of those who fight this round

    // ---- How it is ----
    virtual int HealthMax() const = 0;
    virtual void SetHealthMax(int health) = 0;
    virtual int CurrentHealth() const = 0;
    virtual void SetCurrentHealth(int health) = 0;
    virtual int CurrentShield() const = 0;
    virtual void SetCurrentShield(int shield) = 0;
    virtual int CurrentSpecial() const = 0;
    virtual void SetCurrentSpecial(int charge) = 0;
    int ShieldMax = 0;  // since it last had none
    float CurrentHealthPercentage() const { return float(CurrentHealth()) / float(HealthMax()); }
    bool SpecialIsReady() const { return CurrentSpecial() >= SpecialRequired; }
    bool IsKnockedOut() const { return CurrentHealth() < 1; }
    bool IsGoingKO = false;
    bool CanAttack = true, CanTag = true;
    bool IsStunned = false, IsConfused = false, IsFeared = false;
    bool CanAct() const { return !IsKnockedOut() && !IsGoingKO && !IsStunned && CanAttack; }
    bool CanUseSpecial() const { return SpecialIsReady() && CanAct(); }  // a stunned creature would only lose its turn
    bool SpecialActivated = false;                                       // its next attack is its special

    // ---- What modifiers have changed this turn ----
    int AttackAddModifier = 0, AbilityAddModifier = 0;
    float AbilityMultiplyModifier = 1;
    int BlockModifiersCollected = 0;       // many of them make a big hit
    float Accuracy = 0;                    // of 100 blows so many hit
    void AddAttackPercentage(float part);  // of its attack; a negative one takes that back
    void ResetModifiers();
    virtual float CalculateFinalAttack() const = 0;
    virtual float CalculateFinalAbility() const = 0;

    // ---- What happens to it ----
    virtual void PerformAttack() = 0;
    virtual void TakeHit(CombatantBase* damageGiver, int hitCount, FlyingNumberType damageType) = 0;
    virtual void TakeDamage(float damageAmount, int hitCount, FlyingNumberType damageType, bool ignoreElement,
                            ElementType damageElement) = 0;
    virtual void RegisterHitDamage(float damageAmount) = 0;  // by who attacks it: for the blows that will land
    int DamageOfAttack = 0;  // by those that have landed: the player sees them as one number
    virtual void KO() = 0;
    virtual void Victorious() = 0;
    virtual void Revive() = 0;
    virtual void EnterCombat() = 0;
    virtual void ExitCombat() = 0;
    virtual engine::Routine AttackCoroutine() = 0;
    virtual engine::Routine TakeDamageCoroutine() = 0;
    virtual engine::Routine KOCoroutine() = 0;
    virtual engine::Routine VictoriousCoroutine() = 0;
    virtual engine::Routine VictoriousLoopCoroutine() = 0;
    virtual engine::Routine EnterCombatCoroutine() = 0;
    virtual engine::Routine ExitCombatCoroutine() = 0;

    virtual void InitialiseCombatant(std::shared_ptr<game::MonsterData> data, CombatOrientation teamOrientation) = 0;
    virtual void SetOpponent(CombatantBase* opponent) = 0;
    virtual void OnOpponentDeath(CombatantBase* combatant) = 0;
    virtual void OnCombatantDeath() { CombatantDeathEvent.Raise(this); }
    void OnCombatantHit(int damageAmount, ElementType damageType) {
        CombatantHitEvent.Raise(this, damageAmount, damageType);
    }
    void OnCombatantSpecialAction() { CombatantSpecialEvent.Raise(this); }
    void ResetDeathEvent() { CombatantDeathEvent.Clear(); }

    // ---- How it looks; none of these in a battle without pictures ----
    engine::Ref<CombatTagTab> TagTab;
    engine::Ref<engine::CanvasGroup> Renderer;  // all that is seen of it
    engine::Ref<PlusMonsterVFXController> PlusMode;
    virtual void SetCombatantTagTab(CombatTagTab* tagTab) = 0;
    void SetRenderer();

protected:
    void OnListenerDestroy() override;

private:
    CombatOrientation orientation_ = CombatOrientation::Left;

    DESCRIBE(CombatantBase, base(Component))
};

}  // namespace game
