// How a creature acts in a fight: its attack, whose blows land at events of its animation, and its other animations.

#include <algorithm>

#include "battle/battle_sound.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/system/combat_system_base.h"
#include "combat/team/tag_team_combatant.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_data.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

// Playback speeds. Animations that the player sees very often are played faster: big hits, the way back after a blow,
// switching, falling and cheering.
constexpr float kPaceOfBigHit = 1.3f, kPaceOfReturn = 1.6f, kPaceOfChange = 2.2f, kPaceOfFall = 1.45f,
                kPaceOfCheer = 1.2f;

// Whether the special acts on the opponent. The animation of every special triggers the opponent's reaction, but the
// opponent mustn't flinch at a heal.
bool ReachesOpponent(EffectType special) {
    const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(special);
    // One modifier aimed at the other side is enough, so a special that both heals and hurts makes
    // the opponent flinch. An effect without data counts as reaching it, but one with data and no
    // modifiers doesn't.
    return !effect || std::ranges::any_of(effect->Modifiers, [](const CombatModifierInstanceData& modifier) {
        return modifier.ScopeType == ModifierScope::Opponent || modifier.ScopeType == ModifierScope::OpposingTeam;
    });
}

}  // namespace

// ---- The attack ----

void TagTeamCombatant::PerformAttack() {
    Start(AttackCoroutine());
}

// Runs one attack, from the checks to the end of its animation. A normal attack only registers its
// damage on the opponent here; the blows land in HandleSkeletonEvent, when the animation triggers
// its events. A confused creature is the exception, as it hits itself at once without an
// animation.
engine::Routine TagTeamCombatant::AttackCoroutine() {
    const bool is_down = IsKnockedOut();
    // If it is both stunned and feared, the number for stunned is shown. Fear itself doesn't end
    // the attack here; that depends on CanAttack.
    if (!is_down && (IsStunned || IsFeared))
        ShowNumber(*this, IsStunned ? FlyingNumberType::Stunned : FlyingNumberType::Feared, 0);
    if (is_down || IsStunned || !CanAttack || !Opponent || Opponent->IsKnockedOut()) {
        CallOffSpecial();
        co_return;
    }

    AudioObject* sound = SoundData ? SoundData->AttackRegular : nullptr;
    std::string animation = Animations().AttackAnimation;
    if (SpecialActivated) {
        SpecialActivated = false;
        // The charge is spent only after the checks above, so a special that is called off can be
        // used later.
        SetCurrentSpecial(0);
        animation = Animations().SpecialAttackAnimation;
        sound = SoundData ? SoundData->AttackSpecial : nullptr;
        co_await PrepareForSpecial();
    } else {
        // Must come before CalculateFinalAttack, because a critical hit adds to the attack.
        RollClassAbility();
        if (IsBigHit()) {
            animation = Animations().CriticalAttackAnimation;
            sound = SoundData ? SoundData->AttackCritical : nullptr;
            PlayBattleSound(SoundEvent::BighitActivate);
        }
        if (IsConfused) {
            RegisterHitDamage(CalculateFinalAttack());
            HealDamage = CritDamageApplied = false;  // it hits itself, but these flags are for hits on the opponent
            TakeHit(this, 1, FlyingNumberType::Confused);
            co_return;
        }
        // Stays attached for one blow at most: HandleOpponentHit removes itself at the first hit,
        // and Strike removes it after a miss.
        Opponent->CombatantHitEvent.Add(this, &TagTeamCombatant::HandleOpponentHit);
        Opponent->RegisterHitDamage(CalculateFinalAttack());
    }
    ZXAudioManager::PlayMonsterSound(sound, PlayerTeam);
    // Reset before the animation starts, since its events count the blows.
    blows_landed_ = 0;
    if (Team) Team->GetObject()->SetSiblingIndex(INT_MAX);  // in front of the opponent
    if (MonsterSkeleton && MonsterSkeleton->Has(animation))
        co_await PlayAndWaitForAnimation(animation, true,
                                         animation == Animations().CriticalAttackAnimation ? kPaceOfBigHit : 1);
    else
        ActWithoutPicture(animation);
}

