#pragma once
// A modifier in action: one thing that an effect does to one recipient, immediately or for some time.

#include <memory>
#include <vector>

#include "combat/effects/modifier_recipient.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/types/combat_words.h"
#include "engine/core/life.h"

namespace game {

class CombatModifierMatchBase;
class TeamBase;
enum class SoundEvent;

class ICombatModifierBase : public engine::RefTarget {
public:
    explicit ICombatModifierBase(const CombatModifierInstanceData& record);
    ~ICombatModifierBase() override;

    // ---- Kind and origin ----
    ModifierType InstanceEnumType = ModifierType::Invalid;
    ModifierValueType ValueType = ModifierValueType::Invalid;
    ModifierStackType StackType = ModifierStackType::Highest;
    ModifierLifetimePhase LifetimePhase = ModifierLifetimePhase::Invalid;
    ModifierScope ScopeType = ModifierScope::None;  // the scope that its recipient was found by
    FlyingNumberType FlyingNumber = FlyingNumberType::Basic;
    ModifierFXVerticalOrientation FXVerticalOrientation = ModifierFXVerticalOrientation::Bottom;
    engine::Ref<TeamBase> ActiveTeamOnCreation;  // the team that the effect came from

    // ---- Values and actions ----
    int Level = 0;
    float ValueModifier = 1;
    int CurrentLifetime = 0;  // the modifier ends after its phase has come this many times; -1: lasts the whole battle
    bool IsActive = true;
    float Value() const;            // for its level, times ValueModifier; a percentage as a fraction
    float UnderlyingValue() const;  // for its level, as in the table
    void SetUnderlyingValue(float value);
    int Chance() const;
    const std::string& StringValue() const;
    int Lifetime() const;
    void SetLifetime(int turns);
    bool IsPersistent() const { return Lifetime() == -1; }
    bool HasLifetime() const { return IsPersistent() || Lifetime() > 1; }  // otherwise it acts only when it is added
    bool IsHarmful() const;                                                // to its recipient
    bool EndsWithThisTurn() const;  // it has acted for the last time; its change holds until the recipient's next turn
    const std::string& ApplicationFX() const;
    SoundEvent ApplicationSoundFX() const;

    IComModifierRecipientBase* RecipientBase() const { return recipient_.Get(); }
    void CacheRecipient(IComModifierRecipientBase* recipient);
    void SetActiveBasedOnMatches();  // may also change FlyingNumber
    void ApplyInsantModifier();
    void ApplyLifetimeModifier();  // makes a lasting modifier act; its stack updates CurrentLifetime
    void ForceRemoveModifier();    // undoes its last change if it is active; actions such as damage stay

    const std::vector<std::unique_ptr<CombatModifierMatchBase>>& Matches() const { return matches_; }

    // Negative if this modifier has the higher value.
    int CompareTo(const ICombatModifierBase& other) const {
        return (other.Value() > Value()) - (other.Value() < Value());
    }

protected:
    virtual void ApplyModifierInternal() = 0;
    virtual void ReapplyModifierInternal() { ApplyModifierInternal(); }
    virtual void ForceRemoveModifierInternal() = 0;

    std::string InstantApplicationFX, LifetimeApplicationFX, ApplicationFXOverride;
    SoundEvent InstantApplicationSoundFX{}, InstantApplicationSoundFXNegative{}, LifetimeApplicationSoundFX{},
        LifetimeApplicationSoundFXNegative{}, ApplicationSoundFXOverride{};

private:
    size_t Entry() const;  // index of its Level in levels_

    std::vector<CombatModifierLevelData> levels_;  // a copy from the table, never empty
    std::vector<std::unique_ptr<CombatModifierMatchBase>> matches_;
    engine::Ref<IComModifierRecipientBase> recipient_;
    bool has_acted_ = false;
};

// T: the class of the recipient.
template <class T>
class CombatModifierBaseGeneric : public ICombatModifierBase {
public:
    using ICombatModifierBase::ICombatModifierBase;
    T* Recipient() const { return dynamic_cast<T*>(RecipientBase()); }

protected:
    virtual void ApplyModifierInternal(T& recipient) = 0;
    virtual void ForceRemoveModifierInternal(T& recipient) = 0;

private:
    void ApplyModifierInternal() final {
        if (T* recipient = Recipient()) ApplyModifierInternal(*recipient);
    }
    void ForceRemoveModifierInternal() final {
        if (T* recipient = Recipient()) ForceRemoveModifierInternal(*recipient);
    }
};

}  // namespace game
