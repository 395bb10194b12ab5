#include "board/claw/trigger_zones.h"

#include <algorithm>

#include "engine/scene/reference.h"

namespace game {

REGISTER(TriggerContainerLimit)
REGISTER(TriggerSpawnPoint)

namespace {

using Things = std::vector<engine::Ref<ICollectable>>;

// Returns true if the thing wasn't in the list yet.
bool Add(Things& things, const engine::Collider2D& who) {
    auto* thing = who.GetObject()->GetInParents<ICollectable>();
    if (!thing || std::ranges::count(things, thing, &engine::Ref<ICollectable>::Get)) return false;
    things.emplace_back(thing);
    return true;
}

// Also removes things that were destroyed in the zone. Returns true if the collider belongs to a thing.
bool Remove(Things& things, const engine::Collider2D& who) {
    const auto* thing = who.GetObject()->GetInParents<ICollectable>();
    std::erase_if(things, [&](const auto& one) { return !one || one.Get() == thing; });
    return thing != nullptr;
}

}  // namespace

void TriggerContainerLimit::OnZoneEntered(engine::Collider2D& who) {
    if (Add(CollectablesInTrigger, who)) OnContainerAtLimit();
}
void TriggerContainerLimit::OnZoneLeft(engine::Collider2D& who) {
    Remove(CollectablesInTrigger, who);
    if (CollectablesInTrigger.empty()) OnContainerUnderLimit();
}

void TriggerSpawnPoint::OnZoneEntered(engine::Collider2D& who) {
    if (Add(OccupyingObjects, who)) IsOccupied = true;
}
void TriggerSpawnPoint::OnZoneLeft(engine::Collider2D& who) {
    if (Remove(OccupyingObjects, who) && OccupyingObjects.empty()) IsOccupied = false;
}

}  // namespace game
