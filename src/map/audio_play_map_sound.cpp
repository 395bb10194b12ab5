#include "content/types/sound_event.h"
#include "core/base/listeners.h"
#include "map/map_manager.h"
#include "navigation/state_handlers.h"

namespace game {

// Meant for objects of the map that have sounds of their own. It only keeps track of whether the map is shown, and
// plays nothing yet.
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
