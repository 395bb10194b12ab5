// The kinds of challenges that a battle can set.

#include <algorithm>

#include "battle/battle_challenge.h"
#include "combat/effects/combat_effect.h"
#include "combat/system/combat_system_base.h"
#include "combat/team/combatant_base.h"
#include "content/tables/challenges_data_table.h"

namespace game {
namespace {

// ---- Damage ----

class HitChallenge : public BattleChallengeBase {
public:
    using BattleChallengeBase::BattleChallengeBase;

    // Detaches first: otherwise, a second call for the same creature would make its hits count twice.
    void AttachToCombatant(CombatantBase* combatant) override {
        DetachFromCombatant(combatant);
        combatant->CombatantHitEvent.Add(this, &HitChallenge::OnHit);
    }
    void DetachFromCombatant(CombatantBase* combatant) override {
        combatant->CombatantHitEvent.Remove(this, &HitChallenge::OnHit);
    }

private:
    // The base class registers its own OnHit, and the virtual call leads to the version of the
    // kind. Attaching and detaching therefore work unchanged for each subclass.
    virtual void OnHit(CombatantBase* combatant, int damage, ElementType element) = 0;
};

// Met by a single heavy attack. The hits of one attack are added up, as in the number on the screen.
class DamageChallenge final : public HitChallenge {
    using HitChallenge::HitChallenge;
    void OnHit(CombatantBase* combatant, int damage, ElementType) override {
        // The attack's sum may be behind or ahead of this hit, so the larger one counts. With 500
        // required, a hit of 250 is enough if the attack's sum stands at 550.
        const int blow = std::max(damage, combatant->DamageOfAttack);
        // The combatant is the one that was hit, so damage to the player's own team is ignored.
        if (combatant->PlayerTeam || blow < RequiredValue) return;
        AchievedValue = blow;
        IsComplete = true;
    }
};

// Met by the total damage to the enemies.
class BattleDamageChallenge final : public HitChallenge {
    using HitChallenge::HitChallenge;
    void OnHit(CombatantBase* combatant, int damage, ElementType) override {
        // The sum stops growing once the goal is met: with 1000 required, hits of 600 and 500
        // leave it at 1100.
        if (IsComplete || combatant->PlayerTeam) return;
        AchievedValue += damage;
        CompleteWhenAchieved();
    }
};

// Fails at the first hit on the player's team, even one with no damage, because the amount isn't
// looked at. A revival only resets the count, so it doesn't undo the failure.
class NoDamageChallenge final : public HitChallenge {
public:
    explicit NoDamageChallenge(const ChallengeTableEntry& entry) : HitChallenge(entry) { StartsComplete = true; }

private:
    void OnHit(CombatantBase* combatant, int, ElementType) override {
        if (combatant->PlayerTeam) IsComplete = false;
    }
};

// ---- Defeated creatures ----

class DeathChallenge : public BattleChallengeBase {
public:
    explicit DeathChallenge(const ChallengeTableEntry& entry) : BattleChallengeBase(entry) { StartsComplete = true; }

    void AttachToCombatant(CombatantBase* combatant) override {
        // Registering a creature twice would count its defeat twice, which could use up the
        // allowance of MedalChallenge too early.
        DetachFromCombatant(combatant);
        combatant->CombatantDeathEvent.Add(this, &DeathChallenge::OnDeath);
    }
    void DetachFromCombatant(CombatantBase* combatant) override {
        combatant->CombatantDeathEvent.Remove(this, &DeathChallenge::OnDeath);
    }

private:
    virtual void OnPlayersDeath() = 0;
    void OnDeath(CombatantBase* combatant) {
        if (combatant->PlayerTeam) OnPlayersDeath();
    }
};

// A defeat stays a failure even if the team is revived, since ReviveReset isn't overridden here.
class NoKOChallenge final : public DeathChallenge {
    using DeathChallenge::DeathChallenge;
    void OnPlayersDeath() override { IsComplete = false; }
    // The final count can only take success away, never restore it. It also catches fallen
    // creatures for which no event arrived.
    void JudgeVictory(int fallen) override { IsComplete = IsComplete && fallen == 0; }
};

// Up to RequiredValue of the player's creatures may be defeated. After a revival the count starts again.
class MedalChallenge final : public DeathChallenge {
    using DeathChallenge::DeathChallenge;
    // With a RequiredValue of 2, the first two defeats keep the challenge met, and the third one
    // fails it.
    void OnPlayersDeath() override { IsComplete = ++AchievedValue <= RequiredValue; }
    // Checks the creatures that are down at the end too, as the running count starts at zero again
    // after a revival.
    void JudgeVictory(int fallen) override { IsComplete = IsComplete && fallen <= RequiredValue; }
    void ReviveReset() override {
        Reset();
        // Needed because Reset clears only the count: a team that had lost too many creatures gets
        // a new chance.
        IsComplete = true;
    }
};

// ---- Collected blocks ----

class OrbsChallenge : public BattleChallengeBase {
public:
    using BattleChallengeBase::BattleChallengeBase;

