#pragma once
// The banner that announces the use of a consumable. The effect of the consumable waits for AnimWaitFinished.

#include <string>

#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ItemActivationFX final : public engine::Component {
public:
    engine::Ref<engine::Animator> ItemAnims;
    engine::Ref<engine::Text> Text1, Text2;
    engine::Ref<engine::Image> ItemIcon;
    bool AnimWaitFinished = true;

    void StartItemFX(const std::string& top, const std::string& bottom, unsigned pid);
    void AnimationWaitFinished() { AnimWaitFinished = true; }
    void OnDisable() override { AnimWaitFinished = true; }  // otherwise a hidden banner would hold up the effect

    static inline const engine::Expects<ItemActivationFX> expects{{"Start", {"AnimationWaitFinished"}}};
    DESCRIBE(ItemActivationFX, base(Component), fields(ItemAnims, Text1, Text2, ItemIcon),
             method(AnimationWaitFinished))
};

}  // namespace game
