#pragma once
// Conditions of a modifier, which acts only while all of them hold. The scope of a condition says which creatures it
// checks. Most scopes are seen from the creature that has the modifier.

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
    // If the element, category or rarity to match is Leader or OpposingLeader, replaces it with that leader's own.
    virtual void UpdateMatchValue() {}

    ICombatModifierBase& OwningModifier;
    game::ModifierMatchType ModifierMatchType;
    game::ModifierMatchScope ModifierMatchScope;
    game::ModifierMatchOperator ModifierMatchOperator;
};

// Null if the record has an unknown type or scope.
std::unique_ptr<CombatModifierMatchBase> MakeMatch(ICombatModifierBase& owner, const CombatModifierMatchData& record);

// ---- About creatures ----

class CombatantModifierMatch : public CombatModifierMatchBase {
public:
    using CombatModifierMatchBase::CombatModifierMatchBase;
    void CacheRecipient() final;

    engine::Ref<CombatantBase> ModifierRecipient;  // null for a modifier of the board

protected:
    CombatantBase* Opponent() const;
    TeamBase* Team() const;
    TeamBase* OpposingTeam() const;  // null without an opponent
    // Whether all creatures in the scope pass the test. `if_missing`: the result for the scopes Self and Opponent if
    // there is no such creature. For a modifier of the board, the scopes of teams and leaders always pass.
    template <class Test>
    bool Passes(Test test, bool if_missing) const;
};

// In conditions on elements, categories and rarities, the value may be Leader or OpposingLeader. The first check that
// finds this leader replaces it with the leader's own value, for good.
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
    // Returns PowerRune if the scope is PlayerCurrent or EnemyCurrent, the creature in this scope has the rune, and the
    // rune strengthens specials. Otherwise returns Invalid.
    FlyingNumberType CheckForPowerRune() const;
    RuneType Rune = RuneType::Invalid;
};

// Passes if the creature in the scope is on the field. Scopes of whole teams and of leaders never pass. For a modifier
// of the board, Self and Opponent always pass.
class ModiferMatchActive final : public CombatantModifierMatch {
public:
    using CombatantModifierMatch::CombatantModifierMatch;
    bool ModifierMatchPassed() override;
};

// ---- About the team that the modifier came from; these pass only in that team's turns ----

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
