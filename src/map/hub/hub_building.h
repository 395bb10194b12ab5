#pragma once
// A building of the town. Most lead to a screen. As the story goes on, a building can open and change its look. It can
// show a badge when something is new inside. If a lesson about the building is due, a tap starts the lesson instead.

#include "data/rules/feature_controller.h"
#include "engine/anim/animator.h"
#include "engine/ui/text.h"
#include "map/hub/building_type.h"
#include "notify/ig_notification_system.h"
#include "online/clock/timer_manager.h"

namespace game {

struct TutorialData;
class BuildingNotification;
class GeneratorDisplay;
class GeneratorCollectAnimController;
class HatcheryDisplay;

// The visible parts of a building; any of them can be null.
class BuildingStage final : public engine::Component {
public:
    engine::Ref<engine::Text> BuildingTitle;
    engine::Ref<engine::Object> Collider;  // responds to taps; the camera focuses on it
    engine::Ref<BuildingNotification> Notifications;
    engine::Ref<game::GeneratorDisplay> GeneratorDisplay;
    engine::Ref<GeneratorCollectAnimController> GeneratorCollectAnim;
    engine::Ref<game::HatcheryDisplay> HatcheryDisplay;
    engine::Ref<engine::Animator> Animator;

    void BuildingTapped();  // plays the building's reaction to a tap

    DESCRIBE(BuildingStage, base(engine::Component), fields(BuildingTitle, Collider, Notifications, Animator),
             optional(GeneratorDisplay, GeneratorCollectAnim, HatcheryDisplay))
};

class HubBuilding : public engine::Component {
public:
    BuildingType Type = BuildingType::Invalid;
    int BuildingActivationNode = 0;  // the building is under construction until this node is passed

    // A look of the building, available once the player has passed a node, or once a feature is open. The last
    // available one is shown.
    struct UnlockData {
        bool FeatureUnlockOverride = false;
        int UnlockNodeID = -1;
        Feature FeatureUnlockID = Feature::None;
        engine::Ref<BuildingStage> BuildingStage;
        DESCRIBE(HubBuilding::UnlockData, fields(FeatureUnlockOverride, UnlockNodeID, FeatureUnlockID, BuildingStage))
    };
    std::vector<UnlockData> BuildingStages;

    enum class BuildingSelectionState { Selectable, WaitingTutorial, WaitingGenerator, InConstruction };
    BuildingSelectionState SelectionState = BuildingSelectionState::Selectable;
    const UnlockData* CurrentUnlock = nullptr;
    engine::Ref<BuildingStage> CurrentBuildingStage;
    const TutorialData* PendingTutorial = nullptr;

    virtual void Initialise();
    virtual void Refresh();  // called whenever the player enters the town
    void ProcessBuildingPress();
    virtual void ProcessBuildingTap();

    void RefreshBuildingNotifications();
    void RefreshPendingTutorial();
    engine::Vec3 GetCameraFocusPoint() const;
    void OnTutorialComplete(const std::string& tutorialID);
    void IGNotificationActivated(IGNType type);
    void IGNotificationDeactivated(IGNType type);

    void OnDestroy() override;

    DESCRIBE(HubBuilding, base(engine::Component), fields(Type, BuildingActivationNode, BuildingStages))

protected:
    void StartTutorial();
    static int PassedNode();  // the player has passed all nodes of the story up to this PID
    BuildingNotification* Badge() const {
        return CurrentBuildingStage ? CurrentBuildingStage->Notifications.Get() : nullptr;
    }
    void ShowToolTip(const std::string& message, float height) const;  // the message is already localised
};

// Lists the buildings of a town. Belongs on a root object of its scene.
class HubBuildingContainer final : public engine::Component {
public:
    std::vector<engine::Ref<HubBuilding>> HubBuildings;
    DESCRIBE(HubBuildingContainer, base(engine::Component), fields(HubBuildings))
};

}  // namespace game
