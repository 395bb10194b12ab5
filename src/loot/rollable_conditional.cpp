/*
 * Turns the answer of a condition into its effect on the object.
 */
#include "loot/rollable_conditional.h"

namespace game {

void RollableConditionalBase::CheckCondition(RollableObjectBase& rollable) const {
    const std::optional<bool> holds = Holds(rollable);
    if (!holds) return;
    // With Not, an answer of false passes: false == (Not == Equal) is false == false, which is
    // true.
    if (*holds == (comparisonMode == game::ComparisonMode::Equal)) {
        HandlePassedCondition(rollable);
    } else {
        HandleFailedCondition(rollable);
    }
}

void RollableConditionalBase::HandleFailedCondition(RollableObjectBase& rollable) const {
    if (rollable.NulledByConditionals) {
        rollable.TreatAsNullValue = true;
    } else {
        rollable.Enabled = false;
    }
}

}  // namespace game
