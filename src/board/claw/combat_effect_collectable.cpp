/*
 * Collecting a thing runs a chain of coroutines: an orb first raises the collector's count, then
 * the shared step runs the base processing and applies the combat effect, if one is set.
 */
#include "board/claw/combat_effect_collectable.h"

#include "board/core/collection_system_base.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CombatEffectCollectable)
REGISTER(OrbCollectable)
REGISTER(SpecialCollectable)

engine::Routine CombatEffectCollectable::ProcessCoroutine(bool) {
    if (Processed) co_return;  // already processed through a link: it mustn't act twice
    co_await CollectableBase::ProcessCoroutine(true);
    if (CombatEffectReference) CombatEffectReference->AddCombatEffect();
}

engine::Routine OrbCollectable::ProcessCoroutine(bool) {
    // The awaited routine tests Processed too, but only after this count, so the orb needs a test
    // of its own.
    if (!Processed && !CollectionSystemBase::IsNull())
        if (ICollector* collector = CollectionSystemBase::Instance()->Collector)
            collector->IncrementItemSpawnCount(SpecialIncrementValue);
    co_await CombatEffectCollectable::ProcessCoroutine(true);
}

}  // namespace game
