#pragma once
// A creature in a fight, in the story or in the arena.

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

// Returns the factor for damage that `attacker` does to `defender`; 1 if the table has none for them.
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
    engine::Event<CombatantBase*, int, ElementType> CombatantHitEvent;  // victim, damage, element of the damage

    // ---- Identity and base values ----
    std::shared_ptr<game::MonsterData> MonsterData;
    ElementType CombatantElement = ElementType::Fire;
    MonsterCategory CombatantCategory = MonsterCategory::Beast;
    int Attack = 0;
    float Ability = 0;  // chance, from 0 to 1, that the ability of its class works
    int SpecialRequired = 0;
    bool PlayerTeam = false;
    CombatOrientation Orientation() const { return orientation_; }
    virtual void SetOrientation(CombatOrientation orientation) { orientation_ = orientation; }

    // ---- Team and opponent ----
    engine::Ref<CombatantBase> Opponent;
    engine::Ref<TeamBase> Team;
    bool InBattle = false;       // on the field
    bool InCurrentTeam = false;  // belongs to the team that fights this round

    // ---- Health, shield, special and state ----
    virtual int HealthMax() const = 0;
    virtual void SetHealthMax(int health) = 0;
    virtual int CurrentHealth() const = 0;
    virtual void SetCurrentHealth(int health) = 0;
    virtual int CurrentShield() const = 0;
    virtual void SetCurrentShield(int shield) = 0;
    virtual int CurrentSpecial() const = 0;
    virtual void SetCurrentSpecial(int charge) = 0;
    int ShieldMax = 0;  // highest value of the current shield so far; 0: no shield
    float CurrentHealthPercentage() const { return float(CurrentHealth()) / float(HealthMax()); }
    bool SpecialIsReady() const { return CurrentSpecial() >= SpecialRequired; }
    bool IsKnockedOut() const { return CurrentHealth() < 1; }
    bool IsGoingKO = false;
    bool CanAttack = true, CanTag = true;
    bool IsStunned = false, IsConfused = false, IsFeared = false;
    bool CanAct() const { return !IsKnockedOut() && !IsGoingKO && !IsStunned && CanAttack; }
    bool CanUseSpecial() const { return SpecialIsReady() && CanAct(); }  // a stunned creature would waste its turn
    bool SpecialActivated = false;                                       // its next attack is its special

    // ---- Changes by modifiers, reset before each turn of its team, and by a revival ----
    int AttackAddModifier = 0, AbilityAddModifier = 0;
    float AbilityMultiplyModifier = 1;
    int BlockModifiersCollected = 0;       // attack bonuses from blocks; enough of them make a big hit
    float Accuracy = 0;                    // chance that a blow hits, in per cent
    void AddAttackPercentage(float part);  // adds this fraction of Attack; a negative one undoes that
    void ResetModifiers();
    virtual float CalculateFinalAttack() const = 0;
    virtual float CalculateFinalAbility() const = 0;

    // ---- Actions and damage ----
    virtual void PerformAttack() = 0;
    virtual void TakeHit(CombatantBase* damageGiver, int hitCount, FlyingNumberType damageType) = 0;
    virtual void TakeDamage(float damageAmount, int hitCount, FlyingNumberType damageType, bool ignoreElement,
                            ElementType damageElement) = 0;
    virtual void RegisterHitDamage(float damageAmount) = 0;  // called by the attacker, with the damage of all its blows
    int DamageOfAttack = 0;                                  // damage taken from the latest attack so far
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

    // ---- Display; all null in a battle without graphics ----
    engine::Ref<CombatTagTab> TagTab;
    engine::Ref<engine::CanvasGroup> Renderer;  // everything visible of it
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
