#pragma once
// A chest that can be opened. Its animations report when it has landed, when it is open and when it has left; Chests
// waits for that. The model is a template with this component and an animator with the clips of "chest"; it is named
// after the chest.

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "ui/audio/sound_components.h"

namespace game {

enum class ChestType { Common, Uncommon, Rare, StarterFire, StarterWater, StarterEarth, Xmas, Founder, Halloween };
DESCRIBE_ENUM(ChestType, Common, Uncommon, Rare, StarterFire, StarterWater, StarterEarth, Xmas, Founder, Halloween)

class Chest final : public engine::Component {
public:
    game::ChestType ChestType = ChestType::Common;  // selects the sound with which the chest opens
    bool Dropped = false, Opened = false, Exited = false;

    // ---- Called by its animations ----
    void OnDropped() { Dropped = true; }
    void OnOpened() { Opened = true; }
    void OnExited() { Exited = true; }
    void PlayChestIdleAudio();
    void PlayDropAudio();
    void PlayOpenAudio();
    void Shake(float amount);  // shakes the stage on which the chest stands

    DESCRIBE(Chest, base(engine::Component), fields(ChestType),
             method(OnDropped, OnOpened, OnExited, PlayChestIdleAudio, PlayDropAudio, PlayOpenAudio, Shake))
};

// Sits beside the animator. Reports when the chest has landed, opened or left, in case the clip has no event for it.
class ChestAnimationEvents final : public engine::StateHook {
public:
    void OnStateExit(engine::Animator& animator) override;

    DESCRIBE(ChestAnimationEvents, base(engine::StateHook))
};

// Plays a sound, but only while the chest is visible.
class ChestSound final : public AudioPlayOneShot {
public:
    engine::Ref<engine::Object> ChestContainer;

    void PlayChestSound();

    DESCRIBE(ChestSound, base(AudioPlayOneShot), fields(ChestContainer), method(PlayChestSound))
};

}  // namespace game
