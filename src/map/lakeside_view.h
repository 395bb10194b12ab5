#pragma once
// Where a player arrives until the map is there: our side of the lake, with company.

#include "core/state/state_components.h"
#include "engine/anim/skeleton.h"
#include "engine/ui/text.h"

namespace game {

class LakesideView final : public StateContentComponent<> {
public:
    void Greet(std::string creature);  // it answers
    void StartAfresh();

    void OnEnable() override;

private:
    engine::Ref<engine::Text> Level, Keys;

    DESCRIBE(LakesideView, base(engine::Component), base(StateCameras), fields(Level, Keys), method(Greet, StartAfresh))
};

}  // namespace game
