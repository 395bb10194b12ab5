#include "battle/results/choices.h"

#include "engine/core/clock.h"
#include "engine/ui/deliberate.h"

namespace game {

engine::Routine ShowAfterTappingStops(std::vector<engine::Ref<engine::Object>> choices) {
    for (const auto& choice : choices) choice->SetActive(false);
    co_await engine::Until(engine::Input::HasStoppedTapping);
    // A player who taps slowly but steadily would hit a button before they have seen that there is a choice. For them
    // the buttons don't react at once.
    constexpr double kSlowest = 1.5, kToStop = 0.6;  // seconds
    const bool taps_on = engine::Clock::RealNow() - engine::Input::PressedAt() < kSlowest;
    for (const auto& choice : choices) {
        choice->SetActive(true);
        if (taps_on) engine::Deliberate::RenewAll(choice.Get(), kToStop);
    }
}

}  // namespace game