// Cancels the special, which stays charged, and brings back the UI that was hidden for it.
void TagTeamCombatant::CallOffSpecial() {
    if (!SpecialActivated) return;
    SpecialActivated = false;
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->ShowUIAfterSpecial();
}

// Asked when the animation is chosen and again as blows land, so BlockModifiersCollected has to
// keep its value until the attack is over. True also implies that the combat system exists, which
// Strike relies on.
bool TagTeamCombatant::IsBigHit() const {
    return !CombatSystemBase::IsNull() &&
           BlockModifiersCollected >= CombatSystemBase::Instance()->BlockModifiersForBigHit;
}

void TagTeamCombatant::RollClassAbility() {
    const MonsterClass kind = Class();
    if (kind != MonsterClass::Healer && kind != MonsterClass::DPS) return;
    // With an ability of 0.25, about one roll in four succeeds; from 1 upwards, all do.
    const bool succeeds = engine::RandomFloat(0, 1) <= CalculateFinalAbility();
    (kind == MonsterClass::Healer ? HealDamage : CritDamageApplied) = succeeds;
    // A Healer has nothing more to do here: its flag is used when the first blow hits.
    if (kind == MonsterClass::Healer || !succeeds) return;
    // A setting of 50 is passed on as 0.5.
    AddAttackPercentage(Global::GConfig->CritAbilityPercentage * 0.01f);
    // Opponents get the stronger attack too, but only the player's critical hits count as a board
    // event and play this sound.
    if (CombatSystemBase::IsNull() || !PlayerTeam) return;
    CombatSystemBase::Instance()->AddBoardEvent(BoardEvent::CriticalHit, 1);
    PlayBattleSound(SoundEvent::CriticalActivate);
}

// Replaces a missing animation, as in a battle without graphics: triggers its events immediately.
void TagTeamCombatant::ActWithoutPicture(const std::string& animation) {
    if (animation != Animations().SpecialAttackAnimation) return HandleSkeletonEvent({.text = animation});
    HandleSkeletonEvent({.call = "action", .text = "special"});
    HandleSkeletonEvent({.call = "action", .text = "special_react"});
    // With an animation, the end of the background effect does this instead.
    ReturnFromSpecial();
}

void TagTeamCombatant::HandleSkeletonEvent(engine::ClipEvent event) {
    if (event.call.find("fx_") != std::string::npos) {
        // A number other than 0 places the effect at the opponent, or at this creature if there is
        // none.
        const CombatantBase* target = event.number != 0 && Opponent ? Opponent.Get() : this;
        if (!CombatVisualFXSystem::IsNull())
            CombatVisualFXSystem::Instance()->PlayBattleEffect(event.call, event.text, target->Orientation(), {},
                                                               event.value, true, false);
        // Independent of the effects system, so that the fight is shown again even if no effect
        // could be played.
        if (event.call.find("fx_special_bg") != std::string::npos && event.text == "end") ReturnFromSpecial();
    } else if (event.text == Animations().AttackAnimation || event.text == Animations().CriticalAttackAnimation) {
        if (Opponent && !Opponent->IsKnockedOut()) Strike(event);
        // `event.number` is the number of blows in the whole attack.
        const bool is_last = ++blows_landed_ >= event.number;
        // Strike may have raised the count already. If the opponent falls at the first of 3 blows,
        // Strike lands the other two and raises the count from 0 to 2; the increment above makes
        // it 3, so the rest of the animation is skipped. If another animation has taken over
        // meanwhile, it is left alone.
        if (is_last && MonsterSkeleton && MonsterSkeleton->Playing() == event.text) {
            MonsterSkeleton->SkipPast(event.text);
            // PlayAndWaitForAnimation sets the speed back to 1 afterwards, unless a later
            // animation has begun.
            MonsterSkeleton->speed = kPaceOfReturn;
        }
    } else if (event.call == "action" && event.text == "special") {
        const int strength = MonsterUpgradeDataTable::Instance()->GetSpecialStrength(*MonsterData);
        // The special takes effect at this moment of its animation, not when the attack begins.
        CombatEffectResolver::Instance()->AddCombatEffect(MonsterData->SpecialCombatEffect, strength, 1, -1);
        OnCombatantSpecialAction();
        if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->OnSpecialAction();
    } else if (event.call == "action" && event.text == "special_react") {
        // Plays only the sound and animation of a hit. It runs on the opponent and isn't waited
        // for, so this creature's animation continues.
        if (Opponent && ReachesOpponent(MonsterData->SpecialCombatEffect))
            Opponent->Start(Opponent->TakeDamageCoroutine());
    }
}

