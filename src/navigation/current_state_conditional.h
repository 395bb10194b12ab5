#pragma once

#include <string>

#include "content/catalogue/generic_conditional.h"

namespace game {

// A rule of content records: the player is on this screen.
class CurrentStateConditional final : public GenericConditionalBase {
public:
    std::string TargetState;  // "Map"
    DESCRIBE(CurrentStateConditional, base(GenericConditionalBase), fields(TargetState))

protected:
    bool InternalCheckCondition() const override;
};

}  // namespace game
