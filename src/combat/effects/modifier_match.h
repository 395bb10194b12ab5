#pragma once
// Conditions of a modifier: it acts only while all of them hold. Of whom they ask is their scope, seen from the
// creature that has the modifier.

#include <memory>

#include "content/catalogue/items.h"
#include "content/types/combat_words.h"
#include "content/types/modifier_type.h"
#include "content/types/vocabulary.h"
#include "engine/core/life.h"

namespace game {

class CombatantBase;
class ICombatModifierBase;
class TeamBase;
struct CombatModifierMatchData;

class CombatModifierMatchBase {
public:
    CombatModifierMatchBase(ICombatModifierBase& owner, game::ModifierMatchType type, game::ModifierMatchScope scope,
                            game::ModifierMatchOperator op)
        : OwningModifier(owner), ModifierMatchType(type), ModifierMatchScope(scope), ModifierMatchOperator(op) {}
    virtual ~CombatModifierMatchBase() = default;

    virtual void CacheRecipient() = 0;
    virtual bool ModifierMatchPassed() = 0;
    virtual void UpdateMatchValue() {}  // that of a leader, once it is known

    ICombatModifierBase& OwningModifier;
    game::ModifierMatchType ModifierMatchType;
    game::ModifierMatchScope ModifierMatchScope;
    game::ModifierMatchOperator ModifierMatchOperator;
};

// Null for words that mean nothing.
std::unique_ptr<CombatModifierMatchBase> MakeMatch(ICombatModifierBase& owner, const CombatModifierMatchData& record);

// ---- About creatures ----

class CombatantModifierMatch : public CombatModifierMatchBase {
public:
    using CombatModifierMatchBase::CombatModifierMatchBase;
    void CacheRecipient() final;

    engine::Ref<CombatantBase> ModifierRecipient;  // none for a modifier of the board

protected:
    CombatantBase* Opponent() const;
    TeamBase* Team() const;
    TeamBase* OpposingTeam() const;  // none while it faces nobody
    // Whether those of the scope pass the test; and what holds for one who isn't there.
    template <class Test>
    bool Passes(Test test, bool without_one) const;
};

// A value can be that of the leader of a team; then it is taken over, for good.
class ModifierMatchElement final : public CombatantModifierMatch {
public:
    using CombatantModifierMatch::CombatantModifierMatch;
    bool ModifierMatchPassed() override;
    void UpdateMatchValue() override;
    ElementType Element = ElementType::None;
};

class ModifierMatchCategory final : public CombatantModifierMatch {
public:
    using CombatantModifierMatch::CombatantModifierMatch;
    bool ModifierMatchPassed() override;
    void UpdateMatchValue() override;
    MonsterCategory Category = MonsterCategory::None;
};

class ModifierMatchRarity final : public CombatantModifierMatch {
public:
    using CombatantModifierMatch::CombatantModifierMatch;
    bool ModifierMatchPassed() override;
    void UpdateMatchValue() override;
    ContentRarity Rarity = ContentRarity::Invalid;
};

class ModifierMatchRune final : public CombatantModifierMatch {
public:
    using CombatantModifierMatch::CombatantModifierMatch;
    bool ModifierMatchPassed() override;
    // PowerRune when it is a rune that strengthens the special of a creature on the field, else Invalid.
    FlyingNumberType CheckForPowerRune() const;
    RuneType Rune = RuneType::Invalid;
};

// Somebody is on the field.
class ModiferMatchActive final : public CombatantModifierMatch {
public:
    using CombatantModifierMatch::CombatantModifierMatch;
    bool ModifierMatchPassed() override;
};

// ---- About the team whose turn it was when the modifier came, and only in its turns ----

class ActiveTeamModifierMatch : public CombatModifierMatchBase {
public:
    using CombatModifierMatchBase::CombatModifierMatchBase;
    void CacheRecipient() final {}
};

class ModifierMatchActiveRarity final : public ActiveTeamModifierMatch {
public:
    using ActiveTeamModifierMatch::ActiveTeamModifierMatch;
    bool ModifierMatchPassed() override;
    void UpdateMatchValue() override;
    ContentRarity Rarity = ContentRarity::Invalid;
};

}  // namespace game
