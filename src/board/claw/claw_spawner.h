#pragma once
// What the spawners of the claw game have in common. They copy templates that a loot table names; the template's tag
// says what kind of thing it is.

#include <optional>

#include "board/core/collectable.h"
#include "content/types/effect_type.h"
#include "content/types/vocabulary.h"
#include "loot/roll_table.h"

namespace game {

class ClawSpawner : public ICollectableSpawner {
protected:
    using Made = std::vector<engine::Object*>;

    // Templates that one roll gives, chance and rules applied.
    static std::vector<engine::Object*> RollTemplates(RollTableBase* table, int picks);
    // Where new things belong. `like`: turned as this one, too.
    static engine::Object* Place(const engine::Object* original, engine::Vec3 position,
                                 const engine::Object* like = nullptr);
    static engine::Object* PlacePowerUp(const engine::Object* original, engine::Vec3 position,
                                        const engine::Object* like = nullptr);
    static bool CanSpawnMysteryBox();  // one for a battle
    static void NoteMysteryBox();

    // ---- No more than three elements at a time, those of the player's team first ----
    std::vector<ElementType> ElementsInUse;
    void UseElementsOfTeam();
    bool AllowElement(ElementType element);
    static std::optional<EffectType> EffectOf(const engine::Object* original);  // none when it has none at all
    static ElementType ElementOf(EffectType effect);                            // None: it isn't an orb's

    DESCRIBE(ClawSpawner, base(ICollectableSpawner))
};

}  // namespace game
