#include "tutorial/dialogue/character.h"

#include <algorithm>

#include "tutorial/dialogue/animation_state.h"

namespace game {

REGISTER(Character)

const engine::Sprite* Character::FindImage(std::string_view emotion) const {
    const auto found = std::ranges::find(EmotionImages, emotion, &EmotionKeyValuePair::EmotionName);
    return found == EmotionImages.end() || !found->Image ? nullptr : &found->Image;
}

void Character::SetEmotion(std::string_view EmotionName) {
    const engine::Sprite* image = FindImage(EmotionName);
    if (image && ImageComponent) ImageComponent->SetSprite(*image);
}

bool Character::IsPainted(std::string_view EmotionName) const {
    const engine::Sprite* image = FindImage(EmotionName);
    return !image || image->Content()->IsReady() || engine::Workshop::Unfinished() == 0;
}

engine::Routine Character::ChangeEmotion(std::string EmotionName) {
    if (!AnimatorComponent || !ImageComponent || !FindImage(EmotionName)) co_return;
    AnimatorComponent->Trigger("emotion_change");
    co_await UntilInState(AnimatorComponent, "emotion_change");
    SetEmotion(EmotionName);
}

}  // namespace game
