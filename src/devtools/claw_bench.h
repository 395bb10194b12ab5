#pragma once
// For developers: a claw machine into which buttons drop orbs and boxes. ./play --scene collectables

#include "board/claw/single_spawners.h"
#include "board/core/tutorial_spawner.h"
#include "engine/scene/reference.h"

namespace game {

class ClawBench final : public engine::Component {
public:
    void DropOrb();  // in turn fire, water and earth
    void DropBox();  // the box opens when the claw has brought it up
    void Close();    // hides an opened box and its contents

private:
    void Open(ICollectable* box, const ICollectable::CollectableEventargs& e);

    engine::Ref<ElementTutorialSpawner> lesson;
    engine::Ref<TutorialSpawner> boxes;
    engine::Ref<engine::Object> opening;  // shows a box opening, and its contents
    size_t orbs_ = 0;

    DESCRIBE(ClawBench, base(Component), fields(lesson, boxes, opening), method(DropOrb, DropBox, Close))
};

}  // namespace game
