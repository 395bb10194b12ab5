#pragma once
// Sound for scenes: what buttons and animations play, and where the player hears from.

#include "core/base/singleton.h"

namespace game {

// Plays one event when a control or an animation calls it. A button that has one sounds like that, unless what it does
// has a sound of its own; "Invalid" makes it mute.
class AudioPlayOneShot : public engine::Component {
public:
    std::string EnumName = "Invalid";

    void PlaySound();

    DESCRIBE(AudioPlayOneShot, base(engine::Component), fields(EnumName), method(PlaySound))
};

// The player's ear. All sounds are heard alike, wherever they are, so that it only marks its place.
class AudioListener final : public engine::Component {
    DESCRIBE(AudioListener, base(engine::Component))
};

// The one ear of the game. It travels with the camera of the map.
class AudioListenerSingleton final : public MonoSingleton<AudioListenerSingleton> {
public:
    AudioListener* Listener = nullptr;

    void Awake() override;

    DESCRIBE(AudioListenerSingleton, base(engine::Component))
};

}  // namespace game
