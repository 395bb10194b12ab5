#include "content/types/sound_event.h"
#include "core/base/listeners.h"
#include "map/map_manager.h"
#include "navigation/state_handlers.h"

namespace game {

// Knows whether the map is shown. Places on the map carry it for sounds of their own, but it plays none.
class AudioPlayMapSound final : public ListenerHandlerComponent<IStateHandler<State::Map>> {
public:
    int SubchapterIndex = 0;
    bool Enabled = true;
    std::vector<SoundEvent> Events;

    void Play(const std::string& ev) {}
    void HandleCavernLostFocus(const MapTransitionEventArgs& e) {}

    void OnListenerAwake() override {
        if (!MapManager::IsNull())
            MapManager::Instance()->SubchapterExitEvent.Add(this, &AudioPlayMapSound::HandleCavernLostFocus);
    }
    void OnEnterState(State::Map, State::Type previousState) override { Enabled = true; }
    void OnExitState(State::Map, State::Type nextState) override { Enabled = false; }

    DESCRIBE(AudioPlayMapSound, base(engine::Component), stored(Enabled, "Enabled"), fields(SubchapterIndex, Events),
             method(Play))
};
REGISTER(AudioPlayMapSound)

}  // namespace game
