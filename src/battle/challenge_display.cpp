/*
 * Copies a challenge's state into its widgets, and moves a medal slider's handle between two
 * positions. A widget that isn't set is skipped.
 */
#include "battle/challenge_display.h"

#include "battle/battle_challenge.h"
#include "content/localisation/localise_count.h"

namespace game {

REGISTER(ChallengePanel)
REGISTER(MedalSlider)

void ChallengePanel::Initialise(const BattleChallengeBase* challenge) {
    if (!challenge) return;
    if (CompleteStamp) CompleteStamp->SetEnabled(challenge->IsComplete);
    const auto say = [](const engine::Ref<TextLocaliser>& text, const std::string& id) {
        if (!text) return;
        text->localisedID = id;
        text->LocaliseText();
    };
    say(Prefix, challenge->PrefixID);
    say(Suffix, challenge->SuffixID);
    // A required value of 0 leaves the number blank.
    if (Value) Value->SetContent(challenge->RequiredValue == 0 ? "" : WriteCount(challenge->RequiredValue));
}

void MedalSlider::UpdateSlider(float completionPercentage) {
    if (!Handle) return;
    engine::Vec3 place = Handle->LocalPosition();
    // From StartPos -100 to EndPos 100, 0.25 gives x = -50; y and z stay as they were.
    place.x = engine::Lerp(StartPos, EndPos, completionPercentage);
    Handle->SetLocalPosition(place);
}

}  // namespace game
