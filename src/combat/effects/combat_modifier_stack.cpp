/*
 * Sorts the modifiers of a stack, picks those that act and drops them once their time is up.
 * Adding a modifier and running the stack both go through SortStack, which renews the conditions
 * and puts the strongest active one first; the choice in CombatModifierStackHighest relies on that
 * order. The owner hears through ReportDepleted when a modifier runs out or the list is emptied.
 */
#include "combat/effects/combat_modifier_stack.h"

#include <algorithm>
#include <tuple>

#include "engine/base/contains.h"

namespace game {

std::shared_ptr<CombatModifierStackBase> CombatModifierStackBase::Make(std::shared_ptr<ICombatModifierBase> modifier) {
    std::shared_ptr<CombatModifierStackBase> stack;
    if (modifier->StackType == ModifierStackType::All) stack = std::make_shared<CombatModifierStackAll>();
    if (modifier->StackType == ModifierStackType::Highest) stack = std::make_shared<CombatModifierStackHighest>();
    if (!stack) return nullptr;
    stack->StackOwner = modifier->RecipientBase();
    stack->StoredModifierType = modifier->InstanceEnumType;
    // The owner and type are read before this, because the move leaves `modifier` empty.
    stack->AddModifier(std::move(modifier));
    return stack;
}

bool CombatModifierStackBase::Holds(const ICombatModifierBase& modifier) const {
    return std::ranges::any_of(ModifiersList, [&](const auto& held) { return held.get() == &modifier; });
}

void CombatModifierStackBase::ReportDepleted() {
    if (StackOwner) StackOwner->ModifierDepleted(StoredModifierType);
}

void CombatModifierStackBase::AddModifier(std::shared_ptr<ICombatModifierBase> modifier) {
    ModifiersList.push_back(std::move(modifier));
    SortStack();
}

void CombatModifierStackBase::SortStack() {
    for (const auto& modifier : List(ModifiersList)) modifier->SetActiveBasedOnMatches();
    // Active ones come first whatever their value: an active 3 precedes an inactive 5. Equal
    // values are ordered by the longer CurrentLifetime, and full ties keep their order.
    std::ranges::stable_sort(ModifiersList, std::ranges::greater(), [](const auto& modifier) {
        return std::tuple(modifier->IsActive, modifier->Value(), modifier->CurrentLifetime);
    });
    SortStackInternal();
}

void CombatModifierStackBase::ApplyStack() {
    // A spent modifier stays listed until the next run. An active one with a CurrentLifetime of 2
    // acts and drops to 1, acts again, drops to 0 and is reported, and is erased here on the third
    // run without acting.
    std::erase_if(ModifiersList,
                  [](const auto& modifier) { return !modifier->IsPersistent() && modifier->CurrentLifetime == 0; });
    SortStack();

    // Modifiers that are added while these act wait until their phase comes again. Removed ones no longer act.
    const List present = ModifiersList;
    List acting;
    GetCurrentActiveModifiers(acting);
    for (const auto& modifier : acting)
        if (Holds(*modifier)) modifier->ApplyLifetimeModifier();
    // Inactive modifiers lose a turn too, and so do those removed meanwhile, but only ones still
    // held are reported.
    for (const auto& modifier : present)
        if (!modifier->IsPersistent() && --modifier->CurrentLifetime == 0 && Holds(*modifier)) ReportDepleted();
}

void CombatModifierStackBase::RemoveModifiers(bool includePersistent) {
    for (const auto& modifier : List(ModifiersList))
        if (includePersistent || !modifier->IsPersistent()) modifier->ForceRemoveModifier();
}

void CombatModifierStackBase::ClearStack(bool includePersistent, bool removeModifierEffects) {
    if (removeModifierEffects) RemoveModifiers(includePersistent);
    std::erase_if(ModifiersList, [&](const auto& modifier) { return includePersistent || !modifier->IsPersistent(); });
    // Reports even if the list was empty before, whereas End reports only after it has removed
    // something.
    if (ModifiersList.empty()) ReportDepleted();
}

void CombatModifierStackBase::End(const List& ended) {
    const auto has_ended = [&ended](const auto& modifier) { return engine::Contains(ended, modifier); };
    for (const auto& modifier : List(ModifiersList))
        if (has_ended(modifier)) modifier->ForceRemoveModifier();
    if (std::erase_if(ModifiersList, has_ended) > 0 && ModifiersList.empty()) ReportDepleted();
}

void CombatModifierStackHighest::GetCurrentActiveModifiers(List& list) const {
    // The sort puts active ones in front, so an inactive front means that none can act.
    if (!ModifiersList.empty() && ModifiersList.front()->IsActive) list.push_back(ModifiersList.front());
}

void CombatModifierStackHighest::SortStackInternal() {
    for (size_t i = 1; i < ModifiersList.size(); ++i) ModifiersList[i]->IsActive = false;
}

void CombatModifierStackAll::GetCurrentActiveModifiers(List& list) const {
    std::ranges::copy_if(ModifiersList, std::back_inserter(list),
                         [](const auto& modifier) { return modifier->IsActive; });
}

}  // namespace game
