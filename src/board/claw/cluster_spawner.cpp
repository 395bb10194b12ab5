/*
 * Rolls once for each spawn location and fills the cluster bodies that come up with gems. Spawn
 * prepares and rolls DefaultSpawnTable, SpawnOne copies the template according to its tag, and
 * FillCluster rolls GemSpawnTable for the slots. Before a roll, PrepareRoll updates which element
 * tables may drop. It relies on ElementsInUse, which persists between spawns, so elements admitted
 * once stay admitted.
 */
#include "board/claw/cluster_spawner.h"

#include "board/claw/collectable_cluster.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"
#include "loot/loot_tables.h"

namespace game {

REGISTER(ClusterSpawner)

void ClusterSpawner::Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) {
    ClawSpawner::Initialise(Config, SpawnTableOverride);
    // The team's elements must be in the list before the first roll, or ChooseGems could give
    // their slots to others.
    UseElementsOfTeam();
    if (!GemTableOverride.empty()) GemSpawnTable = CollectionRollTables::Instance()->GetTable(GemTableOverride);
}

// Chooses the gems. Unless one of them has no effect, also registers HandlePreResultEvaluation, which limits mystery
// boxes. Call this before each roll, because a roll removes that listener.
void ClusterSpawner::PrepareRoll(RollTableBase* table) {
    if (!ChooseGems() || !table) return;
    table->RegisterObjectPreRoll<TemplateObject>(
        this, [this](RollTableObjectBase& entry) { HandlePreResultEvaluation(entry); });
}

// Enables only gems of allowed elements. Each element has its own table inside the gem table. Returns false if a gem
// has no effect.
bool ClusterSpawner::ChooseGems() {
    // Without a gem table there is nothing to choose, but true still lets PrepareRoll register the
    // mystery box limit.
    if (!GemSpawnTable) return true;
    for (const auto& entry : GemSpawnTable->GetContents()) {
        auto* reference = dynamic_cast<RollTableReferenceObject*>(entry.get());
        if (!reference || !reference->LootTable) continue;
        for (const auto& gem : reference->LootTable->GetContents()) {
            const auto* named = dynamic_cast<const TemplateObject*>(gem.get());
            if (!named || !named->TemplateToInstantiate) continue;
            const std::optional<EffectType> effect = EffectOf(named->TemplateToInstantiate);
            if (!effect) return false;
            const ElementType element = ElementOf(*effect);
            // Switches the whole element table, not the single gem. AllowElement can claim a slot
            // here, so table order matters: with Fire and Water in use and tables for Dark, Light
            // and Fire, Dark becomes the third element, Light is switched off and Fire stays on.
            if (element != ElementType::None) reference->DropEnabled = AllowElement(element);
        }
    }
    return true;
}

// SpawnOne notes a box between two rolls, so the evaluation for the next location already sees it
// and switches boxes off.
void ClusterSpawner::HandlePreResultEvaluation(RollTableObjectBase& sender) {
    const auto* named = dynamic_cast<const TemplateObject*>(&sender);
    if (named && named->TemplateToInstantiate && named->TemplateToInstantiate->Tag() == "mystery_box")
        sender.DropEnabled = CanSpawnMysteryBox();
}

engine::Routine ClusterSpawner::Spawn(SpawnCallback callback) {
    if (!DefaultSpawnTable) co_return;
    for (const auto& point : SpawnLocations)
        if (point) point->IsOccupied = false;
    Objects spawned;
    for (const auto& point : SpawnLocations) {
        if (!point) continue;
        PrepareRoll(DefaultSpawnTable.get());
        for (const engine::Object* original : RollTemplates(DefaultSpawnTable.get(), 1))
            if (engine::Object* item = SpawnOne(original, *point->GetObject())) spawned.push_back(item);
        if (callback) callback(spawned);
    }
    co_await engine::RealSeconds(TimeBetweenSpawns);
}

engine::Object* ClusterSpawner::SpawnOne(const engine::Object* original, const engine::Object& point) {
    const std::string& tag = original->Tag();
    if (tag == "power_up") return PlacePowerUp(original, point.Position(), &point);
    if (tag == "mystery_box") {
        NoteMysteryBox();
        return Place(original, point.Position(), &point);
    }
    if (tag != "cluster") return nullptr;
    engine::Object* copy = Place(original, point.Position(), &point);
    auto* cluster = copy ? copy->Get<CollectableCluster>() : nullptr;
    if (!cluster) return nullptr;
    FillCluster(*cluster);
    return copy;
}

void ClusterSpawner::FillCluster(CollectableCluster& cluster) {
    const auto roll = [this] {
        PrepareRoll(GemSpawnTable.get());
        return RollTemplates(GemSpawnTable.get(), 1);
    };
    Objects gems;
    // A cluster with five slots rolls once if SingleElement is set, and its slots share that
    // result; otherwise it rolls five times, null slots included.
    if (cluster.SingleElement) gems = roll();
    for (const auto& slot : cluster.CollectableTransforms) {
        if (!cluster.SingleElement) gems = roll();
        if (!slot) continue;
        for (const engine::Object* original : gems) {
            engine::Object* gem = engine::CopyAt(original, slot->Position());
            gem->SetRotation(slot->Rotation());
            gem->SetParent(slot);
            // Registering the gem lets the cluster's Collect and ProcessCoroutine pass on to it.
            if (auto* collectable = gem->Get<ICollectable>()) cluster.AddCollectable(collectable);
        }
    }
}

}  // namespace game
