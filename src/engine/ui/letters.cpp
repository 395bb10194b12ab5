/*
 * Moves single letters by giving a text a function that returns a pose for each letter index.
 * Arrive() and Wave() renew that function at each step of a motion named "letters", and Rest()
 * stops the motion by that name and removes the function. The lambdas copy what they use, because
 * they outlive the call.
 */
#include "engine/ui/letters.h"

namespace engine::Letters {

Async<void> Arrive(Ref<Text> text, LetterMotion motion) {
    if (!text) return CompletedAsync();
    // The last letter starts after all gaps: 5 letters with 0.46 seconds each and 0.045 between
    // them take 0.46 + 4 * 0.045 = 0.64 seconds.
    const float whole = motion.seconds + motion.apart * float(std::max(text->CharacterCount() - 1, 0));
    return Motion::Tween(text, "letters", {whole, Ease::Linear}, [=](float way) {
        if (!text) return;
        // Removes the function at the end, so the text is drawn plainly again.
        if (way >= 1) return text->SetLetters(nullptr);
        text->SetLetters([=, elapsed = way * whole](int letter) {
            // The letter's own progress: below 0 until its turn, and above 1 when it is done. It
            // is fully opaque at half way.
            const float own = (elapsed - motion.apart * float(letter)) / motion.seconds;
            const float near = Apply(motion.ease, own);
            return LetterPose{.moved = LerpUnclamped(motion.from, Vec2(), near),
                              .scale = LerpUnclamped(motion.scale, 1.0f, near),
                              .alpha = Clamp01(own * 2)};
        });
    });
}

void Wave(Ref<Text> text, float height, float seconds) {
    Motion::Repeat(text, "letters", seconds, [=](float way) {
        constexpr float kShift = 0.09f;  // from letter to letter, as a part of one wave
        if (text)
            text->SetLetters([=](int letter) {
                // `way` covers one full sine, so repetitions join without a jump. Each letter lags
                // 0.09 of a wave behind the one before, so about 11 letters span one wave.
                return LetterPose{.moved = {0, height * std::sin((way - kShift * float(letter)) * 2 * kPi)}};
            });
        return Pose();
    });
}

void Rest(Ref<Text> text) {
    if (!text) return;
    // The motion has to stop first, or its next step would set a new function.
    Motion::Stop(text, "letters");
    text->SetLetters(nullptr);
}

}  // namespace engine::Letters
