#include "battle/results/choices.h"

#include "engine/ui/deliberate.h"

namespace game {

engine::Routine ShowOnceRested(std::vector<engine::Ref<engine::Object>> choices) {
    for (const auto& choice : choices) choice->SetActive(false);
    co_await engine::Until(engine::Input::HasRested);
    for (const auto& choice : choices) choice->SetActive(true);
}

}  // namespace game
