#pragma once
// Asks a new player to accept the terms, and again when they have changed.

#include "engine/core/object.h"

namespace game {

class TermsAndConditions final : public engine::Component {
public:
    void Accept();  // its button's call

    DESCRIBE(TermsAndConditions, base(engine::Component), method(Accept))
};

}  // namespace game