void TagTeamCombatant::Strike(const engine::ClipEvent& blow) {
    // Accuracy is a percentage, rolled anew for each blow event: at 90, about one in ten misses,
    // and at 100 none does.
    if (engine::RandomFloat(0, 100) > Accuracy) {
        PlayBattleSound(SoundEvent::HitMiss);
        ShowNumber(*Opponent, FlyingNumberType::Miss, 0);
        // Together with the reset of HealDamage, this keeps a later blow of the same attack from
        // healing after the first has missed.
        Opponent->CombatantHitEvent.Remove(this, &TagTeamCombatant::HandleOpponentHit);
        HealDamage = false;
        return;
    }
    // Comes after the roll, so a miss doesn't trigger the effects that apply on a hit.
    CombatEffectResolver::Instance()->ExecuteLifetimePhaseReapplication(this, ModifierLifetimePhase::OnHit);
    FlyingNumberType type = FlyingNumberType::Basic;
    // Critical takes precedence: if the attack is also a big hit, the sound and effects of a big
    // hit are left out.
    if (CritDamageApplied) {
        type = FlyingNumberType::Critical;
    } else if (IsBigHit()) {
        type = FlyingNumberType::BigHit;
        PlayBattleSound(SoundEvent::BighitImpact);
        CombatSystemBase::Instance()->PlayBigHitEffects();
    }
    // An event with the number 0 stands for an attack of a single blow.
    const int blows = std::max(blow.number, 1);
    if (Opponent) Opponent->TakeHit(this, blows, type);
    // Once the opponent has fallen, land the rest of the attack at once. Otherwise the animation would go on hitting a
    // creature on the ground.
    for (; Opponent && Opponent->IsKnockedOut() && blows_landed_ + 1 < blows; ++blows_landed_)
        Opponent->TakeHit(this, blows, type);
    // Cleared after the first blow that hits, so the blows of later events are shown as big hits
    // or basic ones. Those landed by the loop above still count as critical.
    CritDamageApplied = false;
}

// If the ability of a Healer works, the first blow of its attack heals the whole team, unless that blow misses.
void TagTeamCombatant::HandleOpponentHit(CombatantBase*, int hitAmount, ElementType) {
    if (!Opponent) return;
    // Done before the healing check, because the handler is added for creatures of every class and
    // would otherwise pile up with each attack.
    Opponent->CombatantHitEvent.Remove(this, &TagTeamCombatant::HandleOpponentHit);
    if (!HealDamage) return;
    // Based on this one blow, not on the whole attack, and rounded down: 30 percent of a hit of 55
    // is 16.5, so each member gets 16.
    const int healing = engine::FloorToInt(Global::GConfig->HealAbilityPercentage * 0.01f * float(hitAmount));
    if (Team)
        for (const engine::Ref<CombatantBase>& member : Team->Combatants) {
            // Healing must not raise a member that has fallen or is falling. Waiting members are
            // healed as well as the fighter.
            if (!member || member->IsGoingKO || member->IsKnockedOut()) continue;
            member->SetCurrentHealth(member->CurrentHealth() + healing);
            PlayBattleSound(SoundEvent::HealthDrain);
        }
    HealDamage = false;
}

