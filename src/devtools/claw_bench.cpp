/*
 * Runs a claw machine for trying out its contents. Buttons spawn orbs or boxes; a box that has
 * been processed calls Open(), which shows the opening scene until Close() hides it.
 */
#include "devtools/claw_bench.h"

#include <array>

#include "board/claw/claw_items.h"

namespace game {

REGISTER(ClawBench)

void ClawBench::DropOrb() {
    constexpr std::array kElements = {ElementType::Fire, ElementType::Water, ElementType::Earth};
    // Counts through the elements and starts over: orbs 0, 1, 2 and 3 are fire, water, earth and
    // fire.
    lesson->SetElement(kElements[orbs_++ % kElements.size()]);
    lesson->Start(lesson->Spawn(nullptr));
}

void ClawBench::DropBox() {
    boxes->Start(boxes->Spawn([this](const std::vector<engine::Object*>& made) {
        // The boxes exist only once the spawner calls back, so this is the first moment to
        // subscribe to them.
        for (engine::Object* box : made) box->Get<MysteryBoxCollectable>()->ProcessedEvent.Add(this, &ClawBench::Open);
    }));
}

void ClawBench::Open(ICollectable*, const ICollectable::CollectableEventargs&) {
    opening->SetActive(true);
}

void ClawBench::Close() {
    opening->Get<MysteryBoxAnimation>()->ResultsScreen->SetActive(false);
    opening->SetActive(false);
}

}  // namespace game
