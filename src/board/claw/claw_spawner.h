#pragma once
// Base class for spawners of the claw game. Most of them copy templates that a loot table names; the template's tag
// says what kind of thing it is.

#include <optional>

#include "board/core/collectable.h"
#include "content/types/effect_type.h"
#include "content/types/vocabulary.h"
#include "loot/roll_table.h"

namespace game {

class ClawSpawner : public ICollectableSpawner {
protected:
    using Objects = std::vector<engine::Object*>;

    // Rolls on the table `picks` times, and returns the resulting templates.
    static std::vector<engine::Object*> RollTemplates(RollTableBase* table, int picks);
    // Copies a template into the play area. The copy gets the rotation of `rotated_like`, if that isn't null.
    static engine::Object* Place(const engine::Object* original, engine::Vec3 position,
                                 const engine::Object* rotated_like = nullptr);
    static engine::Object* PlacePowerUp(const engine::Object* original, engine::Vec3 position,
                                        const engine::Object* rotated_like = nullptr);
    static bool CanSpawnMysteryBox();  // one per battle; none without a battle
    static void NoteMysteryBox();

    // ---- Elements: those of the player's team, and others until there are three ----
    std::vector<ElementType> ElementsInUse;
    void UseElementsOfTeam();
    bool AllowElement(ElementType element);
    static std::optional<EffectType> EffectOf(const engine::Object* original);  // nullopt if it has no effect
    static ElementType ElementOf(EffectType effect);                            // None if no element's orb has it

    DESCRIBE(ClawSpawner, base(ICollectableSpawner))
};

}  // namespace game
