#pragma once
// A line of text at the lower edge of the board. It explains a square, a cross, a cascade and the like when they happen
// for the first time.
//
//   FirstTimes::Tell("LOC_FIRST_SQUARE");

#include <string>

#include "engine/anim/animator.h"
#include "engine/ui/text.h"

namespace game {

class FirstTimes final : public engine::Component {
public:
    // Shows the text, but not more than `times` times in all, and not during dialogues, tutorials, auto-play or the
    // enemy's moves, nor while another text is visible. Returns whether it is shown.
    static bool Tell(const std::string& text, int times = 1);
    static bool Answer(const std::string& text, int times = 1);  // like Tell(), but also during dialogues and tutorials
    static void Unsay(const std::string& text);                  // hides the text if it is still shown

    engine::Ref<engine::Text> Words;
    engine::Ref<engine::Animator> Strip;

    DESCRIBE(FirstTimes, base(Component), fields(Words, Strip))

private:
    std::string told_;
};

}  // namespace game
