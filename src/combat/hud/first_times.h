#pragma once
// One line below the board, the first time something happens that is worth knowing: a square, a cross, a cascade.
//
//   FirstTimes::Tell("LOC_FIRST_SQUARE");

#include <string>

#include "engine/anim/animator.h"
#include "engine/ui/text.h"

namespace game {

class FirstTimes final : public engine::Component {
public:
    // So often in all; not while he is being told something else, and not while the game plays for him. Whether it is
    // told now.
    static bool Tell(const std::string& text, int times = 1);
    static bool Answer(const std::string& text, int times = 1);  // the same, also when a lesson lets him try it
    static void Unsay(const std::string& text);                  // the player has understood: it needn't be said again

    engine::Ref<engine::Text> Words;
    engine::Ref<engine::Animator> Strip;

    DESCRIBE(FirstTimes, base(Component), fields(Words, Strip))

private:
    std::string told_;
};

}  // namespace game
