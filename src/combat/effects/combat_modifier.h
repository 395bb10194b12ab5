#pragma once
// A modifier at work: one thing that an effect does to one recipient, at once or for some turns.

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

class ICombatModifierBase : public engine::Mortal {
public:
    explicit ICombatModifierBase(const CombatModifierInstanceData& record);
    ~ICombatModifierBase() override;

    // ---- What it is ----
    ModifierType InstanceEnumType = ModifierType::Invalid;
    ModifierValueType ValueType = ModifierValueType::Invalid;
    ModifierStackType StackType = ModifierStackType::Highest;
    ModifierLifetimePhase LifetimePhase = ModifierLifetimePhase::Invalid;
    ModifierScope ScopeType = ModifierScope::None;  // by which it came to its recipient
    FlyingNumberType FlyingNumber = FlyingNumberType::Basic;
    ModifierFXVerticalOrientation FXVerticalOrientation = ModifierFXVerticalOrientation::Bottom;
    engine::Ref<TeamBase> ActiveTeamOnCreation;  // whose turn it was

    // ---- What it does ----
    int Level = 0;
    float ValueModifier = 1;
    int CurrentLifetime = 0;  // turns that are left
    bool IsActive = true;
    float Value() const;            // of its level, as a part where it is per cent, times the value modifier
    float UnderlyingValue() const;  // as written
    void SetUnderlyingValue(float value);
    int Chance() const;
    const std::string& StringValue() const;
    int Lifetime() const;
    void SetLifetime(int turns);
    bool IsPersistent() const { return Lifetime() == -1; }
    bool HasLifetime() const { return IsPersistent() || Lifetime() > 1; }  // the others act once, at once
    bool IsHarmful() const;                                                // to its recipient
    bool EndsWithThisTurn() const;  // it has acted for the last time, and what it changed holds until the next turn
    const std::string& ApplicationFX() const;
    SoundEvent ApplicationSoundFX() const;

    IComModifierRecipientBase* RecipientBase() const { return recipient_.Get(); }
    void CacheRecipient(IComModifierRecipientBase* recipient);
    void SetActiveBasedOnMatches();  // also chooses its number
    void ApplyInsantModifier();
    void ApplyLifetimeModifier();  // once more; its stack counts the turns
    void ForceRemoveModifier();    // takes back what it did last time

    const std::vector<std::unique_ptr<CombatModifierMatchBase>>& Matches() const { return matches_; }

    // Below 0 when this one is the stronger: those come first.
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
    size_t Entry() const;  // of its level

    std::vector<CombatModifierLevelData> levels_;  // its own copy, never empty
    std::vector<std::unique_ptr<CombatModifierMatchBase>> matches_;
    engine::Ref<IComModifierRecipientBase> recipient_;
    bool has_acted_ = false;
};

// T is the class of its recipient.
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
