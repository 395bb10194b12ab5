/*
 * Spawns a batch of rolled items, each at a place meant for its kind. Spawn builds fresh lists of
 * free places and registers the drop filter, then rolls the table. SpawnOne picks the list by the
 * template's tag, takes a place and copies the template there; AddCasing may then wrap orbs and
 * power-ups. An item whose kind has no place left is skipped. ElementsInUse is kept between
 * spawns, so elements admitted once stay admitted.
 */
#include "board/claw/collectable_spawner.h"

#include <numeric>

#include "board/claw/collectable_base.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(CollectableSpawner)

class CollectableSpawner::FreePlaces {
public:
    // Keeps indices into the list instead of copying it, so `places` must outlive this object and
    // stay unchanged meanwhile.
    FreePlaces(const Places& places, bool random) : places_(places), random_(random), remaining_(places.size()) {
        std::iota(remaining_.begin(), remaining_.end(), 0);
    }
    std::optional<engine::Vec3> Take(const engine::Object& spawner) {
        // nullopt means that no place is left, unlike a null entry, which stands for the spawner's
        // position. Without random choice, three places are given out as 0, 1, 2, and a fourth
        // call gets nothing.
        if (remaining_.empty()) return std::nullopt;
        const auto taken = remaining_.begin() + (random_ ? engine::RandomInt(0, int(remaining_.size())) : 0);
        const engine::Object* place = places_[size_t(*taken)];
        remaining_.erase(taken);
        return place ? place->Position() : spawner.Position();
    }

private:
    const Places& places_;
    bool random_;
    std::vector<int> remaining_;
};

void CollectableSpawner::Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) {
    ClawSpawner::Initialise(Config, SpawnTableOverride);
    // Has to precede the first roll, since AllowElement gives free slots to whichever elements are
    // evaluated first.
    UseElementsOfTeam();
}

engine::Routine CollectableSpawner::Spawn(SpawnCallback callback) {
    // The order here must match the numbers SpawnOne passes to `take`: 0 for orbs, 1 for strings,
    // 2 for power-ups, 3 for mystery boxes.
    std::array<FreePlaces, 4> free{FreePlaces(ElementSpawnPositions, RandomElementSpawnLocation),
                                   FreePlaces(ElementStringSpawnPositions, RandomElementStringSpawnLocation),
                                   FreePlaces(PowerUpSpawnPositions, RandomPowerUpSpawnLocation),
                                   FreePlaces(MysteryBoxSpawnPositions, false)};
    // Register again each time: a roll removes its listeners.
    if (DefaultSpawnTable)
        DefaultSpawnTable->RegisterObjectPreRoll<TemplateObject>(
            this, [this](RollTableObjectBase& entry) { HandlePreResultEvaluation(entry); });
    Objects spawned;
    for (const engine::Object* original : RollTemplates(DefaultSpawnTable.get(), TableRollsPerSpawn))
        if (engine::Object* item = SpawnOne(original, free)) spawned.push_back(item);
    if (callback) callback(spawned);
    co_await engine::Seconds(TimeBetweenSpawns);
}

engine::Object* CollectableSpawner::SpawnOne(const engine::Object* original, std::array<FreePlaces, 4>& free) {
    const std::string& tag = original->Tag();
    const auto take = [&](int kind) { return free[size_t(kind)].Take(*GetObject()); };
    if (tag == "element") {
        const auto place = take(0);
        engine::Object* orb = place ? Place(original, *place) : nullptr;
        AddCasing(orb, OrbCasingsToSpawn);
        return orb;
    }
    if (tag == "element_string") {
        const auto place = take(1);
        return place ? Place(original, *place) : nullptr;
    }
    if (tag == "power_up") {
        const auto place = take(2);
        engine::Object* power_up = place ? PlacePowerUp(original, *place) : nullptr;
        AddCasing(power_up, PowerUpCasingsToSpawn);
        return power_up;
    }
    if (tag == "mystery_box") {
        NoteMysteryBox();
        const auto place = take(3);
        return place ? Place(original, *place) : nullptr;
    }
    return nullptr;
}

void CollectableSpawner::AddCasing(engine::Object* item, const Places& casings) {
    if (!item || casings.empty()) return;
    const engine::Object* chosen = casings[size_t(engine::RandomInt(0, int(casings.size())))];
    // Null entries take part in the draw, so a list that mixes them with templates leaves some
    // items bare.
    if (!chosen) return;
    auto* casing = engine::Copy(chosen, item)->Get<CollectableCasing>();
    if (!casing) return;
    casing->CacheComponents();
    // Needs the parts cached just above; with an empty list no gap would be made.
    casing->DeactivateRandomNumberOfColliders();
    if (auto* collectable = item->Get<CollectableBase>()) collectable->Casing = casing;
}

void CollectableSpawner::HandlePreResultEvaluation(RollTableObjectBase& sender) {
    const auto* named = dynamic_cast<const TemplateObject*>(&sender);
    if (!named || !named->TemplateToInstantiate) return;
    if (named->TemplateToInstantiate->Tag() == "mystery_box") sender.DropEnabled = CanSpawnMysteryBox();
    // An item without an effect becomes Invalid and then None, so the element filter leaves its
    // DropEnabled alone.
    const ElementType element = ElementOf(EffectOf(named->TemplateToInstantiate).value_or(EffectType::Invalid));
    if (element != ElementType::None) sender.DropEnabled = AllowElement(element);
}

}  // namespace game
