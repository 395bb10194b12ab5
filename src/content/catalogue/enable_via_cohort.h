#pragma once
// Hides its object from players who aren't in a certain group.

#include "data/rules/player_conditionals.h"
#include "engine/core/object.h"

namespace game {

class EnableViaCohort final : public engine::Component {
public:
    bool Initialised = false;
    CohortConditional cohortConditional;

    void Update() override;  // decides once, then disables itself

    DESCRIBE(EnableViaCohort, base(engine::Component), fields(cohortConditional))
};

}  // namespace game
