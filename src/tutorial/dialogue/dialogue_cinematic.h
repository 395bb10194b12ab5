#pragma once
// Pictures behind a conversation, one after the other, with music of their own. Lines go on to the next one with
// "<cinematic_next>". The templates are in assets/templates/dialogue/cinematics/.

#include <array>
#include <vector>

#include "content/types/sound_event.h"
#include "engine/scene/reference.h"
#include "engine/scene/sprite_field.h"
#include "engine/ui/image.h"

namespace game {

// Another music from this picture on. Not for the first one: that has DefaultCinematicBGM.
struct CinematicAudioOverride {
    int Index = 0;
    SoundEvent Ev = SoundEvent::Invalid;

    DESCRIBE(CinematicAudioOverride, fields(Index, Ev))
};

class DialogueCinematic final : public engine::Component {
public:
    void OnStart() override;
    void MoveToNext();  // in the middle of a change: at once

    SoundEvent DefaultCinematicBGM = SoundEvent::Invalid;
    std::vector<CinematicAudioOverride> CinematicBGMOverrides;
    float TransitionTime = 1;                              // seconds
    std::vector<engine::Ref<engine::Image>> ImageHolders;  // two, one over the other
    std::vector<engine::Sprite> CinematicSpritesDefault;
    std::vector<engine::Sprite> CinematicSpritesMale;  // where they differ

    int Index = 0;  // of the picture

    DESCRIBE(DialogueCinematic, base(Component),
             fields(DefaultCinematicBGM, CinematicBGMOverrides, TransitionTime, ImageHolders, CinematicSpritesDefault,
                    CinematicSpritesMale))

private:
    engine::Routine FadeTo(engine::Sprite picture);
    void SnapTo(const engine::Sprite& picture);
    const engine::Sprite& Picture() const;
    void SetAlpha(size_t holder, float alpha);

    std::vector<engine::Sprite> CinematicSprites;
    size_t CurrentHolderIndex = 0;
    float CurrentTransitionTime = 0;  // 0 to 1
    engine::TaskHandle fade_;
};

}  // namespace game
