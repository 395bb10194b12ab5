/*
 * Turns effect records into modifiers on registered recipients. AddCombatEffect() looks up the
 * recipients by scope, and AddModifier() creates one modifier for each: those without a lifetime
 * act at once, the others go into stacks kept by recipient, phase and type, which act when
 * ExecuteLifetimePhaseReapplication() is called for their phase. EffectsOf changes the shared
 * source team for as long as it exists, and effects added meanwhile are remembered so that they
 * can reach newcomers or be ended later. Recipients must be registered before an effect can find
 * them.
 */
#include "combat/effects/combat_effect_resolver.h"

#include "combat/effects/combat_effect.h"
#include "combat/effects/modifier_kinds.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/items.h"
#include "content/tables/combat_modifiers_data_table.h"
#include "data/monsters/monster_data.h"
#include "engine/base/contains.h"
#include "engine/scene/reference.h"

namespace game {

SYSTEM(CombatEffectResolver)

namespace {

// Recipients are compared and their stacks are found by this Life, which the stored references
// return as well.
engine::Life LifeOf(const IComModifierRecipientBase* recipient) {
    return engine::Ref<const IComModifierRecipientBase>(recipient).GetLife();
}

// Returns the rarities of the runes that the team's creature on the field wears, except for runes whose effects were
// added at the start of the battle. A modifier with a rune condition and no duration acts once at each of these levels.
std::vector<int> LevelsOfRunes(const TeamBase* team) {
    std::vector<int> levels;
    const CombatantBase* combatant = team ? team->CurrentCombatant.Get() : nullptr;
    // An empty list means that a modifier with a rune condition doesn't act, although
    // AddModifier() still reports it as accepted.
    if (!combatant || !combatant->MonsterData) return levels;
    // Equal rarities stay in the list: two runes of rarity 2 give {2, 2}, and the modifier acts
    // twice.
    for (const ContentRuneData* rune : combatant->MonsterData->Runes())
        if (rune && !rune->AddEffectAtCombatStart) levels.push_back(int(rune->Rarity));
    return levels;
}

// The level is clamped as in ICombatModifierBase::Entry(): with three levels, 5 reads the last one
// and -1 the first. Empty levels must be ruled out before, because the upper bound would be -1.
bool HoldsForAllEnemies(const CombatModifierInstanceData& record, int level) {
    if (record.ScopeType != ModifierScope::OpposingTeam || record.Levels.empty()) return false;
    return record.Levels[size_t(std::clamp(level, 0, int(record.Levels.size()) - 1))].Lifetime == -1;
}

// The instance is destroyed on return, so the battle's handlers can't keep a reference to it.
void TellBattle(const CombatEffectData& effect, const TeamBase* team) {
    if (CombatSystemBase::IsNull() || !team) return;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    const auto instance = CombatEffectsDataTable::CreateEffectInstance(effect);
    if (team->Orientation == CombatOrientation::Left)
        battle.OnPlayerCombatEffectAdded(*instance);
    else
        battle.OnEnemyCombatEffectAdded(*instance);
}

}  // namespace

// ---- New effects ----

void CombatEffectResolver::AddCombatEffect(EffectType effectType, int effectLevel, float valueModifier,
                                           int maxModifiers) {
    if (const CombatEffectData* effect = CombatEffectsDataTable::GetEffectData(effectType))
        AddCombatEffect(*effect, effectLevel, valueModifier, maxModifiers);
}

void CombatEffectResolver::AddCombatEffect(const CombatEffectData& effectData, int effectLevel, float valueModifier,
                                           int maxModifiers) {
    int added = 0;
    for (const CombatModifierInstanceData& record : effectData.Modifiers) {
        // A record counts towards the limit once it has base data and a scope, even if the board
        // check then skips it or no recipient accepts it.
        if (maxModifiers != -1 && added >= maxModifiers) break;
        if (!record.BaseData || record.ScopeType == ModifierScope::None) continue;
        ++added;
        // Board modifiers don't apply to creatures, and others don't apply to the board.
        if (IsBoardModifier(record.BaseData->Type) != (record.ScopeType == ModifierScope::DropCollection)) continue;
        std::vector<engine::Life> reached;
        // Loops over a copy, because a modifier that acts may change who is registered. The null
        // check skips recipients that are gone by their turn.
        for (const auto& recipient : std::vector(ModifierRecipients[size_t(record.ScopeType)]))
            if (recipient && AddModifier(*recipient, record, effectLevel, valueModifier))
                reached.push_back(recipient.GetLife());
        // Kept even if no enemy was reached yet. `reached` prevents ReachNewcomer() from applying
        // the record twice to the same creature.
        if (adding_team_ && HoldsForAllEnemies(record, effectLevel))
            standing_.push_back({record, effectLevel, valueModifier, adding_team_, std::move(reached)});
    }
    // Reported once per effect, after its modifiers, whether or not any recipient accepted them.
    TellBattle(effectData, ActiveTeam());
}

// The team of an EffectsOf takes precedence over the one whose turn it is. Null without either.
TeamBase* CombatEffectResolver::ActiveTeam() {
    if (adding_team_) return adding_team_;
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    return flow ? flow->CurrentTeam() : nullptr;
}

CombatantBase* CombatEffectResolver::ActiveCombatant() {
    if (adding_member_) return adding_member_;
    const TeamBase* team = ActiveTeam();
    return team ? team->CurrentCombatant.Get() : nullptr;
}

// The new team is set before its old effects end, so ActiveTeam() already returns it meanwhile.
// The previous team is kept for nesting: the objects must be destroyed in reverse order of their
// creation, as local variables are.
CombatEffectResolver::EffectsOf::EffectsOf(TeamBase* team) : previous_team_(std::exchange(adding_team_, team)) {
    if (auto* resolver = CombatEffectResolver::Instance()) resolver->EndStartEffects(team);
}

// Ends the lasting starting effects that the team added before. The arena replaces all creatures each round, but the
// board would keep its modifiers.
void CombatEffectResolver::EndStartEffects(const TeamBase* team) {
    // Also drops entries whose team no longer exists.
    std::erase_if(standing_, [&](const Standing& old) { return !old.team || old.team == team; });
    CombatModifierStackBase::List ended;
    // The list is emptied and refilled with the other teams' modifiers, which also discards
    // expired ones. `ended` holds shared pointers, so the modifiers stay alive while the stacks
    // let go of them.
    for (const auto& held : std::exchange(start_modifiers_, {})) {
        auto modifier = held.lock();
        if (!modifier) continue;
        if (modifier->ActiveTeamOnCreation.Get() == team)
            ended.push_back(std::move(modifier));
        else
            start_modifiers_.push_back(held);
    }
    // Goes through the stacks of every recipient, since a team's starting effects may sit on its
    // enemies or on the board. They are collected first, so that ending a modifier can't disturb
    // the walk through the maps.
    std::vector<Stack> stacks;
    for (const auto& [life, phases] : RecipientModifierLifetimeStacks)
        for (const auto& [phase, kinds] : phases)
            for (const auto& [type, stack] : kinds)
                if (stack) stacks.push_back(stack);
    for (const Stack& stack : stacks) stack->End(ended);
}

CombatEffectResolver::EffectsOf::~EffectsOf() {
    adding_team_ = previous_team_;
    // Cleared, not restored: after a nested EffectsOf, the outer one has to call ComeFrom() again.
    adding_member_ = nullptr;
}

// With null, "self" is again the team's creature on the field.
void CombatEffectResolver::EffectsOf::ComeFrom(CombatantBase* member) {
    adding_member_ = member;
}

void CombatEffectResolver::ReachNewcomers(std::span<const engine::Ref<CombatantBase>> newcomers) {
    for (const engine::Ref<CombatantBase>& newcomer : newcomers)
        if (newcomer) ReachNewcomer(*newcomer);
}

void CombatEffectResolver::ReachNewcomer(IComModifierRecipientBase& recipient) {
    const engine::Life life = LifeOf(&recipient);
    const auto& enemies = ModifierRecipients[size_t(ModifierScope::OpposingTeam)];
    // The creature must already be registered as an opponent, or it gets nothing.
    if (!engine::Contains(enemies, life, &engine::Ref<IComModifierRecipientBase>::GetLife)) return;
    for (Standing& standing : standing_) {
        // Makes repeated calls harmless, such as the one at each phase of the creature.
        if (!standing.team || engine::Contains(standing.reached, life)) continue;
        // The modifier must come from the team that added the effect, not from the one whose turn
        // it is now. It also makes AddModifier() list the modifier among the starting effects.
        const engine::Ref<TeamBase> previous = std::exchange(adding_team_, standing.team);
        // A refusal isn't noted, so the next call tries again.
        if (AddModifier(recipient, standing.record, standing.level, standing.value_modifier))
            standing.reached.push_back(life);
        adding_team_ = previous;
    }
}

bool CombatEffectResolver::AddModifier(IComModifierRecipientBase& recipient, const CombatModifierInstanceData& record,
                                       int level, float valueModifier) {
    if (!recipient.CheckApplicationConditions(record.ScopeType)) return false;
    const std::shared_ptr<ICombatModifierBase> modifier = CombatEffectsDataTable::CreateModifierBaseInstance(record);
    if (!modifier) return false;
    TeamBase* team = ActiveTeam();
    modifier->ScopeType = record.ScopeType;
    modifier->Level = level;
    // Kinds that don't allow it ignore the strength: with a `valueModifier` of 1.5, they still use
    // 1.
    modifier->ValueModifier = record.BaseData->AllowRuntimeValueModification ? valueModifier : 1;
    // EndStartEffects() recognises a team's modifiers by this.
    modifier->ActiveTeamOnCreation = team;
    modifier->CacheRecipient(&recipient);
    // The recipient hears of the modifier before it acts or joins a stack.
    recipient.ModifierAdded(*modifier);

    if (modifier->HasLifetime()) {
        // Held weakly, so this list doesn't keep a modifier alive after its stack has dropped it.
        if (IsAddingStartEffects()) start_modifiers_.push_back(modifier);
        AddModifierToLifetimeStack(recipient, modifier);
        return true;
    }
    // Conditions are checked right before acting, because ApplyInsantModifier() relies on
    // IsActive.
    const auto act = [&] {
        modifier->SetActiveBasedOnMatches();
        modifier->ApplyInsantModifier();
    };
    const bool needs_rune = engine::Contains(record.Matches, "Rune", &CombatModifierMatchData::ModiferMatchType);
    if (!needs_rune) act();
    // With runes of rarity 1 and 3, the same modifier acts twice, first with the values of level
    // 1, then with those of level 3. Without runes it doesn't act.
    for (int rune_level : needs_rune ? LevelsOfRunes(team) : std::vector<int>()) {
        modifier->Level = rune_level;
        act();
    }
    // True means accepted. Its conditions or its chance may still have kept it from acting.
    return true;
}

void CombatEffectResolver::AddModifierToLifetimeStack(IComModifierRecipientBase& recipient,
                                                      std::shared_ptr<ICombatModifierBase> modifier) {
    // Looking up creates missing entries, so a null stack means that this is the first modifier of
    // its type for this recipient and phase. A second Stun joins the stack of the first.
    Stack& stack =
        RecipientModifierLifetimeStacks[LifeOf(&recipient).Id()][modifier->LifetimePhase][modifier->InstanceEnumType];
    if (stack)
        stack->AddModifier(std::move(modifier));
    else
        stack = CombatModifierStackBase::Make(std::move(modifier));
}

// ---- Lasting modifiers ----

std::vector<CombatEffectResolver::Stack> CombatEffectResolver::StacksOf(
    const IComModifierRecipientBase* recipient, std::optional<ModifierLifetimePhase> phase) const {
    std::vector<Stack> stacks;
    // find() instead of [], so that asking about a recipient doesn't create an entry. The shared
    // pointers in the result keep stacks alive even if the recipient is unregistered while they
    // act.
    const auto phases = RecipientModifierLifetimeStacks.find(LifeOf(recipient).Id());
    if (phases == RecipientModifierLifetimeStacks.end()) return stacks;
    for (const auto& [stacks_phase, kinds] : phases->second)
        if (!phase || *phase == stacks_phase)
            for (const auto& [type, stack] : kinds)
                if (stack) stacks.push_back(stack);
    return stacks;
}

void CombatEffectResolver::ExecuteLifetimePhaseReapplication(IComModifierRecipientBase* recipient,
                                                             ModifierLifetimePhase phase) {
    // Comes first, so that effects the recipient has missed can take part in this very phase.
    if (recipient) ReachNewcomer(*recipient);
    for (const Stack& stack : StacksOf(recipient, phase)) stack->ApplyStack();
}

void CombatEffectResolver::ExecuteLifetimePhaseReapplication(std::span<const engine::Ref<CombatantBase>> recipients,
                                                             ModifierLifetimePhase phase) {
    // Copied, because creatures may join or leave the caller's list while modifiers act.
    for (CombatantBase* recipient : std::vector(recipients.begin(), recipients.end()))
        ExecuteLifetimePhaseReapplication(recipient, phase);
}

// The pointers belong to the stacks and are valid only as long as these hold the modifiers.
std::vector<ICombatModifierBase*> CombatEffectResolver::GetAllCurrentLifetimeModifiers(
    const IComModifierRecipientBase* recipient) const {
    std::vector<ICombatModifierBase*> modifiers;
    // A lifetime of -1, for the whole battle, passes this test too.
    for (const Stack& stack : StacksOf(recipient, {}))
        for (const auto& modifier : stack->Modifiers())
            if (modifier->CurrentLifetime != 0) modifiers.push_back(modifier.get());
    return modifiers;
}

std::vector<ICombatModifierBase*> CombatEffectResolver::GetActiveModifiers(const CombatantBase& combatant) const {
    std::vector<ICombatModifierBase*> modifiers = GetAllCurrentLifetimeModifiers(&combatant);
    if (combatant.Team != ActiveTeam()) return modifiers;
    // No modifier is listed twice: the first list has those with a lifetime other than 0, and
    // EndsWithThisTurn() requires 0.
    for (const Stack& stack : StacksOf(&combatant, {}))
        for (const auto& modifier : stack->Modifiers())
            if (modifier->EndsWithThisTurn()) modifiers.push_back(modifier.get());
    return modifiers;
}

void CombatEffectResolver::ClearLifetimeModifiers(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase,
                                                  bool includePersistent, bool removeModifierEffects) {
    // StacksOf() expects no phase, rather than Invalid, for all phases.
    const auto wanted = phase == ModifierLifetimePhase::Invalid ? std::nullopt : std::optional(phase);
    for (const Stack& stack : StacksOf(recipient, wanted)) stack->ClearStack(includePersistent, removeModifierEffects);
}

void CombatEffectResolver::ClearLifetimeModifiers(std::span<const engine::Ref<CombatantBase>> recipients,
                                                  ModifierLifetimePhase phase, bool includePersistent,
                                                  bool removeModifierEffects) {
    for (CombatantBase* recipient : std::vector(recipients.begin(), recipients.end()))
        ClearLifetimeModifiers(recipient, phase, includePersistent, removeModifierEffects);
}

// ---- Recipients ----

void CombatEffectResolver::RegisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient) {
    auto& recipients = ModifierRecipients[size_t(scope)];
    // Registering twice has no effect. A duplicate would receive each modifier twice.
    if (!engine::Contains(recipients, LifeOf(recipient), &engine::Ref<IComModifierRecipientBase>::GetLife))
        recipients.push_back(recipient);
}

void CombatEffectResolver::UnregisterCombatModifierRecipient(ModifierScope scope,
                                                             IComModifierRecipientBase* recipient) {
    const engine::Life life = LifeOf(recipient);
    std::erase_if(ModifierRecipients[size_t(scope)], [&](const auto& other) { return other.GetLife() == life; });
    // The stacks aren't divided by scope, so leaving one scope drops them all, even if the
    // recipient is still registered in another. They go without a call to ClearStack().
    RecipientModifierLifetimeStacks.erase(life.Id());
}

void modifier_recipients::Register(ModifierScope scope, IComModifierRecipientBase* recipient) {
    if (auto* resolver = CombatEffectResolver::Instance()) resolver->RegisterCombatModifierRecipient(scope, recipient);
}

// Does nothing if there is no resolver.
void modifier_recipients::Unregister(ModifierScope scope, IComModifierRecipientBase* recipient) {
    if (!CombatEffectResolver::IsNull())
        CombatEffectResolver::Instance()->UnregisterCombatModifierRecipient(scope, recipient);
}

}  // namespace game
