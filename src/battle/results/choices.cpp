#include "battle/results/choices.h"

#include "engine/core/clock.h"
#include "engine/ui/deliberate.h"

namespace game {

engine::Routine ShowAfterTappingStops(std::vector<engine::Ref<engine::Object>> choices, float wait) {
    for (const auto& choice : choices) choice->SetActive(false);
    co_await engine::RealSeconds(wait);
    co_await engine::Until(engine::Input::HasStoppedTapping);
    // A player who taps slowly but steadily would hit a button before they have seen that there is a choice. For them,
    // the buttons ignore taps a little longer.
    constexpr double kLongestPause = 1.5, kExtraTime = 0.6;  // seconds
    const bool is_still_tapping = engine::Clock::RealNow() - engine::Input::PressedAt() < kLongestPause;
    for (const auto& choice : choices) {
        choice->SetActive(true);
        if (is_still_tapping) engine::Deliberate::RenewAll(choice.Get(), kExtraTime);
    }
}

}  // namespace game
