#pragma once
// Asks a new player to accept the terms, and again when they have changed.

#include "engine/core/object.h"
#include "engine/scene/reference.h"

namespace game {

class TermsAndConditions final : public engine::Component {
public:
    void Accept();  // called by the button; the sheet is stamped and flies off

    void OnStart() override;

    DESCRIBE(TermsAndConditions, base(engine::Component), fields(Veil, Sheet, Rules, Button, Stamp), method(Accept))

private:
    engine::Routine Leave();

    engine::Ref<engine::Object> Veil, Sheet, Rules, Button, Stamp;
    bool accepted_ = false;
};

}  // namespace game
