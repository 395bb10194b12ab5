/*
 * Processes a collectable along with everything linked to it, picks the roll table of a spawner,
 * and fills a container in passes until its limit reports that it is full.
 */
#include "board/core/collectable.h"

#include "board/claw/collectable_link.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "engine/scene/reference.h"
#include "loot/loot_tables.h"

namespace game {

engine::Routine ICollectable::ProcessCoroutine(bool) {
    if (Processed) co_return;
    // Set before the links are followed, so that a ring of links comes to an end: if A links to B
    // and B back to A, B finds A already processed.
    Processed = true;
    ProcessedEvent.Raise(this, {this});
    for (const engine::Ref<CollectableLink> link : GetObject()->GetAll<CollectableLink>()) {
        ICollectable* connected = link ? link->ConnectedCollectable.Get() : nullptr;
        if (connected && !connected->Processed) co_await connected->ProcessCoroutine(true);
    }
}

void ICollectableSpawner::Initialise(const CollectionConfigTableEntry* Config, const std::string&) {
    if (CollectableLootOverride.empty() && !Config) return;
    const std::string& table = CollectableLootOverride.empty() ? Config->MainSpawnTableName : CollectableLootOverride;
    DefaultSpawnTable = CollectionRollTables::Instance()->GetTable(table);
}

engine::Routine ICollectableContainer::FillContainerCoroutine() {
    // LimitHit isn't cleared here: if it is still set, no pass runs and the container counts as
    // full at once.
    ContainerFull = false;
    while (!LimitHit) co_await FillContainerInternalCoroutine();
    ContainerFull = true;
}

void ICollectableContainer::OnStart() {
    if (!ContainerLimit) return;
    ContainerLimit->ContainerAtLimitEvent.Add(this, &ICollectableContainer::ContainerAtLimit);
    ContainerLimit->ContainerUnderLimitEvent.Add(this, &ICollectableContainer::ContainerUnderLimit);
}

}  // namespace game
