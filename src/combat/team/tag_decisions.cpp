// AI decisions: who takes over from whom, and how much damage a special would do. Auto-play uses some of these
// functions, but decides in player_tag_team.cpp.

#include "combat/system/tag_team_combat_system.h"
#include "combat/team/tag_team.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/combat_effects_data_table.h"
#include "data/monsters/monster_data.h"

namespace game {

namespace {

// Fear rules a member out because the AI would want to replace it again at its next decision.
bool CanStepIn(const CombatantBase& member) {
    return member.CanAttack && !member.IsKnockedOut() && !member.IsFeared && !member.IsStunned;
}

}  // namespace

// None stands for a missing opposing team as well as for an empty field.
ElementType TagTeam::OpposingElement() const {
    const TagTeam* others = OpposingTeam();
    return others && others->CurrentCombatant ? others->CurrentCombatant->CombatantElement : ElementType::None;
}

// Members must pass two tests: more than the given share of their own maximum, and at least as
// many health points as the creature on the field. With a threshold of 0.5 and a maximum of 200,
// 100 points fail and 101 pass, provided the current creature has no more than 101.
// CurrentCombatant must not be null.
TagTeam::Members TagTeam::GetCombatantsWithGreaterHealth(float percentageOfHealthThreshold) const {
    Members members;
    for (const engine::Ref<CombatantBase>& combatant : Combatants) {
        auto* member = dynamic_cast<TagTeamCombatant*>(combatant.Get());
        if (!member || combatant == CurrentCombatant || !CanStepIn(*member)) continue;
        if (float(member->HealthMax()) * percentageOfHealthThreshold < float(member->CurrentHealth()) &&
            member->CurrentHealth() >= CurrentCombatant->CurrentHealth())
            members.push_back(member);
    }
    // The healthiest come first, and members with equal health keep their team order.
    std::ranges::stable_sort(members, std::greater(), &TagTeamCombatant::CurrentHealth);
    return members;
}

TagTeam::Members TagTeam::GetCombatantsWithFullHealth() const {
    Members members;
    for (const engine::Ref<CombatantBase>& combatant : Combatants) {
        auto* member = dynamic_cast<TagTeamCombatant*>(combatant.Get());
        if (member && combatant != CurrentCombatant && CanStepIn(*member) &&
            member->CurrentHealth() == member->HealthMax())
            members.push_back(member);
    }
    return members;
}

// The first argument is the defender and the second the attacker, in all three of these tests.
// Swapping them turns damage done into damage taken.
bool TagTeam::IsElementStronger(ElementType checkAgainst, ElementType toCheck) {
    return ElementFactor(checkAgainst, toCheck) > 1;
}

// A pair that the table lacks has a factor of exactly 1 and so counts as neutral.
bool TagTeam::IsElementNeutral(ElementType checkAgainst, ElementType toCheck) {
    return ElementFactor(checkAgainst, toCheck) == 1;
}

bool TagTeam::IsElementWeaker(ElementType checkAgainst, ElementType toCheck) {
    return ElementFactor(checkAgainst, toCheck) < 1;
}

TagTeam::Members TagTeam::WithElement(const Members& members, const std::function<bool(ElementType)>& fits) {
    Members fitting;
    std::ranges::copy_if(members, std::back_inserter(fitting), fits, &TagTeamCombatant::CombatantElement);
    return fitting;
}

// If all candidates would do reduced damage, they are all returned. A list that isn't empty
// therefore never becomes empty here, and TaggingLevelThreeAI relies on that.
TagTeam::Members TagTeam::FilterCombatantsOnElementType(const Members& potentialCombatants) const {
    Members best = BestAgainst(OpposingElement(), potentialCombatants);
    return best.empty() ? potentialCombatants : best;
}

// Judges members by the damage they do, not by what they take. The result is empty if each of them
// does reduced damage.
TagTeam::Members TagTeam::BestAgainst(ElementType opposing, const Members& members) {
    const auto stronger = [opposing](ElementType own) { return IsElementStronger(opposing, own); };
    const auto neutral = [opposing](ElementType own) { return IsElementNeutral(opposing, own); };
    Members best = WithElement(members, stronger);
    return best.empty() ? WithElement(members, neutral) : best;
}

// ---- Tagging ----

engine::Routine TagTeam::MakeTagDecision() {
    if (!TaggingEnabled || !CurrentCombatant) co_return;
    // An override of -1 hands the choice to the battle. Without a story battle it stays -1, which
    // leads to level zero.
    int level = CurrentCombatant->MonsterData->AITaggingLevelOverride;
    const TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    if (level == -1 && story && story->BattleData) level = story->BattleData->ai_tagging_level;
    switch (level) {
        case 1:
            co_return co_await TaggingLevelOneAI();
        case 2:
            co_return co_await TaggingLevelTwoAI();
        case 3:
            co_return co_await TaggingLevelThreeAI();
        default:
            co_await TaggingLevelZeroAI();
    }
}

// Switches only when the creature has fallen or is afraid, and takes the first member in team
// order that is neither. Stun and health aren't considered, which makes this the fallback of the
// higher levels. If nobody qualifies, nothing happens.
engine::Routine TagTeam::TaggingLevelZeroAI() {
    if (!CurrentCombatant->IsKnockedOut() && !CurrentCombatant->IsFeared) co_return;
    for (const engine::Ref<CombatantBase>& member : Combatants) {
        if (!member || member->IsKnockedOut() || member->IsFeared) continue;
        co_await TagTeamMember(member, false);
        co_return;
    }
}

engine::Routine TagTeam::TaggingLevelOneAI() {
    // This isn't a coroutine itself; it hands on the routine of TagForHealth, which here ranks by
    // health alone.
    return TagForHealth(false);
}

engine::Routine TagTeam::TaggingLevelTwoAI() {
    // Attack ranks first here, and health decides between equal attacks.
    return TagForHealth(true);
}

// Whether the creature on the field can stay there: it has enough health, and isn't afraid.
bool TagTeam::IsHealthy() const {
    // The setting is a percentage: 30 becomes 0.3, and a creature with less than 30 of 100 health
    // is no longer healthy.
    return !CurrentCombatant->IsFeared &&
           CurrentCombatant->CurrentHealthPercentage() >= Global::CConfig->AIColMinHealthThreshold * 0.01f;
}

engine::Routine TagTeam::TagForHealth(bool by_attack) {
    if (IsHealthy()) co_return;
    // With a threshold of 0, it is enough to have at least as much health as the current creature.
    Members candidates = FilterCombatantsOnElementType(GetCombatantsWithGreaterHealth(0));
    if (candidates.empty()) co_return co_await TaggingLevelZeroAI();
    // A member with attack 50 and health 100 goes before one with 40 and 300 if attack counts;
    // otherwise it goes after it.
    std::ranges::stable_sort(candidates, [by_attack](const TagTeamCombatant* a, const TagTeamCombatant* b) {
        if (by_attack && a->Attack != b->Attack) return a->Attack > b->Attack;
        return a->CurrentHealth() > b->CurrentHealth();
    });
    co_await TagTeamMember(candidates.front(), false);
}

engine::Routine TagTeam::TaggingLevelThreeAI() {
    // Both conditions must hold, so even a healthy creature may be replaced if its element does no
    // extra damage.
    if (IsHealthy() && IsElementStronger(OpposingElement(), CurrentCombatant->CombatantElement)) co_return;
    // The required share of health is dropped if no member reaches it, before falling back to
    // level zero.
    Members candidates = GetCombatantsWithGreaterHealth(Global::CConfig->AITageeMinHealthPercentage * 0.01f);
    if (candidates.empty()) candidates = GetCombatantsWithGreaterHealth(0);
    if (candidates.empty()) co_return co_await TaggingLevelZeroAI();
    candidates = FilterCombatantsOnElementType(candidates);
    std::ranges::stable_sort(candidates, [this](TagTeamCombatant* a, TagTeamCombatant* b) {
        // A ready special outranks attack, and attack outranks health.
        const bool a_ready = MakeSpecialDecision(a), b_ready = MakeSpecialDecision(b);
        if (a_ready != b_ready) return a_ready;
        if (a->Attack != b->Attack) return a->Attack > b->Attack;
        return a->CurrentHealth() > b->CurrentHealth();
    });
    co_await TagTeamMember(candidates.front(), false);
}

// ---- Specials ----

bool TagTeam::MakeSpecialDecision(CombatantBase* combatantToCheck) {
    // Null stands for the creature on the field. Only the charge counts here, not whether the
    // creature can act.
    const CombatantBase* combatant = combatantToCheck ? combatantToCheck : CurrentCombatant.Get();
    return combatant && combatant->SpecialIsReady();
}

// Goes through the modifiers in order with a running sum. The element factor multiplies the whole
// sum so far, so order counts. Take 20 per cent of 300 health and a factor of 1.5: 60 becomes 90,
// and pure damage of 10 after it gives 100. With the pure damage first, the result is 105.
float TagTeam::EstimateSpecial(EffectType special, const CombatantBase& combatant, bool protagonist_kills) const {
    const CombatEffectData* data = CombatEffectsDataTable::GetEffectData(special);
    const TagTeam* others = OpposingTeam();
    const CombatantBase* opponent = others ? others->CurrentCombatant.Get() : nullptr;
    if (!data || !opponent) return 0;
    const float factor = SpecialFactor(combatant.CombatantElement, opponent->CombatantElement);
    // Percentages refer to the opponent's maximum health, not to what it has left.
    const float health = float(opponent->HealthMax());
    float sum = 0;
    for (const CombatModifierInstanceData& modifier : data->Modifiers) {
        // The estimate uses the first level's value, and 0 if there are no levels.
        const float value = modifier.Levels.empty() ? 0 : modifier.Levels.front().Value;
        const bool is_part = modifier.ValueType == ModifierValueType::Percentage;
        switch (engine::ParseEnum(modifier.Type, ModifierType::Invalid)) {
            case ModifierType::Damage:
                sum = (sum + (is_part ? value * 0.01f * health : value)) * factor;
                break;
            case ModifierType::PureDamage:
                // Pure damage adds at least 1 and isn't multiplied by the factor itself.
                sum += std::max(1.0f, is_part ? value * 0.01f * health : value);
                break;
            case ModifierType::AttackBasedDamage: {
                const float attack = float(combatant.Attack);
                // With an attack of 80, 150 per cent adds 120, while a plain value of 20 adds 100,
                // both before the factor.
                sum = (sum + (is_part ? value * 0.01f * attack : value + attack)) * factor;
                break;
            }
            case ModifierType::ProtagonistDamage:
                // This replaces the sum so far with the full health. When the flag is false, the
                // modifier adds nothing.
                if (protagonist_kills) sum = health;
                break;
            default:
                break;
        }
    }
    // Rounding down keeps 99.9 from counting as a kill against 100 health.
    return std::floor(sum);
}

float TagTeam::GetSpecialDamage(CombatantBase* combatantToCheck) {
    return combatantToCheck
               ? EstimateSpecial(combatantToCheck->MonsterData->SpecialCombatEffect, *combatantToCheck, false)
               : 0;
}

// The result is the surplus relative to the opponent's remaining health: 150 damage against 100
// gives 0.5, and 50 gives -0.5. An exact kill gives 0, as does having no opponent with health
// left.
float TagTeam::GetSpecialEffectiveness(CombatantBase* combatantToCheck) {
    const TagTeam* others = OpposingTeam();
    const int health = others && others->CurrentCombatant ? others->CurrentCombatant->CurrentHealth() : 0;
    return health > 0 ? GetSpecialDamage(combatantToCheck) / float(health) - 1 : 0;
}

// GetSpecialDamage is virtual, so for the player's team this uses the estimate that includes the
// protagonist's special.
bool TagTeam::CanKillOpponent(CombatantBase* combatantToCheck) {
    const TagTeam* others = OpposingTeam();
    return others && others->CurrentCombatant &&
           GetSpecialDamage(combatantToCheck) >= float(others->CurrentCombatant->CurrentHealth());
}

}  // namespace game
