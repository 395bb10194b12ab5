#pragma once
// What flies up where something happens: damage and healing over the creatures, praise over the board.

#include "combat/vocabulary.h"
#include "engine/core/object.h"

namespace game {

class FlyingNumbers final : public engine::Component {
public:
    void PlayFlyingNumber(FlyingNumberType type, int value, bool reuseLastTypeNumber);
    DESCRIBE(FlyingNumbers, base(Component))
};

class FlyingTexts final : public engine::Component {
public:
    void PlayFlyingText(engine::Vec3 position, int TextIndex);
    DESCRIBE(FlyingTexts, base(Component))
};

}  // namespace game
