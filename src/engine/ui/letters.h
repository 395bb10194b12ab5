#pragma once
// Animates the letters of a text one after another. They keep the spacing of the font.
//
//   co_await Letters::Arrive(title);                        they fall into place, larger at first
//   co_await Letters::Arrive(title, Letters::kRise);        they rise quietly from below
//   Letters::Wave(title, 12);                               they move up and down until Rest()

#include "engine/anim/motion.h"
#include "engine/ui/text.h"

namespace engine::Letters {

struct LetterMotion {
    Vec2 from{0, 150};  // where a letter starts: units from its place
    float scale = 1.8f;
    float seconds = 0.46f;  // for each letter
    float apart = 0.045f;   // seconds between two letters
    Ease ease = Ease::OutBack;
};
inline const LetterMotion kFall;
inline const LetterMotion kRise{{0, -36}, 1, 0.9f, 0.035f, Ease::Out};

Async<void> Arrive(Ref<Text> text, LetterMotion motion = kFall);
void Wave(Ref<Text> text, float height, float seconds = 1.6f);
void Rest(Ref<Text> text);

}  // namespace engine::Letters
