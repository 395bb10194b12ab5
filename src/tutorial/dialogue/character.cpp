/*
 * Changes the face of a speaker, at once or during an animation, and tells whether the picture of
 * an emotion is ready. The emotion is looked up by name, and the result goes to a Figure as a face
 * or to an Image as a sprite.
 */
#include "tutorial/dialogue/character.h"

#include <algorithm>

#include "tutorial/dialogue/animation_state.h"

namespace game {

REGISTER(Character)

const EmotionKeyValuePair* Character::Find(std::string_view emotion) const {
    const auto found = std::ranges::find(EmotionImages, emotion, &EmotionKeyValuePair::EmotionName);
    return found == EmotionImages.end() ? nullptr : &*found;
}

void Character::SetEmotion(std::string_view EmotionName) {
    const EmotionKeyValuePair* emotion = Find(EmotionName);
    if (!emotion || !ImageComponent) return;
    if (auto* figure = ImageComponent->Get<bodies::Figure>()) figure->face = emotion->Face;
    // An emotion without a picture leaves the current sprite in place.
    if (auto* image = ImageComponent->Get<engine::Image>(); image && emotion->Image) image->SetSprite(emotion->Image);
}

bool Character::IsPainted(std::string_view EmotionName) const {
    const EmotionKeyValuePair* emotion = Find(EmotionName);
    const auto* figure = ImageComponent ? ImageComponent->Get<bodies::Figure>() : nullptr;
    // For an unknown emotion, a Figure is asked about its calm face, while an Image counts as
    // painted.
    const bool is_painted = figure ? figure->IsPainted(emotion ? emotion->Face : bodies::Face::Calm)
                                   : !emotion || !emotion->Image || emotion->Image.Content()->IsReady();
    return is_painted || engine::PaintQueue::Unfinished() == 0;  // checked last, as the line above may start painting
}

engine::Routine Character::ChangeEmotion(std::string EmotionName) {
    if (!AnimatorComponent || !ImageComponent || !Find(EmotionName)) co_return;
    AnimatorComponent->Trigger("emotion_change");
    // This wait has a time limit, so the face changes even if the animator never reaches the
    // state.
    co_await UntilInState(AnimatorComponent, "emotion_change");
    SetEmotion(EmotionName);
}

}  // namespace game
