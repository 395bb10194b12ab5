#pragma once
// The things that fly from the board to the fight: a fixed number of each kind, used again and again.

#include <vector>

#include "engine/core/object.h"

namespace game {

struct DropCollectionConfigTableEntry;

DESCRIBED_ENUM(ParticleType, Elemental, Healing, SoftCurrency, HardCurrency, DangerZone)

class ProceduralAnimPool final : public engine::Component {
public:
    using ParticleType = game::ParticleType;

    void Initialise(const DropCollectionConfigTableEntry* config);
    engine::Object* RequestObject(ParticleType type);  // null: all of them fly
    void ReleaseObject(ParticleType type, engine::Object* object);

    DESCRIBE(ProceduralAnimPool, base(Component))
};

}  // namespace game
