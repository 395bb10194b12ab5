/*
 * Runs what special claw items do when taken or opened. A power-up leaves the PowerupsInPlay count
 * before its base coroutine runs.
 */
#include "board/claw/claw_items.h"

#include "board/core/collection_system_base.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(PowerupCollectable)
REGISTER(MysteryBoxCollectable)
REGISTER(MysteryBoxAnimation)

engine::Routine PowerupCollectable::ProcessCoroutine(bool) {
    // Testing Processed first keeps a power-up that is already processed from lowering the count
    // again.
    if (!Processed && !CollectionSystemBase::IsNull()) --CollectionSystemBase::Instance()->PowerupsInPlay;
    co_await CombatEffectCollectable::ProcessCoroutine(true);
}

engine::Routine MysteryBoxCollectable::ProcessCoroutine(bool) {
    co_await CollectableBase::ProcessCoroutine(true);
}

void MysteryBoxAnimation::ShowResults() {
    if (ResultsScreen) ResultsScreen->SetActive(true);
}

}  // namespace game
