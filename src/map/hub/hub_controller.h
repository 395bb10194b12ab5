#pragma once
// The town, which the player can visit between battles. Each part of the story can have its own scene for the town,
// which a special one can replace for a limited time. A tap on most buildings opens a screen.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "data/messages/rewards.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/gesture.h"
#include "map/hub/building_type.h"
#include "navigation/state_handlers.h"

namespace engine {
class Scene;
}

namespace game {

class HubBuilding;
class PannableHubCameraController;
class RewardListConfirmation;
class UserData;
struct TutorialData;

struct HubGeneratorCollectedEventArgs {
    std::vector<RewardData> MergedRewards;
    unsigned GeneratorID;
};

class HubController final
    : public ListenerHandlerSingleton<HubController, IMessageHandler<MGeneratorCollect, MsgSender::Server>,
                                      IStateHandler<State::Hub>, IStateDataHandler<State::Hub>,
                                      IStateReloadHandler<State::Hub>, IDataObserver<UserData>> {
public:
    engine::Ref<PannableHubCameraController> HubCamera;

    // ---- What is loaded ----
    int LoadedSubchapterID = -1;  // the part of the story whose town is loaded; -1: none
    std::string LoadedSceneName;
    std::vector<engine::Ref<HubBuilding>> HubBuildings;
    bool PlayDialogueOnLoad = false;  // the story has moved on; the town may have a conversation about it

    engine::Event<const TutorialData&> HubTutorialTriggered;  // by a tap on the building that the lesson is about
    engine::Event<BuildingType> HubBuildingTappedEvent;
    engine::Event<const HubGeneratorCollectedEventArgs&> HubGeneratorCollected;

    engine::Routine FocusCameraOnBuilding(BuildingType type, float speed);  // ends when the camera has arrived
    void OnTapBuilding(BuildingType type);                                  // like a tap, even while input is limited
    void OnBuildingSelected(BuildingType type);                             // opens what the building leads to

    engine::Routine InitialiseHubScene(int currentSubchapterPID);
    engine::Routine LoadScene(std::string assetBundle, std::string sceneName);
    engine::Routine UnloadCurrentScene();
    void SetCurrentSceneActive(bool active);
    void OnTap(const engine::Gesture& gesture);

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    bool ShouldReload() override;
    engine::Routine Reload() override;
    void OnEnterState(State::Hub, State::Type previousState) override;
    void OnExitState(State::Hub, State::Type nextState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(HubController, base(engine::Component), fields(HubCamera))

private:
    engine::Routine Handle(MGeneratorCollect::SMsg reply) override;
    HubBuilding* Find(BuildingType type) const;

    engine::Ref<engine::Scene> scene_;
    std::unique_ptr<engine::TapGesture> TapGesture;
};

// The parts of the town's screen that don't belong to its scene.
class HubView final : public ListenerHandlerSingleton<HubView, IStateHandler<State::Hub>> {
public:
    engine::Ref<RewardListConfirmation> WatchAdConfirmation;  // also lists what the generator can give

    DESCRIBE(HubView, base(engine::Component), fields(WatchAdConfirmation))
};

}  // namespace game
