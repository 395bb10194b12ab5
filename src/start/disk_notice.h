#pragma once
// Tells the player while nothing that he does can be saved, because the disk is full; and tries again until it can.

#include "engine/core/object.h"
#include "engine/scene/reference.h"

namespace game {

class DiskNotice final : public engine::Component {
public:
    void Update() override;

    DESCRIBE(DiskNotice, base(engine::Component), fields(Notice))

private:
    engine::Ref<engine::Object> Notice;
    double next_try_ = 0;  // by the real clock
};

}  // namespace game
