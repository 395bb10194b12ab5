#pragma once
// A speaker of a dialogue, whose face shows emotions. The templates are in assets/templates/characters/.

#include <string>
#include <string_view>
#include <vector>

#include "bodies/figure.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/scene/sprite_field.h"
#include "engine/ui/image.h"

namespace game {

struct EmotionKeyValuePair {
    std::string EmotionName;  // "startled"
    bodies::Face Face = bodies::Face::Calm;
    engine::Sprite Image;  // used where ImageComponent is an Image

    DESCRIBE(EmotionKeyValuePair, fields(EmotionName, Face, Image))
};

class Character final : public engine::Component {
public:
    void SetEmotion(std::string_view EmotionName);           // at once; no-op for an unknown emotion
    engine::Routine ChangeEmotion(std::string EmotionName);  // with an animation

    bool IsPainted(std::string_view EmotionName) const;  // also true if nothing is being painted

    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<engine::Graphic> ImageComponent;  // a Figure, or an Image
    std::vector<EmotionKeyValuePair> EmotionImages;

    DESCRIBE(Character, base(Component), fields(AnimatorComponent, ImageComponent, EmotionImages))

private:
    const EmotionKeyValuePair* Find(std::string_view emotion) const;
};

}  // namespace game
