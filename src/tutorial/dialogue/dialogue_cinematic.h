#pragma once
// Pictures behind a dialogue, shown one after the other, with music of their own. The tag "<cinematic_next>" in a text
// shows the next one. The templates are in assets/templates/dialogue/cinematics/.

#include <array>
#include <vector>

#include "content/types/sound_event.h"
#include "engine/scene/reference.h"
#include "engine/scene/sprite_field.h"
#include "engine/ui/image.h"

namespace game {

// Changes the music from this picture on. No effect on the first picture, which always has DefaultCinematicBGM.
struct CinematicAudioOverride {
    int Index = 0;
    SoundEvent Ev = SoundEvent::Invalid;

    DESCRIBE(CinematicAudioOverride, fields(Index, Ev))
};

class DialogueCinematic final : public engine::Component {
public:
    void OnStart() override;
    void MoveToNext();  // without a fade if the current picture is still fading in

    SoundEvent DefaultCinematicBGM = SoundEvent::Invalid;
    std::vector<CinematicAudioOverride> CinematicBGMOverrides;
    float TransitionTime = 1;                              // seconds
    std::vector<engine::Ref<engine::Image>> ImageHolders;  // two, one over the other
    std::vector<engine::Sprite> CinematicSpritesDefault;
    std::vector<engine::Sprite> CinematicSpritesMale;  // for male players; empty: the default ones

    int Index = 0;  // of the current picture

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
