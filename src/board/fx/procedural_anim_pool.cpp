/*
 * Keeps a list of waiting objects for each particle kind. Initialise must run first, because it
 * creates the lists and fills them with copies. A request takes an object from the front of its
 * list and moves it under the active parent, and ReleaseObject puts it at the back under the
 * inactive one. The pool never grows on demand, so a request fails when its list is empty.
 */
#include "board/fx/procedural_anim_pool.h"

#include <algorithm>
#include <numeric>

#include "content/tables/drop_collection_config_data_table.h"
#include "engine/scene/template.h"
#include "engine/view/renderer.h"

namespace game {

using engine::Object;

REGISTER(ProceduralAnimPool)

void ProceduralAnimPool::Initialise(const DropCollectionConfigTableEntry* config) {
    AvailableAnimPool.Clear();
    for (const AnimData& kind : AnimPoolData) {
        // Creates the list even if no copies follow; ReleaseObject accepts only kinds that have
        // one.
        std::vector<engine::Ref<Object>>& waiting = AvailableAnimPool[kind.Type];
        int count = kind.MaxPooledObjects;
        // The sum replaces MaxPooledObjects: depths of 2, 3 and 1 give 6 objects. Without a config
        // the fixed number applies.
        if (kind.Type == ParticleType::DangerZone && config)  // one for each tile of the zone
            count = std::accumulate(config->DangerZoneDepthValues.begin(), config->DangerZoneDepthValues.end(), 0);
        Object* place = InactiveTransform ? InactiveTransform.Get() : GetObject();
        for (int i = 0; i < count && kind.AnimObject; ++i) waiting.push_back(engine::Copy(kind.AnimObject, place));
    }
}

Object* ProceduralAnimPool::RequestObject(ParticleType type) {
    std::vector<engine::Ref<Object>>* waiting = AvailableAnimPool.Find(type);
    if (!waiting || waiting->empty()) return nullptr;
    Object* object = waiting->front();
    waiting->erase(waiting->begin());
    if (object) object->SetParent(ActiveTransform ? ActiveTransform.Get() : GetObject(), engine::Keep::Local);
    return object;
}

Object* ProceduralAnimPool::RequestElementalCEPAObect(ElementType element, EffectType& effectType) {
    // Set first, so that the early return below leaves a defined value, even for a listed element
    // when no object is free.
    effectType = EffectType::Invalid;
    Object* object = RequestObject(ParticleType::Elemental);
    const auto look = std::ranges::find(ElementSprites, element, &ElementalBlockSprite::Element);
    if (!object || look == ElementSprites.end()) return object;
    effectType = look->EffectType;
    if (auto* picture = object->GetInChildren<engine::SpriteRenderer>(true)) {
        picture->SetSprite(look->AnimatingSprite);
        // Clears any offset that an earlier use left on the picture.
        picture->GetObject()->SetLocalPosition({});
    }
    return object;
}

// Pass the kind the object was requested with, and release it once: neither is checked, and an
// object listed twice could be handed out to two users.
void ProceduralAnimPool::ReleaseObject(ParticleType type, Object* object) {
    std::vector<engine::Ref<Object>>* waiting = AvailableAnimPool.Find(type);
    if (!waiting || !object) return;
    waiting->push_back(object);
    object->SetParent(InactiveTransform ? InactiveTransform.Get() : GetObject(), engine::Keep::Local);
    object->SetLocalPosition({});
}

}  // namespace game
