#pragma once
// For developers: the claw game with all that it can hold. ./play --scene collectables

#include "board/claw/single_spawners.h"
#include "board/core/tutorial_spawner.h"
#include "engine/scene/reference.h"

namespace game {

class ClawBench final : public engine::Component {
public:
    void DropOrb();  // fire, then water, then earth
    void DropBox();  // it opens when it has been brought up
    void Close();    // what was in it

private:
    void Open(ICollectable* box, const ICollectable::CollectableEventargs& e);

    engine::Ref<ElementTutorialSpawner> lesson;
    engine::Ref<TutorialSpawner> boxes;
    engine::Ref<engine::Object> opening;  // the box that opens
    size_t orbs_ = 0;

    DESCRIBE(ClawBench, base(Component), fields(lesson, boxes, opening), method(DropOrb, DropBox, Close))
};

}  // namespace game
