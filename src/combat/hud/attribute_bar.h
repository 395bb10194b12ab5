#pragma once
// A creature's health, shield or special as a bar, with the numbers on it. What is lost stays pale for a moment, and
// then drains away.

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace game {

class AttributeBar final : public engine::Component {
public:
    engine::Ref<engine::Image> Background;
    engine::Ref<engine::Slider> HPBar, CriticalBar;
    engine::Ref<engine::Slider> Rest;  // the pale part
    engine::Ref<engine::Object> FullBarIndicator, LowBarIndicator, LowBarIndicatorAnim, DeathIndicatorAnim;
    engine::Ref<engine::Text> Value;
    float LowBarPercentage = 0.5f, DeathPercentage = 0.2f;  // parts of the bar

    void Initialise(int current, int max);
    int Current() const { return _Current; }
    void SetCurrent(int current);  // 0 to the maximum
    int Max() const { return max_; }
    void SetMax(int max) { max_ = max; }  // shown with the next value

    DESCRIBE(AttributeBar, base(Component),
             fields(Background, HPBar, CriticalBar, Rest, FullBarIndicator, LowBarIndicator, LowBarIndicatorAnim,
                    DeathIndicatorAnim, Value, LowBarPercentage, DeathPercentage))

private:
    void ShowRest(float fraction);

    int max_ = 0, _Current = 0;
    bool has_shown_ = false;
};

}  // namespace game