engine::Routine TagTeamCombatant::PrepareForSpecial() {
    // No resting animation is queued, because the special follows directly.
    PlayAnimation("gather", false, false, false);
    co_await CombatSystemBase::Instance()->PrepareForSpecial(SpecialType::Monster);
    // ReturnFromSpecial has to follow at the end of the special, or the opponent would stay
    // invisible.
    if (auto* opponent = dynamic_cast<TagTeamCombatant*>(Opponent.Get())) opponent->ShowModel(false);
}

void TagTeamCombatant::ReturnFromSpecial() {
    CombatSystemBase::Instance()->ReturnFromSpecial();
    if (auto* opponent = dynamic_cast<TagTeamCombatant*>(Opponent.Get())) opponent->ShowModel(true);
}

// ---- Animations ----

const CombatAnimationData& TagTeamCombatant::Animations() const {
    // Shared by all creatures without animation data of their own. It is static because the method
    // returns a reference.
    static const CombatAnimationData usual;
    return AnimationData ? *AnimationData : usual;
}

std::string TagTeamCombatant::RestingAnimation(int health) const {
    // The limit itself counts as wounded: with a maximum of 250, a creature rests wounded at 50
    // and idle at 51.
    return float(health) <= 0.2f * float(HealthMax()) ? Animations().WoundedAnimation : Animations().IdleAnimation;
}

// Makes the model transparent, not inactive, because a hidden creature continues to act.
void TagTeamCombatant::ShowModel(bool shown) {
    if (Renderer) Renderer->SetAlpha(shown);
}

void TagTeamCombatant::PlayAnimation(std::string animationName, bool loop, bool waitForCurrentToFinish,
                                     bool returnToIdle) {
    // A missing animation changes nothing: the current one goes on at its own speed.
    if (!MonsterSkeleton || !MonsterSkeleton->Has(animationName)) return;
    MonsterSkeleton->speed = 1;
    // Tells a PlayAndWaitForAnimation that is still waiting that its animation is no longer the
    // latest, so it won't touch the speed.
    ++animations_;
    if (waitForCurrentToFinish)
        MonsterSkeleton->Queue(animationName, loop);
    else
        MonsterSkeleton->Set(animationName, loop);
    // A looping animation has no end after which the creature could rest, so nothing is queued
    // behind it.
    if (!loop && returnToIdle) MonsterSkeleton->Queue(RestingAnimation(CurrentHealth()), true);
}

engine::Routine TagTeamCombatant::PlayAndWaitForAnimation(std::string animationName, bool returnToIdle, float pace) {
    if (!MonsterSkeleton || !MonsterSkeleton->Has(animationName)) co_return;
    MonsterSkeleton->speed = pace;
    // Identifies this animation after the wait. If a hit has number 5 and a fall starts as number
    // 6 at speed 1.45, the end of the wait for 5 leaves that speed alone.
    const int number = ++animations_;
    const engine::Async<void> played = MonsterSkeleton->Set(animationName);
    // Chosen by PendingNewHealth, not by the current health. HandleSkeletonStartEvent checks the
    // choice again when the resting animation starts.
    if (returnToIdle) MonsterSkeleton->Queue(RestingAnimation(PendingNewHealth), true);
    co_await played;
    if (MonsterSkeleton && number == animations_) MonsterSkeleton->speed = 1;  // later animations set their own speed
}

