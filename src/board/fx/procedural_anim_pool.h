#pragma once
// The things that fly from the board to the fight: a fixed number of each kind, used again and again.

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
    engine::Ref<engine::Object> ActiveTransform, InactiveTransform;  // hold those that fly, and those that wait

    void Initialise(const DropCollectionConfigTableEntry* config);
    engine::Object* RequestObject(ParticleType type);  // null: all of them fly
    engine::Object* RequestElementObject(ElementType) { return RequestObject(ParticleType::Elemental); }
    engine::Object* RequestElementalCEPAObect(ElementType element, EffectType& effectType);  // dressed for it
    void ReleaseObject(ParticleType type, engine::Object* object);

    DESCRIBE(ProceduralAnimPool, base(Component),
             fields(AnimPoolData, ElementSprites, ActiveTransform, InactiveTransform))

private:
    engine::OrderedMap<ParticleType, std::vector<engine::Ref<engine::Object>>> AvailableAnimPool;
};

}  // namespace game
