// A creature's health, shield, special and modifiers in a fight. How it acts: tag_team_attack.cpp.

#include "combat/team/tag_team_combatant.h"

#include "battle/battle_challenge.h"
#include "battle/battle_sound.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_data.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"

namespace game {

REGISTER(TagTeamCombatant)

namespace {

// Serves as the predicate for both the sign over the head in LifetimeModifierApplied and the
// search in ShowDaze, so the two always agree on which types daze.
bool IsDazing(const ICombatModifierBase* modifier) {
    const ModifierType type = modifier->InstanceEnumType;
    return type == ModifierType::Stun || type == ModifierType::Confuse || type == ModifierType::Fear;
}

}  // namespace

// Null data returns before anything is touched, so the creature keeps the values it had. A
// creature without a skeleton skips the animation part but still gets its stats.
void TagTeamCombatant::InitialiseCombatant(std::shared_ptr<game::MonsterData> data, CombatOrientation teamOrientation) {
    if (!data) return;
    MonsterData = std::move(data);
    SoundData = GetObject()->GetInChildren<CombatSoundData>(true);
    if (SoundData) SoundData->Initialise();
    AnimationData = GetObject()->GetInChildren<CombatAnimationData>(true);
    MonsterSkeleton = AnimationData ? AnimationData->Get<engine::Skeleton>() : nullptr;
    if (MonsterSkeleton) {
        MonsterSkeleton->event.Add(this, &TagTeamCombatant::HandleSkeletonEvent);
        MonsterSkeleton->started.Add(this, &TagTeamCombatant::HandleSkeletonStartEvent);
        for (const std::string& event : MonsterSkeleton->EventNames()) {
            // The first override that matches gives the event its new name. The test for a special
            // background below uses that new name, so an override can also decide which effect is
            // loaded ahead of the fight.
            std::string name = event;
            for (const AnimationEventOverride& other : Animations().EventOverrides) {
                if (other.EventToOverride != event) continue;
                name = other.NewEventName;
                MonsterSkeleton->RenameEvent(event, name);
                break;
            }
            if (name.find("fx_special_bg") != std::string::npos && !CombatVisualFXSystem::IsNull())
                CombatVisualFXSystem::Instance()->LoadBattleEffectAsyncFireAndForget(name, teamOrientation);
        }
    }
    // On the first call the old maximum is 0, so this leaves the current health alone, and the
    // assignment below fills it directly. Filling it through SetCurrentHealth would treat the
    // starting health as healing.
    SetHealthMax(MonsterData->Health);
    SpecialRequired = MonsterData->SpecialRequired;
    _CurrentHealth = PendingNewHealth = MonsterData->Health;
    if (HealthBar) HealthBar->SetCurrent(_CurrentHealth);
    Ability = MonsterData->Ability;
    Attack = MonsterData->Attack;
    CombatantElement = MonsterData->Element;
    CombatantCategory = MonsterData->Category;
    AttackAddModifier = 0;
    Accuracy = 100;
    // Challenges attach after the stats are filled in, so that what they change in them isn't
    // overwritten here.
    if (!CombatSystemBase::IsNull())
        for (BattleChallengeBase* challenge : CombatSystemBase::Instance()->CombatChallenges)
            challenge->AttachToCombatant(this);
    IsGoingKO = false;
}

void TagTeamCombatant::SetOrientation(CombatOrientation orientation) {
    CombatantBase::SetOrientation(orientation);
    if (MonsterSkeleton) MonsterSkeleton->SetMirrored(orientation == CombatOrientation::Left);
}

// ---- Health, shield, special ----

void TagTeamCombatant::SetHealthMax(int health) {
    // The share of health is taken before the maximum changes and is kept: 50 of 200 becomes 75 of
    // 300. Rounding up keeps a living creature from falling to 0 when the maximum shrinks, as 1 of
    // 200 still gives 1 of 50. On the first call there is no share to keep, and a creature that is
    // knocked out stays so.
    const float part = _MaxHealth > 0 ? CurrentHealthPercentage() : 0;
    const bool was_set = _MaxHealth > 0;
    _MaxHealth = health;
    if (HealthBar) HealthBar->SetMax(health);
    if (was_set && !IsKnockedOut()) SetCurrentHealth(engine::CeilToInt(part * float(health)));
}

void TagTeamCombatant::SetCurrentHealth(int health) {
    // The branches below compare with the old _CurrentHealth, which is replaced only after them.
    // What they start can read the new value here in the meantime. An unchanged value takes no
    // branch and only refreshes the bar.
    PendingNewHealth = health;
    if (health < 1) {
        KO();
    } else if (health < _CurrentHealth) {
        Start(TakeDamageCoroutine());
    } else if (health > _CurrentHealth && !CombatEffectResolver::IsAddingStartEffects()) {
        // The starting effects of a team are excluded above, because the health that they add isn't healing.
        const int healed = health - _CurrentHealth;  // including what exceeds HealthMax
        if (InBattle) {
            ShowNumber(*this, HealDamage ? FlyingNumberType::Drained : FlyingNumberType::Heal, healed, true);
            // Only the wounded loop gives way to the idle one, and only when the new health is
            // enough for it. Any other animation that is playing, such as an attack, isn't cut
            // short.
            const bool was_wounded = MonsterSkeleton && MonsterSkeleton->Playing() == Animations().WoundedAnimation;
            if (was_wounded && RestingAnimation(health) == Animations().IdleAnimation)
                MonsterSkeleton->Set(Animations().IdleAnimation, true);
        } else if (TagTab) {
            TagTab->ShowHealFX(healed);
        }
    }
    // Callers may pass values below 0 or above the maximum, as TakeDamage does with a blow greater
    // than the health that is left. The limits are applied here.
    _CurrentHealth = std::clamp(health, 0, _MaxHealth);
    if (HealthBar) HealthBar->SetCurrent(_CurrentHealth);
}

// ShieldMax is the highest value since the shield was last gone. A shield of 30 that drops to 20
// keeps a maximum of 30, and raising it to 45 lifts the maximum to 45. At 0 the maximum is
// forgotten, so that the next shield is measured by its own size.
void TagTeamCombatant::SetCurrentShield(int shield) {
    _CurrentShield = std::max(shield, 0);
    if (shield < 1)
        ShieldMax = 0;
    else
        ShieldMax = std::max(ShieldMax, shield);
    ShowShield();
}

// While there is a shield, the number on the health bar is hidden, and it returns when the shield
// is gone. Both follow from _CurrentShield alone, so this can be called at any time to bring the
// bars up to date.
void TagTeamCombatant::ShowShield() {
    const bool has_shield = _CurrentShield > 0;
    if (HealthBar && HealthBar->Value) HealthBar->Value->GetObject()->SetActive(!has_shield);
    if (!ShieldBar) return;
    // The bar starts again as full when the shield outgrows the maximum that the bar knows.
    // Otherwise only its level moves, so that a shield of 30 that falls to 20 is seen as partly
    // used.
    if (!has_shield || ShieldBar->Max() < _CurrentShield)
        ShieldBar->Initialise(_CurrentShield, _CurrentShield);
    else
        ShieldBar->SetCurrent(_CurrentShield);
    if (ShieldBar->Background) ShieldBar->Background->GetObject()->SetActive(has_shield);
}

void TagTeamCombatant::SetCurrentSpecial(int charge) {
    // The inner max keeps the upper limit from falling below the lower one, for which std::clamp
    // is undefined. Without a positive SpecialRequired the charge stays 0.
    _CurrentCritical = std::clamp(charge, 0, std::max(SpecialRequired, 0));
    if (CriticalBar) CriticalBar->SetCurrent(_CurrentCritical);
    if (TagTab) TagTab->EnableSpecialReady(ShowSpecialMeter && SpecialIsReady());
}

float TagTeamCombatant::CalculateFinalAttack() const {
    return float(Attack + AttackAddModifier);
}

// The multiplier applies to Ability alone and the addition comes on top: 10 with a multiplier of
// 1.5 and an addition of 3 gives 18, not 19.5.
float TagTeamCombatant::CalculateFinalAbility() const {
    return Ability * AbilityMultiplyModifier + float(AbilityAddModifier);
}

// Without data the class is Invalid, so RegisterHitDamage simply makes no roll for a block.
MonsterClass TagTeamCombatant::Class() const {
    return MonsterData && MonsterData->BaseData ? MonsterData->BaseData->Class : MonsterClass::Invalid;
}

// ---- Damage ----

void TagTeamCombatant::RegisterHitDamage(float damageAmount) {
    // Holds the damage of the whole attack, which TakeHit divides among its blows. This must
    // therefore run once before the first blow, and it also clears the sum that TakeDamage keeps
    // for the attack.
    DamageToApplyOnHit = std::max(damageAmount, 0.0f);
    DamageOfAttack = 0;
    // The roll is made once for an attack, so either all of its blows are blocked or none. The
    // ability serves as the chance: 0.25 blocks about one attack in four.
    if (Class() == MonsterClass::Tank) BlockDamage = engine::RandomFloat(0, 1) <= CalculateFinalAbility();
}

void TagTeamCombatant::TakeHit(CombatantBase* damageGiver, int hitCount, FlyingNumberType damageType) {
    // Tells TakeDamage that this is a blow of an attack. Damage that reaches TakeDamage directly
    // finds 0 here and is judged by itself, without the sum in DamageOfAttack.
    ++ReceivedHitCount;
    // An attack of 90 in three blows deals 30 with each. A count of 0 is treated as one blow,
    // which avoids a division by zero.
    TakeDamage(DamageToApplyOnHit / float(std::max(hitCount, 1)), hitCount, damageType, false,
               damageGiver ? damageGiver->CombatantElement : ElementType::None);
    ReceivedHitCount = 0;
}

// The amount passes through the element factor, the block and the rounding, in this order, and
// then goes to either the shield or the health. Only after that are the number shown and the hit
// reported.
void TagTeamCombatant::TakeDamage(float damageAmount, int hitCount, FlyingNumberType damageType, bool ignoreElement,
                                  ElementType damageElement) {
    if (damageType == FlyingNumberType::Critical) PlayBattleSound(SoundEvent::CriticalImpact);
    float factor = 1;
    if (Opponent && !ignoreElement) {
        // The factor comes from the elements of this creature and its opponent. The damageElement
        // parameter has no part in it and is only passed on to OnCombatantHit. A critical hit is
        // scaled too but keeps its own kind of number, because only Basic changes its type here.
        factor = ElementFactor(CombatantElement, Opponent->CombatantElement);
        if (damageType == FlyingNumberType::Basic && factor != 1)
            damageType = factor > 1 ? FlyingNumberType::ElementalStrong : FlyingNumberType::ElementalWeak;
    }
    float amount = factor * damageAmount;
    if (BlockDamage) {
        PlayBattleSound(SoundEvent::HitBlock);
        // BlockAbilityPercentage is the part that is taken away: at 40, a blow of 50 leaves 30.
        amount *= (100 - Global::GConfig->BlockAbilityPercentage) * 0.01f;
    }
    // Each blow is rounded by itself, so 100 in three blows deals 33 three times, or 99 in all.
    const int damage = engine::RoundToInt(amount);
    const int shield = CurrentShield();
    // Counts this blow and those that follow it, to tell early whether the attack is fatal. At the
    // second of three blows of 30, 90 - 30 = 60 are still to come. If 50 health is left, the
    // creature will fall, so every blow of the attack gets the same kind of number instead of the
    // first ones being shown as blocked.
    const int still_to_come = ReceivedHitCount > 0 ? damage * hitCount - DamageOfAttack : damage;
    const bool will_fall = shield <= 0 && still_to_come >= CurrentHealth();
    if (BlockDamage && !will_fall) damageType = FlyingNumberType::Blocked;  // a fatal attack isn't shown as blocked
    // The difference may be negative, which SetCurrentShield turns into 0. The rest isn't carried
    // over to the health: 50 damage against a shield of 20 breaks it and costs no health.
    SetCurrentShield(shield - damage);
    if (shield > 0)  // the shield absorbs the whole blow, even one that breaks it
        PlayBattleSound(CurrentShield() > 0 ? SoundEvent::HitShield : SoundEvent::FxShieldBreak);
    else if (damage > 0)
        SetCurrentHealth(CurrentHealth() - damage);
    // The blows of one attack add up to a single number, and so do damage from the board and what runes add to a
    // special. Otherwise two "77" that overlap could be read as "777".
    const bool adds_up =
        hitCount > 1 || damageType == FlyingNumberType::DangerZone || damageType == FlyingNumberType::PowerRune;
    ShowNumber(*this, damageType, damage, adds_up);
    // Added only now, because the forecast above must subtract just the blows before this one.
    if (ReceivedHitCount > 0) DamageOfAttack += damage;
    // Comes last, so that those who react find shield and health already changed. It is also
    // called when the shield took everything.
    OnCombatantHit(damage, damageElement);
}

void TagTeamCombatant::KO() {
    // Several fatal blows can arrive before the fall is over. Only the first may raise the death
    // event and start the animation.
    if (IsGoingKO || IsKnockedOut()) return;
    if (!InBattle) {  // poison can fell a creature that waits behind its tab
        if (TagTab) TagTab->CombatantKO();
        return;
    }
    // Set before the event, so that a reaction to the death that leads back here stops at the
    // check above. A switch of team members also waits while this flag is set.
    IsGoingKO = true;
    OnCombatantDeath();
    Start(KOCoroutine());
}

void TagTeamCombatant::Revive() {
    SetCurrentHealth(HealthMax());
    // SetCurrentHealth only replaces the wounded loop, so a creature on the field has to be
    // brought back to its idle animation here.
    if (InBattle) PlayAnimation(Animations().IdleAnimation, true, false, false);
    ResetModifiers();
    if (TagTab) TagTab->CombatantRevive();
    SetCurrentSpecial(CurrentSpecial());  // refreshes its tab, which hid a ready special while it was down
}

void TagTeamCombatant::SetOpponent(CombatantBase* opponent) {
    // This creature's death calls OnOpponentDeath of its opponent. The old opponent is removed
    // first, or it would still react after it was replaced. The link goes one way: the other
    // creature needs its own call to SetOpponent, and null only ends the link.
    if (Opponent) CombatantDeathEvent.Remove(Opponent.Get(), &CombatantBase::OnOpponentDeath);
    Opponent = opponent;
    if (opponent) CombatantDeathEvent.Add(opponent, &CombatantBase::OnOpponentDeath);
}

// ---- Tab and flying numbers ----

void TagTeamCombatant::ShowNumber(const CombatantBase& over, FlyingNumberType type, int value, bool adds_up) const {
    if (!over.InBattle) return;  // the number would appear over the creature on the field
    if (CombatSystemBase::IsNull()) return;
    const CombatSystemBase& combat = *CombatSystemBase::Instance();
    // A left creature without a left display uses the right one, so its numbers still appear if
    // that one exists.
    const bool is_left = over.Orientation() == CombatOrientation::Left && combat.LeftNumberDisplay;
    FlyingNumbers* display = is_left ? combat.LeftNumberDisplay : combat.RightNumberDisplay;
    if (display) display->PlayFlyingNumber(type, value, adds_up);
}

void TagTeamCombatant::SetCombatantTagTab(CombatTagTab* tagTab) {
    // Null is ignored and doesn't detach the old tab. Whoever wants that must clear TagTab
    // directly, as SwitchTeamMemberCoroutine does.
    if (!tagTab) return;
    SetUIElementReferences(tagTab->Health, tagTab->Special, tagTab->Shield, tagTab->IconControl);
    TagTab = tagTab;
    if (IsKnockedOut()) tagTab->CombatantKO();
    tagTab->EnableSpecialReady(ShowSpecialMeter && SpecialIsReady());
}

void TagTeamCombatant::SetUIElementReferences(AttributeBar* health, AttributeBar* special, AttributeBar* shield,
                                              CombatModifierIconControl* iconControl) {
    HealthBar = health;
    // With the meter hidden the pointer stays null, so SetCurrentSpecial has no bar to update
    // while the charge itself still counts.
    CriticalBar = ShowSpecialMeter ? special : nullptr;
    ShieldBar = shield;
    ModifierIconControl = iconControl;
    if (special) special->GetObject()->SetActive(ShowSpecialMeter);
    // Bars move from one creature to another in a switch, so level and maximum are both set anew
    // instead of keeping those of the previous owner.
    if (HealthBar) HealthBar->Initialise(CurrentHealth(), HealthMax());
    if (CriticalBar) CriticalBar->Initialise(CurrentSpecial(), SpecialRequired);
    if (ShieldBar) ShieldBar->Initialise(CurrentShield(), ShieldMax);
    ShowShield();
    if (iconControl) iconControl->UpdateFromCombatant(this);
}

// ---- Modifiers ----

bool TagTeamCombatant::CheckApplicationConditions(ModifierScope scope) {
    // Scopes are seen from the team whose effects are being resolved, not from this creature. If
    // A1 stands in front of A2 and faces B1, with B2 waiting, A1 fits Self and Team, A2 fits Team
    // and OffscreenTeam, B1 fits Opponent and OpposingTeam, and B2 fits OpposingTeam and
    // OffscreenOpponents.
    const TeamBase* active = CombatEffectResolver::ActiveTeam();
    if (IsKnockedOut() || !InCurrentTeam || !active) return false;
    const CombatantBase* front = CombatEffectResolver::ActiveCombatant();
    const bool is_ours = Team == active, is_opponent = front && front->Opponent == this;
    switch (scope) {
        case ModifierScope::Self:
            return front == this;
        case ModifierScope::Team:
            return is_ours;
        case ModifierScope::OffscreenTeam:
            return is_ours && front != this;
        case ModifierScope::Opponent:
            return is_opponent;
        case ModifierScope::OpposingTeam:
            return !is_ours;
        case ModifierScope::OffscreenOpponents:
            return !is_ours && !is_opponent;
        default:
            return false;
    }
}

bool TagTeamCombatant::CheckReapplicationConditions() {
    // The scope isn't tested again, so a modifier can keep working after its bearer has left the
    // field or the other team has become active.
    return !IsKnockedOut() && InCurrentTeam;
}

void TagTeamCombatant::ModifierAdded(ICombatModifierBase& modifier) {
    if (!modifier.ApplicationFX().empty() && !CombatVisualFXSystem::IsNull())
        Start(CombatVisualFXSystem::Instance()->PlayBattleEffectCoroutine(modifier.ApplicationFX(), "start",
                                                                          Orientation(), {}, 2, true));
    PlayBattleSound(modifier.ApplicationSoundFX());
    // The icon and the sign have a method of their own, because ModifierDepleted must restore them
    // without repeating the effect and the sound.
    LifetimeModifierApplied(modifier);
}

void TagTeamCombatant::InstantModifierApplied(ICombatModifierBase& modifier) {
    if (modifier.InstanceEnumType == ModifierType::OrbAttack) ++BlockModifiersCollected;
    // A cleanse spares modifiers that last the whole battle, but their icon may still show another one that has ended.
    if (modifier.InstanceEnumType == ModifierType::Cleanse && ModifierIconControl)
        ModifierIconControl->UpdateFromCombatant(this);
}

void TagTeamCombatant::LifetimeModifierApplied(ICombatModifierBase& modifier) {
    if (TagTab && TagTab->IconControl) TagTab->IconControl->ActivateIcon(modifier);
    // The sign appears as soon as the modifier is applied, before ShowDaze looks at the flags at
    // the start of a turn.
    if (!Dazed || !IsDazing(&modifier)) return;
    Dazed->SetActive(true);
    Dazed->SetSiblingIndex(std::numeric_limits<int>::max());  // in front of the model
}

// Whether a creature is dazed is decided when its turn begins. After the turn, the sign stays as long as a modifier can
// daze it again.
void TagTeamCombatant::ShowDaze(bool turn_begins) {
    const auto can_be_again = [this] {
        return std::ranges::any_of(CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(this), IsDazing);
    };
    const bool was_shown = Dazed && Dazed->ActiveSelf();
    // After a turn the sign can only stay or vanish. One that was hidden isn't brought back here,
    // even if a dazing modifier remains.
    SetShown(Dazed, turn_begins ? IsStunned || IsConfused || IsFeared : was_shown && can_be_again());
}

void TagTeamCombatant::ModifierDepleted(ModifierType type) {
    // Icons are switched off by type, although a second modifier of the same type may still be
    // running. The loop at the end turns the icon on again for it: if one of two stuns ends, the
    // other one restores both the icon and the sign. The loop must therefore come after these
    // calls and ShowDaze.
    if (TagTab && TagTab->IconControl) TagTab->IconControl->DeactivateIcon(type);
    if (ModifierIconControl) ModifierIconControl->DeactivateIcon(type);
    ShowDaze(false);
    for (ICombatModifierBase* other : CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(this))
        if (other->InstanceEnumType == type) LifetimeModifierApplied(*other);
}

}  // namespace game
