#pragma once
// Sound for scenes: what buttons and animations play, and where the player hears from.

#include "content/types/sound_event.h"
#include "core/base/listeners.h"
#include "navigation/state_handlers.h"

namespace game {

struct MapTransitionEventArgs;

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

// Knows whether the map is shown. Places on the map carry it for sounds of their own, but it plays none.
class AudioPlayMapSound final : public ListenerHandlerComponent<IStateHandler<State::Map>> {
public:
    int SubchapterIndex = 0;
    bool Enabled = true;
    std::vector<SoundEvent> Events;

    void Play(const std::string& ev) {}
    void HandleCavernLostFocus(const MapTransitionEventArgs& e) {}

    void OnListenerAwake() override;
    void OnEnterState(State::Map, State::Type previousState) override { Enabled = true; }
    void OnExitState(State::Map, State::Type nextState) override { Enabled = false; }

    DESCRIBE(AudioPlayMapSound, base(engine::Component), stored(Enabled, "Enabled"), fields(SubchapterIndex, Events),
             method(Play))
};

}  // namespace game
