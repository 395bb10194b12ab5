#include "board/claw/trigger_zones.h"

#include <algorithm>

#include "engine/scene/reference.h"

namespace game {

REGISTER(TriggerContainerLimit)
REGISTER(TriggerSpawnPoint)

namespace {

using Things = std::vector<engine::Ref<ICollectable>>;

// Returns true if the collider belongs to a thing that wasn't in the list yet.
bool Add(Things& things, const engine::Collider2D& collider) {
    auto* thing = collider.GetObject()->GetInParents<ICollectable>();
    if (!thing || std::ranges::count(things, thing, &engine::Ref<ICollectable>::Get)) return false;
    things.emplace_back(thing);
    return true;
}

// Also removes things that were destroyed in the zone. Returns true if the collider belongs to a thing.
bool Remove(Things& things, const engine::Collider2D& collider) {
    const auto* thing = collider.GetObject()->GetInParents<ICollectable>();
    std::erase_if(things, [&](const auto& item) { return !item || item.Get() == thing; });
    return thing != nullptr;
}

}  // namespace

void TriggerContainerLimit::OnZoneEntered(engine::Collider2D& collider) {
    if (Add(CollectablesInTrigger, collider)) OnContainerAtLimit();
}
void TriggerContainerLimit::OnZoneLeft(engine::Collider2D& collider) {
    Remove(CollectablesInTrigger, collider);
    if (CollectablesInTrigger.empty()) OnContainerUnderLimit();
}

void TriggerSpawnPoint::OnZoneEntered(engine::Collider2D& collider) {
    if (Add(OccupyingObjects, collider)) IsOccupied = true;
}
void TriggerSpawnPoint::OnZoneLeft(engine::Collider2D& collider) {
    if (Remove(OccupyingObjects, collider) && OccupyingObjects.empty()) IsOccupied = false;
}

}  // namespace game
