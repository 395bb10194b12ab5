#pragma once
// Fills the text of its object with the player's language. Sits on every fixed text of a screen.

#include <string>

#include "engine/base/not_built.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class TextLocaliser : public engine::Component {
public:
    bool Initialised = false;
    std::string localisedID;

    // Localises now, once and for all.
    void InitFromCode() {
        Initialised = true;
        LocaliseText();
        SetEnabled(false);
    }
    void LocaliseText() { NOT_BUILT("texts on screen"); }

    DESCRIBE(TextLocaliser, fields(localisedID))
};

}  // namespace game
