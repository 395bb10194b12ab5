#pragma once
// The creatures of all battles, in the story and in the arena.

#include "combat/team/combatant_base.h"
#include "engine/anim/skeleton.h"

namespace game {

class AttributeBar;
class CombatAnimationData;
class CombatModifierIconControl;
class CombatSoundData;

class TagTeamCombatant final : public CombatantBase {
public:
    int HealthMax() const override { return _MaxHealth; }
    void SetHealthMax(int health) override;
    int CurrentHealth() const override { return _CurrentHealth; }
    void SetCurrentHealth(int health) override;
    int CurrentShield() const override { return _CurrentShield; }
    void SetCurrentShield(int shield) override;
    int CurrentSpecial() const override { return _CurrentCritical; }
    void SetCurrentSpecial(int charge) override;
    void SetOrientation(CombatOrientation orientation) override;

    float CalculateFinalAttack() const override;
    float CalculateFinalAbility() const override;
    void PerformAttack() override;
    void TakeHit(CombatantBase* damageGiver, int hitCount, FlyingNumberType damageType) override;
    void TakeDamage(float damageAmount, int hitCount, FlyingNumberType damageType, bool ignoreElement,
                    ElementType damageElement) override;
    void RegisterHitDamage(float damageAmount) override;
    void KO() override;
    void Victorious() override;
    void Revive() override;
    void EnterCombat() override;
    void ExitCombat() override;
    engine::Routine AttackCoroutine() override;
    engine::Routine TakeDamageCoroutine() override;
    engine::Routine KOCoroutine() override;
    engine::Routine VictoriousCoroutine() override;
    engine::Routine VictoriousLoopCoroutine() override;
    engine::Routine EnterCombatCoroutine() override;
    engine::Routine ExitCombatCoroutine() override;
    void InitialiseCombatant(std::shared_ptr<game::MonsterData> data, CombatOrientation teamOrientation) override;
    void SetOpponent(CombatantBase* opponent) override;
    void OnOpponentDeath(CombatantBase* combatant) override {}
    void SetCombatantTagTab(CombatTagTab* tagTab) override;

    bool CheckApplicationConditions(ModifierScope scope) override;
    bool CheckReapplicationConditions() override;
    void ModifierAdded(ICombatModifierBase& modifier) override;
    void InstantModifierApplied(ICombatModifierBase& modifier) override;
    void LifetimeModifierApplied(ICombatModifierBase& modifier) override;
    void ModifierDepleted(ModifierType type) override;

    // ---- The current attack ----
    // The ability of a Tank has worked: all damage is reduced until the next attack on it, or ResetBlock().
    bool BlockDamage = false;
    bool HealDamage = false, CritDamageApplied = false;
    float DamageToApplyOnHit = 0;  // of the latest attack, all blows together
    int ReceivedHitCount = 0;      // 1 while one of these blows lands, otherwise 0
    void ResetBlock() { BlockDamage = false; }
    engine::Routine PrepareForSpecial();
    void ReturnFromSpecial();
    void HandleSkeletonEvent(engine::ClipEvent event);  // lands blows and triggers the special
    void HandleSkeletonStartEvent(std::string animation);
    void HandleOpponentHit(CombatantBase* combatant, int hitAmount, ElementType damageElement);

    // ---- Display ----
    bool IsGoingVictorious = false;
    bool ShowSpecialMeter = true;
    engine::Ref<engine::Skeleton> MonsterSkeleton;
    engine::Ref<engine::Object> MonsterObject;
    engine::Ref<engine::Object> Dazed;  // sign over its head: it is stunned, confused or afraid, or may soon be
    engine::Ref<CombatAnimationData> AnimationData;
    engine::Ref<CombatSoundData> SoundData;
    engine::Ref<AttributeBar> HealthBar, CriticalBar, ShieldBar;
    engine::Ref<CombatModifierIconControl> ModifierIconControl;
    void ShowModel(bool shown);
    void ShowDaze(bool turn_begins);
    void SetUIElementReferences(AttributeBar* health, AttributeBar* special, AttributeBar* shield,
                                CombatModifierIconControl* iconControl);
    void PlayAnimation(std::string animationName, bool loop, bool waitForCurrentToFinish, bool returnToIdle);
    engine::Routine PlayAndWaitForAnimation(std::string animationName, bool returnToIdle, float pace = 1);

private:
    void ShowNumber(const CombatantBase& over, FlyingNumberType type, int value, bool adds_up = false) const;
    void ShowShield();
    const CombatAnimationData& Animations() const;
    std::string RestingAnimation(int health) const;
    engine::Routine GoVictorious();
    void CallOffSpecial();
    bool IsBigHit() const;  // enough blocks were collected for a big hit
    MonsterClass Class() const;
    void RollClassAbility();
    void Strike(const engine::ClipEvent& blow);
    void ActWithoutPicture(const std::string& animation);

    int blows_landed_ = 0;     // in the current attack, including those that missed
    int animations_ = 0;       // counts the animations that have set the playback speed
    int PendingNewHealth = 0;  // latest value; SetCurrentHealth updates _CurrentHealth only at its end
    int _MaxHealth = 0, _CurrentHealth = 0, _CurrentShield = 0, _CurrentCritical = 0;

    DESCRIBE(TagTeamCombatant, base(CombatantBase), fields(Dazed))
};

}  // namespace game
