/*
 * Holds what modifiers of all kinds share: values by level, conditions, chance, lifetime, and the
 * choice of pictures and sounds. The constructor copies these from the table record; the creator
 * then sets the level and strength and calls CacheRecipient(). SetActiveBasedOnMatches() must run
 * before a modifier is applied, because both apply methods do nothing while it is inactive. They
 * leave the actual change to the Internal methods and note in `has_acted_` whether it happened,
 * which later decides if there is anything to undo.
 */
#include "combat/effects/combat_modifier.h"

#include <algorithm>

#include "combat/effects/modifier_match.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "content/types/sound_event.h"
#include "engine/base/random.h"

namespace game {
namespace {

// A name that can't be parsed gives the fallback.
SoundEvent Sound(const std::string& name, SoundEvent fallback = SoundEvent::Invalid) {
    return engine::ParseEnum(name, fallback);
}

// A chance of 100 passes with every draw.
bool Happens(int chance) {
    return chance >= engine::RandomInt(0, 100);
}

}  // namespace

ICombatModifierBase::ICombatModifierBase(const CombatModifierInstanceData& record)
    : ValueType(record.ValueType),
      FlyingNumber(record.FlyingNumberType),
      FXVerticalOrientation(engine::ParseEnum(record.FXVerticalOrientation, ModifierFXVerticalOrientation::Bottom)),
      ApplicationFXOverride(record.ApplicationFXOverride),
      ApplicationSoundFXOverride(Sound(record.ApplicationSoundFXOverride)),
      levels_(record.Levels) {
    // Entry() needs at least one level, so a record without any gets a default one.
    if (levels_.empty()) levels_.emplace_back();
    CurrentLifetime = Lifetime();
    if (const CombatModifiersDataTableEntry* kind = record.BaseData) {
        InstanceEnumType = kind->Type;
        StackType = kind->StackType;
        LifetimePhase = kind->Phase;
        InstantApplicationFX = kind->InstantApplicationFX;
        InstantApplicationSoundFX = Sound(kind->InstantApplicationSoundFX);
        // Without a negative sound of its own, a kind uses the normal one, which must therefore be
        // set first.
        InstantApplicationSoundFXNegative = Sound(kind->InstantApplicationSoundFXNegative, InstantApplicationSoundFX);
        LifetimeApplicationFX = kind->LifetimeApplicationFX;
        LifetimeApplicationSoundFX = Sound(kind->LifetimeApplicationSoundFX);
        LifetimeApplicationSoundFXNegative =
            Sound(kind->LifetimeApplicationSoundFXNegative, LifetimeApplicationSoundFX);
    }
    // Comes after the kind's fields, because MakeMatch() receives this modifier. Conditions for
    // which it returns null are left out and don't block anything.
    for (const CombatModifierMatchData& match : record.Matches)
        if (auto condition = MakeMatch(*this, match)) matches_.push_back(std::move(condition));
}

ICombatModifierBase::~ICombatModifierBase() = default;

// Levels outside the table use the nearest entry: with three entries, level 7 reads the last one
// and level -2 the first.
size_t ICombatModifierBase::Entry() const {
    return size_t(std::clamp(Level, 0, int(levels_.size()) - 1));
}

// A percentage of 50 with a ValueModifier of 1.5 gives 75, returned as 0.75.
float ICombatModifierBase::Value() const {
    const float value = levels_[Entry()].Value * ValueModifier;
    return ValueType == ModifierValueType::Percentage ? float(double(value) * 0.01) : value;
}

float ICombatModifierBase::UnderlyingValue() const {
    return levels_[Entry()].Value;
}

// Takes the table's unit, so 50 for 50%. It changes this modifier's own copy, and just the entry
// of its present level.
void ICombatModifierBase::SetUnderlyingValue(float value) {
    levels_[Entry()].Value = value;
}

int ICombatModifierBase::Chance() const {
    return levels_[Entry()].ApplicationChance;
}

const std::string& ICombatModifierBase::StringValue() const {
    return levels_[Entry()].StringValue;
}

int ICombatModifierBase::Lifetime() const {
    return levels_[Entry()].Lifetime;
}

// Doesn't touch CurrentLifetime, which counts the turns that are left.
void ICombatModifierBase::SetLifetime(int turns) {
    levels_[Entry()].Lifetime = turns;
}

// The listed kinds harm with a positive value as well. For others the sign decides: an Attack of
// -0.2 is harmful, one of 0.2 isn't.
bool ICombatModifierBase::IsHarmful() const {
    switch (InstanceEnumType) {
        case ModifierType::Damage:
        case ModifierType::PureDamage:
        case ModifierType::AttackBasedDamage:
        case ModifierType::Stun:
        case ModifierType::Confuse:
        case ModifierType::Fear:
            return true;
        default:
            return Value() < 0;
    }
}

bool ICombatModifierBase::EndsWithThisTurn() const {
    switch (InstanceEnumType) {
        case ModifierType::Attack:
        case ModifierType::Ability:
        case ModifierType::Accuracy:
        case ModifierType::Stun:
        case ModifierType::Confuse:
        case ModifierType::Fear:
            // The last turn is already counted down to 0 while the modifier still holds. One that
            // failed its chance has nothing to end.
            return CurrentLifetime == 0 && IsActive && has_acted_;
        default:
            return false;
    }
}

const std::string& ICombatModifierBase::ApplicationFX() const {
    if (!ApplicationFXOverride.empty()) return ApplicationFXOverride;
    return HasLifetime() ? LifetimeApplicationFX : InstantApplicationFX;
}

SoundEvent ICombatModifierBase::ApplicationSoundFX() const {
    if (ApplicationSoundFXOverride != SoundEvent::Invalid) return ApplicationSoundFXOverride;
    // A value of 0 gets the normal sound.
    if (Value() >= 0) return HasLifetime() ? LifetimeApplicationSoundFX : InstantApplicationSoundFX;
    return HasLifetime() ? LifetimeApplicationSoundFXNegative : InstantApplicationSoundFXNegative;
}

void ICombatModifierBase::CacheRecipient(IComModifierRecipientBase* recipient) {
    // Set before the conditions are told, since their call doesn't pass the recipient.
    recipient_ = recipient;
    for (const auto& match : matches_) match->CacheRecipient();
}

void ICombatModifierBase::SetActiveBasedOnMatches() {
    // Without conditions, the modifier is active.
    IsActive = std::ranges::all_of(matches_, [](const auto& match) { return match->ModifierMatchPassed(); });
    if (!IsActive) return;
    const auto rune = std::ranges::find_if(
        matches_, [](const auto& match) { return match->ModifierMatchType == ModifierMatchType::Rune; });
    if (rune == matches_.end()) return;
    // The cast relies on the type found above. A power rune may replace the flying number; Invalid
    // keeps the one from the record.
    const FlyingNumberType number = static_cast<const ModifierMatchRune&>(**rune).CheckForPowerRune();
    if (number != FlyingNumberType::Invalid) FlyingNumber = number;
}

void ICombatModifierBase::ApplyInsantModifier() {
    // The turn counts even if the modifier is inactive or fails its chance: 2 becomes 1 either
    // way.
    if (!IsPersistent()) --CurrentLifetime;
    has_acted_ = recipient_ && IsActive && Happens(Chance());
    if (!has_acted_) return;
    ApplyModifierInternal();
    // Checked again, because the change itself may have removed the recipient.
    if (recipient_) recipient_->InstantModifierApplied(*this);
}

// Unlike ApplyInsantModifier(), this leaves CurrentLifetime alone and also asks the recipient.
// Each call overwrites `has_acted_`, so a failed chance clears an earlier success.
void ICombatModifierBase::ApplyLifetimeModifier() {
    has_acted_ = recipient_ && IsActive && recipient_->CheckReapplicationConditions() && Happens(Chance());
    if (!has_acted_) return;
    ReapplyModifierInternal();
    if (recipient_) recipient_->LifetimeModifierApplied(*this);
}

void ICombatModifierBase::ForceRemoveModifier() {
    // Undoes the change only if the latest attempt to apply it succeeded.
    if (recipient_ && IsActive && has_acted_) ForceRemoveModifierInternal();
}

}  // namespace game
