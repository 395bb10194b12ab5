#pragma once
// The banner that announces a consumable being used.

#include <string>

#include "engine/core/object.h"

namespace game {

class ItemActivationFX final : public engine::Component {
public:
    bool AnimWaitFinished = true;
    void StartItemFX(const std::string& top, const std::string& bottom, unsigned pid);
    DESCRIBE(ItemActivationFX, base(Component))
};

}  // namespace game