void TagTeamCombatant::HandleSkeletonStartEvent(std::string animation) {
    const bool is_idle = animation == Animations().IdleAnimation;
    // The resting animation was queued when the action began. Since then, the creature may have been healed.
    const std::string rest = RestingAnimation(CurrentHealth());
    const bool rests = is_idle || animation == Animations().WoundedAnimation;
    // The correction can't repeat itself, because the animation it sets is the one that fits the
    // health. A fallen creature is left out, so that it doesn't get up to rest.
    if (rests && rest != animation && !IsKnockedOut() && MonsterSkeleton->Has(rest)) {
        MonsterSkeleton->Set(rest, true);
        return;
    }
    if (!PlusMode) return;
    // Plus mode shows only during the idle animation: an attack, a hit or the wounded rest turns
    // it off.
    PlusMode->EnablePlusMode(is_idle);
    PlusMode->EnablePlusParticles(is_idle);
}

// ---- Coming, going, falling ----

void TagTeamCombatant::EnterCombat() {
    Start(EnterCombatCoroutine());
}
void TagTeamCombatant::ExitCombat() {
    Start(ExitCombatCoroutine());
}
void TagTeamCombatant::Victorious() {
    Start(VictoriousLoopCoroutine());
}

engine::Routine TagTeamCombatant::EnterCombatCoroutine() {
    if (ShieldBar && ShieldBar->Background) ShieldBar->Background->GetObject()->SetActive(CurrentShield() > 0);
    // Needed for members that were hidden while they waited for their round, and has to come
    // before the animation.
    ShowModel(true);
    co_await PlayAndWaitForAnimation(Animations().EnterComabtAnimation, true, kPaceOfChange);
}

engine::Routine TagTeamCombatant::ExitCombatCoroutine() {
    if (IsKnockedOut()) co_return;  // a fallen creature has already faded out
    // Nothing is queued behind the exit, as the creature is not supposed to rest on the field.
    co_await PlayAndWaitForAnimation(Animations().ExitComabtAnimation, false, kPaceOfChange);
    co_await engine::NextFrame();
}

engine::Routine TagTeamCombatant::TakeDamageCoroutine() {
    // A waiting member doesn't flinch, and a hit doesn't interrupt a fall that has begun.
    if (!InBattle || IsGoingKO) co_return;
    if (SoundData) ZXAudioManager::PlayMonsterHitSound(SoundData->Hit(), PlayerTeam);
    co_await PlayAndWaitForAnimation(Animations().HitAnimation, true);
}

// The sounds play at once, but the fall waits for the end of an attack by its own team, such as
// one in which a confused creature has struck itself down. No resting animation follows, so the
// creature stays down.
engine::Routine TagTeamCombatant::KOCoroutine() {
    if (SoundData) ZXAudioManager::PlayMonsterSound(SoundData->GoingKO, PlayerTeam);
    PlayBattleSound(SoundEvent::GoingKO);
    while (Team && Team->AttackRoutine) co_await engine::NextFrame();
    co_await PlayAndWaitForAnimation(Animations().GoingKOAnimation, false, kPaceOfFall);
    // From here on, GetActiveCombatantCount leaves it out.
    IsGoingKO = false;
}

engine::Routine TagTeamCombatant::GoVictorious() {
    IsGoingVictorious = true;
    if (SoundData) ZXAudioManager::PlayMonsterSound(SoundData->GoingVictorious, PlayerTeam);
    co_await PlayAndWaitForAnimation(Animations().GoingVictoriousAnimation, false, kPaceOfCheer);
    // The flag covers only this first cheer, not the victory animation that the callers play next.
    IsGoingVictorious = false;
}

// Plays the victory animation once and then rests, while VictoriousLoopCoroutine repeats it.
engine::Routine TagTeamCombatant::VictoriousCoroutine() {
    if (!InBattle) co_return;
    co_await GoVictorious();
    co_await PlayAndWaitForAnimation(Animations().VictoriousAnimation, true);
}

engine::Routine TagTeamCombatant::VictoriousLoopCoroutine() {
    if (!InBattle) co_return;
    co_await GoVictorious();
    // Doesn't wait, so the routine ends here while the animation keeps looping.
    PlayAnimation(Animations().VictoriousAnimation, true, false, false);
}

}  // namespace game
