#pragma once
// Components for scenes: the sounds of buttons and animations, and the place from which the player listens.

#include "core/base/singleton.h"

namespace game {

// Plays one event when a control or an animation calls PlaySound(). On a button, it replaces the usual sound of a tap;
// "Invalid" makes the button silent.
class AudioPlayOneShot : public engine::Component {
public:
    std::string EnumName = "Invalid";

    void PlaySound();

    DESCRIBE(AudioPlayOneShot, base(engine::Component), fields(EnumName), method(PlaySound))
};

// Marks the player's ear. It has no effect: all sounds are equally loud, wherever they are.
class AudioListener final : public engine::Component {
    DESCRIBE(AudioListener, base(engine::Component))
};

// The game's only AudioListener. It moves with the camera of the map.
class AudioListenerSingleton final : public MonoSingleton<AudioListenerSingleton> {
public:
    AudioListener* Listener = nullptr;

    void Awake() override;

    DESCRIBE(AudioListenerSingleton, base(engine::Component))
};

}  // namespace game
