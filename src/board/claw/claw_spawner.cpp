/*
 * Gives claw spawners shared steps: rolling a loot table into templates, copying those into the
 * scene, and deciding which elements may drop. Power-up and mystery box state lives in the
 * CollectionSystemBase instance; without one, copies are still made but neither parented nor
 * counted. ElementsInUse belongs to the spawner object. UseElementsOfTeam has to fill it before
 * the first AllowElement call, because that call hands out the remaining slots.
 */
#include "board/claw/claw_spawner.h"

#include <algorithm>

#include "board/claw/combat_effect_collectable.h"
#include "board/core/collection_system_base.h"
#include "combat/system/combat_flow_base.h"
#include "combat/system/combat_system_base.h"
#include "combat/team/team_base.h"
#include "engine/scene/template.h"

namespace game {

// A null table gives an empty list. Rolled entries that aren't a TemplateObject, or name no
// template, are dropped, so callers can't rely on getting `picks` templates.
std::vector<engine::Object*> ClawSpawner::RollTemplates(RollTableBase* table, int picks) {
    std::vector<engine::Object*> rolled;
    if (!table) return rolled;
    for (const auto& entry : table->Roll(picks))
        if (const auto* named = dynamic_cast<const TemplateObject*>(entry.get()); named && named->TemplateToInstantiate)
            rolled.push_back(named->TemplateToInstantiate);
    return rolled;
}

engine::Object* ClawSpawner::Place(const engine::Object* original, engine::Vec3 position,
                                   const engine::Object* rotated_like) {
    engine::Object* copy = engine::CopyAt(original, position);
    if (!copy) return nullptr;
    if (rotated_like) copy->SetRotation(rotated_like->Rotation());
    if (!CollectionSystemBase::IsNull() && CollectionSystemBase::Instance()->SpawnItemRoot)
        copy->SetParent(CollectionSystemBase::Instance()->SpawnItemRoot);
    return copy;
}

engine::Object* ClawSpawner::PlacePowerUp(const engine::Object* original, engine::Vec3 position,
                                          const engine::Object* rotated_like) {
    engine::Object* copy = Place(original, position, rotated_like);
    // PowerupCollectable::ProcessCoroutine takes this one off again, so a power-up placed with
    // plain Place would make the count too low.
    if (copy && !CollectionSystemBase::IsNull()) ++CollectionSystemBase::Instance()->PowerupsInPlay;
    return copy;
}

bool ClawSpawner::CanSpawnMysteryBox() {
    return !CombatSystemBase::IsNull() && !CombatSystemBase::Instance()->MysteryBoxCollected &&
           !CollectionSystemBase::IsNull() && !CollectionSystemBase::Instance()->MysteryBoxSpawned;
}

void ClawSpawner::NoteMysteryBox() {
    if (!CollectionSystemBase::IsNull()) CollectionSystemBase::Instance()->MysteryBoxSpawned = true;
}

// ---- Elements ----

void ClawSpawner::UseElementsOfTeam() {
    if (CombatSystemBase::IsNull()) return;
    const CombatFlowBase* flow = CombatSystemBase::Instance()->CombatFlow;
    if (!flow || !flow->LeftTeam) return;
    // No cap applies here: a team with four different elements puts all four in the list, and
    // AllowElement then admits no others.
    for (const auto& combatant : flow->LeftTeam->Combatants)
        if (combatant && !std::ranges::count(ElementsInUse, combatant->CombatantElement))
            ElementsInUse.push_back(combatant->CombatantElement);
}

bool ClawSpawner::AllowElement(ElementType element) {
    constexpr size_t kMostElements = 3;
    if (std::ranges::count(ElementsInUse, element)) return true;
    // With Fire and Water in use, asking for Dark adds it as the third and returns true; Light is
    // then refused, while Fire is still allowed.
    if (ElementsInUse.size() >= kMostElements) return false;
    ElementsInUse.push_back(element);
    return true;
}

std::optional<EffectType> ClawSpawner::EffectOf(const engine::Object* original) {
    const auto* collectable = original->Get<CombatEffectCollectable>();
    if (!collectable || !collectable->CombatEffectReference) return std::nullopt;
    return collectable->CombatEffectReference->EffectType;
}

ElementType ClawSpawner::ElementOf(EffectType effect) {
    switch (effect) {
        case EffectType::Orb_Dark:
            return ElementType::Dark;
        case EffectType::Orb_Light:
            return ElementType::Light;
        case EffectType::Orb_Fire:
            return ElementType::Fire;
        case EffectType::Orb_Water:
            return ElementType::Water;
        case EffectType::Orb_Earth:
            return ElementType::Earth;
        default:
            // The spawners take None to mean that the element limit doesn't apply to the item.
            return ElementType::None;
    }
}

}  // namespace game