    // Listens to the effects of the player's side as a whole, so these challenges don't need to be
    // attached to creatures.
    void Initiliase() override {
        CombatSystemBase::Instance()->PlayerCombatEffectAddedEvent.Add(this, &OrbsChallenge::OnEffect);
    }

private:
    void OnEffect(CombatSystemBase*, const CombatEffectEventArgs& args) {
        // Each matching effect counts as one, whatever its strength. With 20 required, the
        // twentieth completes the challenge.
        if (Counts(*args.Effect)) ++AchievedValue;
        CompleteWhenAchieved();
    }
    // By default blocks of all elements count. Their effects are the first ones in EffectType, up to Orb_All.
    virtual bool Counts(const CombatEffectBase& effect) const { return effect.Effect <= EffectType::Orb_All; }
};

template <EffectType orb>
class OrbsOfElementChallenge final : public OrbsChallenge {
    using OrbsChallenge::OrbsChallenge;
    // Needs an exact match, so Orb_All counts for the general challenge but not for one of a
    // single element.
    bool Counts(const CombatEffectBase& effect) const override { return effect.Effect == orb; }
};
using DarkOrbsChallenge = OrbsOfElementChallenge<EffectType::Orb_Dark>;
using LightOrbsChallenge = OrbsOfElementChallenge<EffectType::Orb_Light>;
using FireOrbsChallenge = OrbsOfElementChallenge<EffectType::Orb_Fire>;
using WaterOrbsChallenge = OrbsOfElementChallenge<EffectType::Orb_Water>;
using EarthOrbsChallenge = OrbsOfElementChallenge<EffectType::Orb_Earth>;

// ---- The elements of the team, and the victory itself ----

template <ElementType element>
class TeamOfElementChallenge final : public BattleChallengeBase {
public:
    using BattleChallengeBase::BattleChallengeBase;

    // Counts the team while its creatures are being attached, so no event is needed. If three fire
    // creatures are required, the third one completes the challenge. Enemies pass through here too
    // but don't change the count.
    void AttachToCombatant(CombatantBase* combatant) override {
        if (combatant->PlayerTeam && combatant->CombatantElement == element) ++AchievedValue;
        CompleteWhenAchieved();
    }
};
using DarkTeamChallenge = TeamOfElementChallenge<ElementType::Dark>;
using LightTeamChallenge = TeamOfElementChallenge<ElementType::Light>;
using FireTeamChallenge = TeamOfElementChallenge<ElementType::Fire>;
using WaterTeamChallenge = TeamOfElementChallenge<ElementType::Water>;
using EarthTeamChallenge = TeamOfElementChallenge<ElementType::Earth>;

// Met by any victory.
class WinBattleChallenge final : public BattleChallengeBase {
public:
    // No handler here clears the result, so it stays met for the whole battle.
    explicit WinBattleChallenge(const ChallengeTableEntry& entry) : BattleChallengeBase(entry) {
        StartsComplete = true;
    }
};

// A constructor's address can't be taken. This gives each kind a plain function with the same
// signature, so that they fit into one table.
template <class T>
std::unique_ptr<BattleChallengeBase> MakeOne(const ChallengeTableEntry& entry) {
    return std::make_unique<T>(entry);
}

}  // namespace

// Creates the kind that the entry names. The value of the ChallengeType is the index into the
// table, so a type that is added or moved in the enum needs the same change here, and the table
// must cover every value.
std::unique_ptr<BattleChallengeBase> BattleChallengeBase::Make(const ChallengeTableEntry& entry) {
    // In the order of ChallengeType; null: not implemented.
    constexpr std::unique_ptr<BattleChallengeBase> (*kKinds[])(const ChallengeTableEntry&) = {
        MakeOne<DamageChallenge>,
        MakeOne<BattleDamageChallenge>,
        MakeOne<OrbsChallenge>,
        MakeOne<DarkOrbsChallenge>,
        MakeOne<LightOrbsChallenge>,
        MakeOne<FireOrbsChallenge>,
        MakeOne<WaterOrbsChallenge>,
        MakeOne<EarthOrbsChallenge>,
        MakeOne<NoDamageChallenge>,
        MakeOne<NoKOChallenge>,
        MakeOne<WinBattleChallenge>,
        nullptr,
        nullptr,
        nullptr,
        MakeOne<DarkTeamChallenge>,
        MakeOne<LightTeamChallenge>,
        MakeOne<FireTeamChallenge>,
        MakeOne<WaterTeamChallenge>,
        MakeOne<EarthTeamChallenge>,
        MakeOne<MedalChallenge>,
        nullptr,
    };
    // Text that names no type becomes Invalid, so the entry at that index has to be null.
    const auto make = kKinds[size_t(engine::ParseEnum(entry.challenge_type, ChallengeType::Invalid))];
    return make ? make(entry) : nullptr;
}

}  // namespace game
