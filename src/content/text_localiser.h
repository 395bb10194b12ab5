#pragma once
// Fills the text of its object with the player's language. Sits on every fixed text of a screen.

#include <string>

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class TextLocaliser : public engine::Component {
public:
    bool Initialised = false;
    std::string localisedID;

    // Localises now, once and for all.
    void InitFromCode();
    // For another id than before. An unknown one leaves what the text shows; none at all clears it.
    void LocaliseText();

    DESCRIBE(TextLocaliser, base(engine::Component), fields(localisedID))
};

}  // namespace game
