#pragma once
// Widgets for a challenge of a battle, and for the player's progress in medals. No screen of the game uses them.

#include "content/localisation/text_localiser.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class BattleChallengeBase;

class ChallengePanel final : public engine::Component {
public:
    engine::Ref<engine::Image> CompleteStamp;
    engine::Ref<TextLocaliser> Prefix, Suffix;
    engine::Ref<engine::Text> Value;

    void Initialise(const BattleChallengeBase* challenge);  // null: changes nothing

    DESCRIBE(ChallengePanel, base(engine::Component), fields(CompleteStamp, Prefix, Suffix, Value))
};

class MedalSlider final : public engine::Component {
public:
    engine::Ref<engine::Object> Handle;
    float StartPos = 0, EndPos = 0;

    void UpdateSlider(float completionPercentage);  // 0 to 1

    DESCRIBE(MedalSlider, base(engine::Component), fields(Handle, StartPos, EndPos))
};

}  // namespace game
