/*
 * Builds the conditions of a modifier from table text and answers whether they hold at the moment.
 * MakeMatch picks the class by type; ModifierMatchPassed then chooses the creature or team by
 * scope and tests it. Conditions on creatures start from the recipient, which CacheRecipient must
 * have stored first, whereas ModifierMatchActiveRarity starts from the team that the effect came
 * from. Where the wanted value is Leader or OpposingLeader, that leader's own value replaces it
 * before the comparison.
 */
#include "combat/effects/modifier_match.h"

#include <algorithm>

#include "combat/effects/combat_modifier.h"
#include "combat/system/combat_system_base.h"
#include "combat/team/team_base.h"
#include "content/catalogue/items.h"
#include "data/monsters/monster_data.h"

namespace game {
namespace {

using Scope = ModifierMatchScope;

CombatantBase* CurrentOf(const TeamBase* team) {
    return team ? team->CurrentCombatant.Get() : nullptr;
}

CombatantBase* Current(Scope side) {
    CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    // Any side but PlayerCurrent means the right team, so callers pass just PlayerCurrent or
    // EnemyCurrent. The result is null while there is no flow.
    return flow ? CurrentOf(side == Scope::PlayerCurrent ? flow->LeftTeam : flow->RightTeam) : nullptr;
}

CombatantBase* LeaderOf(const TeamBase* team) {
    // The leader is the first member, whether or not it is on the field.
    return team && !team->Combatants.empty() ? team->Combatants.front().Get() : nullptr;
}

// An empty team passes, as nothing in it fails the test; a missing team or a null member makes the
// result false.
template <class Test>
bool All(const TeamBase* team, Test test) {
    return team &&
           std::ranges::all_of(team->Combatants, [&](CombatantBase* member) { return member && test(*member); });
}

ContentRarity RarityOf(const CombatantBase& combatant) {
    // Without data the rarity is Invalid, which is still compared, so NotEqual passes for it
    // against any real rarity.
    return combatant.MonsterData ? combatant.MonsterData->Rarity : ContentRarity::Invalid;
}

bool Compare(ContentRarity rarity, ModifierMatchOperator op, ContentRarity value) {
    // Greater and less follow the numeric order of the ContentRarity enumerators. Equals is
    // handled by the default.
    switch (op) {
        case ModifierMatchOperator::GreaterThan:
            return rarity > value;
        case ModifierMatchOperator::GreaterThanOrEqual:
            return rarity >= value;
        case ModifierMatchOperator::LessThan:
            return rarity < value;
        case ModifierMatchOperator::LessThanOrEqual:
            return rarity <= value;
        case ModifierMatchOperator::NotEqual:
            return rarity != value;
        default:
            return rarity == value;
    }
}

int CountRunes(const CombatantBase& combatant, RuneType type) {
    return combatant.MonsterData
               ? int(std::ranges::count_if(combatant.MonsterData->Runes(),
                                           [&](const auto* rune) { return rune && rune->_Type == type; }))
               : 0;
}

// E: an enumeration with the values Leader and OpposingLeader.
template <class E, class Attribute>
void TakeFromLeader(E& value, const TeamBase* team, const TeamBase* opposing, Attribute attribute) {
    // The replacement lasts: once a leader is found, `value` holds its attribute and no longer
    // follows a change of leader. If the leader is missing, the placeholder stays and the next
    // check tries again.
    const CombatantBase* leader = value == E::Leader           ? LeaderOf(team)
                                  : value == E::OpposingLeader ? LeaderOf(opposing)
                                                               : nullptr;
    if (leader) value = attribute(*leader);
}

}  // namespace

// ---- Creation from records ----

std::unique_ptr<CombatModifierMatchBase> MakeMatch(ICombatModifierBase& owner, const CombatModifierMatchData& record) {
    const auto type = engine::ParseEnum(record.ModiferMatchType, ModifierMatchType::Invalid);
    const auto scope = engine::ParseEnum(record.ModifierMatchScope, ModifierMatchScope::Invalid);
    const auto op = engine::ParseEnum(record.ModifierMatchOperator, ModifierMatchOperator::Equals);
    // Without a known scope or type there is no condition, so the caller must expect null. An
    // unknown operator merely counts as Equals.
    if (scope == ModifierMatchScope::Invalid) return nullptr;

    // Creates a condition with its value. If the record has an unknown value, the default of T remains.
    const auto make = [&]<class T, class V>(V T::* value) -> std::unique_ptr<CombatModifierMatchBase> {
        // The member pointer decides both the class and the field: &ModifierMatchRune::Rune
        // creates a ModifierMatchRune and fills its Rune.
        auto match = std::make_unique<T>(owner, type, scope, op);
        (*match).*value = engine::ParseEnum(record.ModifierMatchValue, (*match).*value);
        return match;
    };
    switch (type) {
        case ModifierMatchType::Element:
            return make(&ModifierMatchElement::Element);
        case ModifierMatchType::Category:
            return make(&ModifierMatchCategory::Category);
        case ModifierMatchType::Rarity:
            return make(&ModifierMatchRarity::Rarity);
        case ModifierMatchType::ActiveRarity:
            return make(&ModifierMatchActiveRarity::Rarity);
        case ModifierMatchType::Rune:
            return make(&ModifierMatchRune::Rune);
        case ModifierMatchType::CombatantActive:
            // This condition has no value to compare, so the record's value text isn't read.
            return std::make_unique<ModiferMatchActive>(owner, type, scope, op);
        case ModifierMatchType::Invalid:
            break;
    }
    return nullptr;
}

// ---- About creatures ----

void CombatantModifierMatch::CacheRecipient() {
    // The first creature found is kept. For a recipient that isn't a CombatantBase the cast gives
    // null, and the conditions then treat it as missing.
    if (!ModifierRecipient) ModifierRecipient = dynamic_cast<CombatantBase*>(OwningModifier.RecipientBase());
}

CombatantBase* CombatantModifierMatch::Opponent() const {
    return ModifierRecipient ? ModifierRecipient->Opponent.Get() : nullptr;
}

TeamBase* CombatantModifierMatch::Team() const {
    return ModifierRecipient ? ModifierRecipient->Team.Get() : nullptr;
}

TeamBase* CombatantModifierMatch::OpposingTeam() const {
    // Reached through the opponent, so a recipient without one has no opposing team here either,
    // and conditions on that team fail.
    const CombatantBase* opponent = Opponent();
    return opponent ? opponent->Team.Get() : nullptr;
}

// Missing creatures are treated by scope. `if_missing` decides for Self and Opponent alone. Team
// and leader scopes pass without a recipient, but fail if there is a recipient and the team or
// leader can't be found. The two Current scopes don't look at the recipient and fail if nobody is
// on the field.
template <class Test>
bool CombatantModifierMatch::Passes(Test test, bool if_missing) const {
    const auto passes = [&](const CombatantBase* combatant, bool otherwise) {
        return combatant ? test(*combatant) : otherwise;
    };
    switch (ModifierMatchScope) {
        case Scope::Self:
            return passes(ModifierRecipient, if_missing);
        case Scope::Opponent:
            return passes(Opponent(), if_missing);
        case Scope::Team:
            return !ModifierRecipient || All(Team(), test);
        case Scope::OpposingTeam:
            return !ModifierRecipient || All(OpposingTeam(), test);
        case Scope::Leader:
            return !ModifierRecipient || passes(LeaderOf(Team()), false);
        case Scope::OpposingLeader:
            return !ModifierRecipient || passes(LeaderOf(OpposingTeam()), false);
        case Scope::PlayerCurrent:
        case Scope::EnemyCurrent:
            return passes(Current(ModifierMatchScope), false);
        default:
            return false;
    }
}

bool ModifierMatchElement::ModifierMatchPassed() {
    UpdateMatchValue();
    // The final true lets an element condition pass while the creature is missing, for example for
    // a recipient that has no opponent.
    return Passes([this](const CombatantBase& combatant) { return combatant.CombatantElement == Element; }, true);
}

void ModifierMatchElement::UpdateMatchValue() {
    TakeFromLeader(Element, Team(), OpposingTeam(),
                   [](const CombatantBase& leader) { return leader.CombatantElement; });
}

bool ModifierMatchCategory::ModifierMatchPassed() {
    UpdateMatchValue();
    // Here a missing recipient or opponent fails the condition, unlike with element and rarity.
    return Passes([this](const CombatantBase& combatant) { return combatant.CombatantCategory == Category; }, false);
}

void ModifierMatchCategory::UpdateMatchValue() {
    TakeFromLeader(Category, Team(), OpposingTeam(),
                   [](const CombatantBase& leader) { return leader.CombatantCategory; });
}

bool ModifierMatchRarity::ModifierMatchPassed() {
    UpdateMatchValue();
    return Passes(
        [this](const CombatantBase& combatant) { return Compare(RarityOf(combatant), ModifierMatchOperator, Rarity); },
        true);
}

void ModifierMatchRarity::UpdateMatchValue() {
    TakeFromLeader(Rarity, Team(), OpposingTeam(), RarityOf);
}

// A team needs as many of these runes as it has members. It doesn't matter how they are distributed.
bool ModifierMatchRune::ModifierMatchPassed() {
    const auto has_rune = [this](const CombatantBase* combatant) {
        return combatant && CountRunes(*combatant, Rune) > 0;
    };
    const auto has_enough = [this](const TeamBase* team) {
        if (!team) return false;
        int runes = 0;
        for (const CombatantBase* member : team->Combatants)
            if (member) runes += CountRunes(*member, Rune);
        // Three members need three runes: counts of 2, 0 and 1 pass, but 2, 0 and 0 don't. A null
        // member brings no runes but still raises the number needed.
        return runes >= int(team->Combatants.size());
    };
    // Passes isn't used here, so a missing recipient fails in each scope that starts from it.
    switch (ModifierMatchScope) {
        case Scope::Self:
            return has_rune(ModifierRecipient);
        case Scope::Opponent:
            return has_rune(Opponent());
        case Scope::Team:
            return has_enough(Team());
        case Scope::OpposingTeam:
            return has_enough(OpposingTeam());
        case Scope::Leader:
            return has_rune(LeaderOf(Team()));
        case Scope::OpposingLeader:
            return has_rune(LeaderOf(OpposingTeam()));
        case Scope::PlayerCurrent:
        case Scope::EnemyCurrent:
            return has_rune(Current(ModifierMatchScope));
        default:
            return false;
    }
}

FlyingNumberType ModifierMatchRune::CheckForPowerRune() const {
    if (ModifierMatchScope != Scope::PlayerCurrent && ModifierMatchScope != Scope::EnemyCurrent)
        return FlyingNumberType::Invalid;
    const CombatantBase* combatant = Current(ModifierMatchScope);
    if (!combatant || !combatant->MonsterData) return FlyingNumberType::Invalid;
    // The first rune of the wanted type settles the answer; a second one of that type isn't looked
    // at.
    for (const ContentRuneData* rune : combatant->MonsterData->Runes())
        if (rune && rune->_Type == Rune)
            return rune->_EffectType == EffectType::RuneSpecialEffect ? FlyingNumberType::PowerRune
                                                                      : FlyingNumberType::Invalid;
    return FlyingNumberType::Invalid;
}

bool ModiferMatchActive::ModifierMatchPassed() {
    switch (ModifierMatchScope) {
        case Scope::Self:
            return !ModifierRecipient || ModifierRecipient->InBattle;
        case Scope::Opponent:
            // With a recipient, a missing opponent counts as not in battle.
            return !ModifierRecipient || (Opponent() && Opponent()->InBattle);
        case Scope::PlayerCurrent:
        case Scope::EnemyCurrent: {
            const CombatantBase* combatant = Current(ModifierMatchScope);
            return combatant && combatant->InBattle;
        }
        default:
            return false;
    }
}

// ---- About the team that the modifier came from ----

void ModifierMatchActiveRarity::UpdateMatchValue() {
    const TeamBase* team = OwningModifier.ActiveTeamOnCreation;
    // Asks the team itself for its opposing team, so no creature needs an opponent, unlike in
    // CombatantModifierMatch::OpposingTeam.
    TakeFromLeader(Rarity, team, team ? team->OpposingTeam() : nullptr, RarityOf);
}

bool ModifierMatchActiveRarity::ModifierMatchPassed() {
    UpdateMatchValue();
    const TeamBase* team = OwningModifier.ActiveTeamOnCreation;
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    // The condition can hold only while the team that the effect came from is the flow's current
    // one. The leader's value is taken before this, so it gets set even if the check ends here.
    if (!team || !flow || flow->CurrentTeam() != team) return false;

    const auto compare = [this](const CombatantBase& combatant) {
        return Compare(RarityOf(combatant), ModifierMatchOperator, Rarity);
    };
    // A missing creature fails here, whereas ModifierMatchRarity lets it pass for Self and
    // Opponent.
    const auto passes = [&](const CombatantBase* combatant) { return combatant && compare(*combatant); };
    const TeamBase* opposing = team->OpposingTeam();
    switch (ModifierMatchScope) {
        case Scope::Self:
            return passes(CurrentOf(team));
        case Scope::Opponent:
            return passes(CurrentOf(opposing));
        case Scope::Team:
            return All(team, compare);
        case Scope::OpposingTeam:
            return All(opposing, compare);
        case Scope::Leader:
            return passes(LeaderOf(team));
        case Scope::OpposingLeader:
            return passes(LeaderOf(opposing));
        default:
            return false;
    }
}

}  // namespace game
