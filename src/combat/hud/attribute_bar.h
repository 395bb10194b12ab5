#pragma once
// A bar for a creature's health, shield or special. Some bars also show the numbers, or the part that was just lost: it
// stays visible in a pale colour for a moment, and then drains away.

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace game {

class AttributeBar final : public engine::Component {
public:
    engine::Ref<engine::Image> Background;
    engine::Ref<engine::Slider> HPBar, CriticalBar;
    engine::Ref<engine::Slider> Rest;  // the lost part, in a pale colour
    engine::Ref<engine::Object> FullBarIndicator, LowBarIndicator, LowBarIndicatorAnim, DeathIndicatorAnim;
    engine::Ref<engine::Text> Value;
    float LowBarPercentage = 0.5f, DeathPercentage = 0.2f;  // as fractions of the full bar

    void Initialise(int current, int max);
    int Current() const { return _Current; }
    void SetCurrent(int current);  // limited to the range from 0 to Max()
    int Max() const { return max_; }
    void SetMax(int max) { max_ = max; }  // takes effect with the next SetCurrent()

    DESCRIBE(AttributeBar, base(Component), fields(HPBar, Background, Value, LowBarPercentage, DeathPercentage),
             optional(CriticalBar, Rest, FullBarIndicator, LowBarIndicator, LowBarIndicatorAnim, DeathIndicatorAnim))

private:
    void ShowRest(float fraction);

    int max_ = 0, _Current = 0;
    bool has_shown_ = false;
};

}  // namespace game
