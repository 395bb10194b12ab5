/*
 * Evaluates nested conditions recursively through CheckCondition(), so each one collects its data
 * before it answers.
 */
#include "content/catalogue/generic_conditional.h"

#include <algorithm>

namespace game {

REGISTER(GenericConditionalBase, MultiConditional, NotConditional)

namespace {

// A null pointer counts as a condition that does not hold, so a NotConditional without a Target is
// true.
constexpr auto Holds = [](const auto& conditional) { return conditional && conditional->CheckCondition(); };

}  // namespace

bool MultiConditional::InternalCheckCondition() const {
    switch (mode) {
        case Mode::AND:
            // True for an empty list, whereas OR and XOR are then false.
            return std::ranges::all_of(conditionals, Holds);
        case Mode::OR:
            return std::ranges::any_of(conditionals, Holds);
        case Mode::XOR:
            return std::ranges::count_if(conditionals, Holds) == 1;
    }
    return false;
}

bool NotConditional::InternalCheckCondition() const {
    return !Holds(Target);
}

}  // namespace game
