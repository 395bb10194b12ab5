/*
 * Hides the choices, waits for both conditions in turn, then shows them all together.
 */
#include "battle/results/choices.h"

#include "engine/ui/deliberate.h"

namespace game {

engine::Routine ShowAfterTappingStops(std::vector<engine::Ref<engine::Object>> choices, float pause, float wait) {
    for (const auto& choice : choices) choice->SetActive(false);
    // Counted in real time, because game time stands still while a battle is paused.
    co_await engine::RealSeconds(wait);
    co_await engine::Until([pause] { return engine::Input::HasStoppedTapping(pause); });
    constexpr double kTimeToArrive = 0.4;  // seconds
    for (const auto& choice : choices) {
        choice->SetActive(true);
        engine::Deliberate::RenewAll(choice.Get(), kTimeToArrive);
    }
}

}  // namespace game
