#pragma once
// What the player thinks of the game: a form to write to us, and the question whether he likes it.

#include "engine/base/not_built.h"
#include "engine/core/object.h"

namespace game {

enum class FeedbackPopupSource { Invalid = -1, RateApp, Inbox, Settings };

class FeedbackPopup final : public engine::Component {
public:
    void Initialise(FeedbackPopupSource triggerSource) { NOT_BUILT("the form for letters to us"); }
};

class RateAppPopup final : public engine::Component {
public:
    void Show() { NOT_BUILT("the question whether the game is liked"); }
};

}  // namespace game
