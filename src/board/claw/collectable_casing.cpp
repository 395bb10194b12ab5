/*
 * Manages a shell made of parts found among the object's children. CacheComponents has to fill
 * Parts first, because the casing's other methods work on that list and do nothing while it is
 * empty.
 */
#include "board/claw/collectable_casing.h"

#include "engine/base/random.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CollectableCasingPart)
REGISTER(CollectableCasing)

void CollectableCasingPart::DisableCollectablePart() {
    if (Collider) Collider->SetEnabled(false);
    if (Renderer) Renderer->GetObject()->SetActive(false);
    if (Particle) Particle->Play();
}

void CollectableCasing::CacheComponents() {
    Parts.clear();
    for (CollectableCasingPart* part : GetObject()->GetAllInChildren<CollectableCasingPart>()) Parts.emplace_back(part);
}

void CollectableCasing::DeactivateRandomNumberOfColliders() {
    // The upper bound is exclusive: with four parts the call draws from 1 to 4.
    if (!Parts.empty()) DeactivateRandomColliders(engine::RandomInt(1, int(Parts.size()) + 1));
}

void CollectableCasing::DeactivateRandomColliders(int NumCollidersToDeactivate) {
    for (int left = std::clamp(NumCollidersToDeactivate, 0, int(Parts.size())); left > 0; --left)
        DeactivateRandomCollider();
}

void CollectableCasing::DeactivateRandomCollider() {
    if (Parts.empty()) return;
    const auto part = Parts.begin() + engine::RandomInt(0, int(Parts.size()));
    if (*part) (*part)->GetObject()->SetActive(false);
    // A removed part can't be drawn twice, and DisableAllParts won't play its particles later.
    Parts.erase(part);
}

void CollectableCasing::DisableAllParts() {
    for (const auto& part : Parts)
        if (part) part->DisableCollectablePart();
}

}  // namespace game
