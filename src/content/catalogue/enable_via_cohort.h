#pragma once
// Shows its object to one group of players only.

#include "data/rules/player_conditionals.h"
#include "engine/core/object.h"

namespace game {

class EnableViaCohort final : public engine::Component {
public:
    bool Initialised = false;
    CohortConditional cohortConditional;

    void Update() override;  // once: what has been decided stays

    DESCRIBE(EnableViaCohort, base(engine::Component), fields(cohortConditional))
};

}  // namespace game
