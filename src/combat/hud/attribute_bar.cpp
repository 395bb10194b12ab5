/*
 * Shows a value as a filled bar, with optional numbers, warning indicators and a trailing bar for
 * what was lost. SetCurrent computes one fraction that drives all of these, and ShowRest decides
 * whether the trailing bar drains or jumps.
 */
#include "combat/hud/attribute_bar.h"

#include "content/localisation/localise_count.h"
#include "engine/anim/motion.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(AttributeBar)

void AttributeBar::Initialise(int current, int max) {
    // The maximum has to be set first, because SetCurrent clamps to it. Clearing has_shown_ makes
    // the trailing bar jump to the first value.
    SetMax(max);
    has_shown_ = false;
    SetCurrent(current);
}

void AttributeBar::SetCurrent(int current) {
    _Current = std::clamp(current, 0, std::max(max_, 0));
    const float fraction = max_ > 0 ? float(_Current) / float(max_) : 0;
    for (const auto& bar : {HPBar, CriticalBar})
        if (bar) bar->SetValue(fraction);
    ShowRest(fraction);
    if (Value) Value->SetContent(WriteCount(_Current) + "/" + WriteCount(std::max(max_, 0)));

    const auto show = [](const engine::Ref<engine::Object>& indicator, bool shown) {
        if (indicator) indicator->SetActive(shown);
    };
    // With the default limits, 100 of 200 is low and 30 of 200 counts as near death instead.
    const bool low = fraction > DeathPercentage && fraction <= LowBarPercentage;
    show(FullBarIndicator, fraction == 1);
    show(LowBarIndicator, low);
    show(LowBarIndicatorAnim, low);
    show(DeathIndicatorAnim, fraction <= DeathPercentage);
}

void AttributeBar::ShowRest(float fraction) {
    const bool drains = has_shown_ && Rest && fraction < Rest->Value();
    has_shown_ = true;
    if (!Rest) return;
    using engine::Slider;
    if (drains) {
        engine::Motion::Change(Rest, &Slider::Value, &Slider::SetValue, fraction, {0.4f, engine::Ease::InOut, 0.35f});
    } else {
        engine::Motion::Stop(Rest);
        Rest->SetValue(fraction);
    }
}

}  // namespace game
