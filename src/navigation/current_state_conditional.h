#pragma once

#include <string>

#include "content/catalogue/generic_conditional.h"

namespace game {

// A condition in content tables: the player is on this screen.
class CurrentStateConditional final : public GenericConditionalBase {
public:
    std::string TargetState;  // such as "Map"
    DESCRIBE(CurrentStateConditional, base(GenericConditionalBase), fields(TargetState))

protected:
    bool InternalCheckCondition() const override;
};

}  // namespace game
