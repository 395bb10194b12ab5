/*
 * Watches a container and calls OnContainerUnderLimit through Limit when it runs low. Entering
 * things are listed, and their ProcessedEvent shortens the list; separately, the collector's event
 * counts grabs that brought nothing. Limit resets both the list and the count.
 */
#include "board/claw/collectable_count_limit.h"

#include <algorithm>

#include "board/core/collection_system_base.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CollectableCountLimit)

void CollectableCountLimit::OnStart() {
    EmptyCollectionCount = 0;
    if (CollectionSystemBase::IsNull()) return;
    if (ICollector* collector = CollectionSystemBase::Instance()->Collector)
        collector->ProcessingCollectablesEvent.Add(this, &CollectableCountLimit::ProcessingCollectables);
}

void CollectableCountLimit::OnZoneEntered(engine::Collider2D& collider) {
    auto* collectable = collider.GetObject()->GetInParents<ICollectable>();
    // A thing with several colliders can enter once for each of them, but is listed once.
    if (!collectable || std::ranges::count(CollectablesInTrigger, collectable, &engine::Ref<ICollectable>::Get)) return;
    CollectablesInTrigger.emplace_back(collectable);
    // Avoids a second subscription if the collectable has entered before.
    collectable->ProcessedEvent.Remove(this, &CollectableCountLimit::CollectableProcessed);
    collectable->ProcessedEvent.Add(this, &CollectableCountLimit::CollectableProcessed);
}

void CollectableCountLimit::CollectableProcessed(ICollectable*, const ICollectable::CollectableEventargs& e) {
    std::erase_if(CollectablesInTrigger, [&](const auto& item) { return !item || item.Get() == e.Collectable; });
    // With a minimum of 2 and five things listed, the third one processed leaves two and triggers
    // the refill.
    if (MinCollectableCount >= int(CollectablesInTrigger.size())) Limit();
}

void CollectableCountLimit::ProcessingCollectables(int CollectableCount) {
    // Grabs of 0, 0, 3 and 0 things give counts of 1, 2, 0 and 1.
    EmptyCollectionCount = CollectableCount != 0 ? 0 : EmptyCollectionCount + 1;
    if (EmptyCollectionCount >= MaxEmptyGrabsBeforeReset) Limit();
}

void CollectableCountLimit::Limit() {
    // Cleared before the call, so things that enter during it stay listed.
    CollectablesInTrigger.clear();
    OnContainerUnderLimit();
    EmptyCollectionCount = 0;
}

}  // namespace game
