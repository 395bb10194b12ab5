#include "combat/effects/combat_modifier.h"

#include "combat/effects/modifier_match.h"
#include "combat/team/team_base.h"
#include "engine/base/not_built.h"

namespace game {

ICombatModifierBase::ICombatModifierBase(const CombatModifierInstanceData& record) {
    NOT_BUILT("battles");
}
ICombatModifierBase::~ICombatModifierBase() = default;

float ICombatModifierBase::Value() const {
    NOT_BUILT("battles");
    return {};
}

float ICombatModifierBase::UnderlyingValue() const {
    NOT_BUILT("battles");
    return {};
}

void ICombatModifierBase::SetUnderlyingValue(float value) {
    NOT_BUILT("battles");
}

int ICombatModifierBase::Chance() const {
    NOT_BUILT("battles");
    return {};
}

const std::string& ICombatModifierBase::StringValue() const {
    NOT_BUILT("battles");
    static const std::string none{};
    return none;
}

void ICombatModifierBase::SetLifetime(int turns) {
    NOT_BUILT("battles");
}

const std::string& ICombatModifierBase::ApplicationFX() const {
    NOT_BUILT("battles");
    static const std::string none{};
    return none;
}

SoundEvent ICombatModifierBase::ApplicationSoundFX() const {
    NOT_BUILT("battles");
    return {};
}

void ICombatModifierBase::CacheRecipient(IComModifierRecipientBase* recipient) {
    NOT_BUILT("battles");
}

void ICombatModifierBase::SetActiveBasedOnMatches() {
    NOT_BUILT("battles");
}

void ICombatModifierBase::ApplyInsantModifier() {
    NOT_BUILT("battles");
}

void ICombatModifierBase::ApplyLifetimeModifier() {
    NOT_BUILT("battles");
}

void ICombatModifierBase::ForceRemoveModifier() {
    NOT_BUILT("battles");
}

int ICombatModifierBase::Lifetime() const {
    NOT_BUILT("battles");
    return {};
}

}  // namespace game
