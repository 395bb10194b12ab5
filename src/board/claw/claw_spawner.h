#pragma once
// Base class for spawners of the claw game. They copy templates that a loot table names; the template's tag says what
// kind of thing it is.

#include <optional>

#include "board/core/collectable.h"
#include "content/types/effect_type.h"
#include "content/types/vocabulary.h"
#include "loot/roll_table.h"

namespace game {

class ClawSpawner : public ICollectableSpawner {
protected:
    using Made = std::vector<engine::Object*>;

    // Returns the templates that a roll on the table gives.
    static std::vector<engine::Object*> RollTemplates(RollTableBase* table, int picks);
    // Copies a template into the play area. `like`: an object whose rotation the copy gets.
    static engine::Object* Place(const engine::Object* original, engine::Vec3 position,
                                 const engine::Object* like = nullptr);
    static engine::Object* PlacePowerUp(const engine::Object* original, engine::Vec3 position,
                                        const engine::Object* like = nullptr);
    static bool CanSpawnMysteryBox();  // one per battle; none without a battle
    static void NoteMysteryBox();

    // ---- At most three elements, those of the player's team first ----
    std::vector<ElementType> ElementsInUse;
    void UseElementsOfTeam();
    bool AllowElement(ElementType element);
    static std::optional<EffectType> EffectOf(const engine::Object* original);  // nullopt if it has no effect
    static ElementType ElementOf(EffectType effect);                            // None if it isn't the effect of an orb

    DESCRIBE(ClawSpawner, base(ICollectableSpawner))
};

}  // namespace game
