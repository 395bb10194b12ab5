#pragma once
// Words whose letters come one after another, each as far from the next as the font has it:
//
//   co_await Letters::Arrive(title);                        they fall into place, larger at first
//   co_await Letters::Arrive(title, Letters::kRise);        quietly, from below
//   Letters::Wave(title, 12);                               up and down, for good

#include "engine/anim/motion.h"
#include "engine/ui/text.h"

namespace engine::Letters {

struct Spelling {
    Vec2 from{0, 150};  // units from its place
    float scale = 1.8f;
    float seconds = 0.46f;  // for one
    float apart = 0.045f;
    Ease ease = Ease::OutBack;
};
inline const Spelling kFall;
inline const Spelling kRise{{0, -36}, 1, 0.9f, 0.035f, Ease::Out};

Async<void> Arrive(Ref<Text> text, Spelling spelling = kFall);
void Wave(Ref<Text> text, float height, float seconds = 1.6f);
void Rest(Ref<Text> text);

}  // namespace engine::Letters
