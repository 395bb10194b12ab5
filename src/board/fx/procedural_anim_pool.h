#pragma once
// A pool of the objects that fly from the board to the fight, with a fixed number of each kind.

#include <vector>

#include "content/types/effect_type.h"
#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"
#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "engine/scene/sprite_field.h"

namespace game {

struct DropCollectionConfigTableEntry;

DESCRIBED_ENUM(ParticleType, Elemental, Healing, SoftCurrency, HardCurrency, DangerZone)

class ProceduralAnimPool final : public engine::Component {
public:
    using ParticleType = game::ParticleType;
    struct AnimData {
        ParticleType Type = ParticleType::Elemental;
        engine::Ref<engine::Object> AnimObject;
        int MaxPooledObjects = 0;
        DESCRIBE(AnimData, fields(Type, AnimObject, MaxPooledObjects))
    };
    struct ElementalBlockSprite {
        ElementType Element = ElementType::None;
        game::EffectType EffectType = game::EffectType::Invalid;
        engine::Sprite AnimatingSprite;
        DESCRIBE(ElementalBlockSprite, fields(Element, EffectType, AnimatingSprite))
    };
    std::vector<AnimData> AnimPoolData;
    std::vector<ElementalBlockSprite> ElementSprites;
    // New parents of an object when it leaves the pool, and when it returns. Null: the pool's own object.
    engine::Ref<engine::Object> ActiveTransform, InactiveTransform;

    void Initialise(const DropCollectionConfigTableEntry* config);
    engine::Object* RequestObject(ParticleType type);  // null if none is free
    engine::Object* RequestElementObject(ElementType) { return RequestObject(ParticleType::Elemental); }
    // Returns an object, or null if none is free. If ElementSprites has the element, the object gets its picture, and
    // `effectType` its effect; otherwise `effectType` becomes Invalid.
    engine::Object* RequestElementalCEPAObect(ElementType element, EffectType& effectType);
    void ReleaseObject(ParticleType type, engine::Object* object);

    DESCRIBE(ProceduralAnimPool, base(Component), fields(AnimPoolData, ElementSprites),
             optional(ActiveTransform, InactiveTransform))

private:
    engine::OrderedMap<ParticleType, std::vector<engine::Ref<engine::Object>>> AvailableAnimPool;
};

}  // namespace game
