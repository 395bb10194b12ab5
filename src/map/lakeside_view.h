#pragma once
// Where a player arrives until the map is there: our side of the lake, with company.

#include "core/state/state_components.h"
#include "engine/anim/skeleton.h"

namespace game {

class LakesideView final : public StateContentComponent<> {
public:
    void Greet(std::string creature);  // it answers
    void StartAfresh();

private:
    DESCRIBE(LakesideView, base(engine::Component), base(StateCameras), method(Greet, StartAfresh))
};

}  // namespace game
