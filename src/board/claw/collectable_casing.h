#pragma once
// A shell around a thing of the claw game. Its parts break one by one in hard impacts, see CanBreakCasings.

#include "engine/anim/particles.h"
#include "engine/physics/collider.h"
#include "engine/view/renderer.h"

namespace game {

class CollectableCasingPart final : public engine::Component {
public:
    static constexpr const char* kTag = "Casing";  // tag of the part's object

    engine::Ref<engine::Collider2D> Collider;
    engine::Ref<engine::SpriteRenderer> Renderer;
    engine::Ref<engine::Particles> Particle;  // played when the part breaks

    void DisableCollectablePart();

    DESCRIBE(CollectableCasingPart, base(Component), fields(Collider, Renderer, Particle))
};

class CollectableCasing final : public engine::Component {
public:
    std::vector<engine::Ref<CollectableCasingPart>> Parts;

    void CacheComponents();
    void DeactivateRandomNumberOfColliders();  // at least one, so that every shell has a gap; maybe all
    void DeactivateRandomColliders(int NumCollidersToDeactivate);
    void DeactivateRandomCollider();
    void DisableAllParts();

    DESCRIBE(CollectableCasing, base(Component))
};

}  // namespace game
