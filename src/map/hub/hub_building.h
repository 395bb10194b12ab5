#pragma once
// A house of the town. It grows with the story, opens when the player has come far enough, wears a badge when something
// is new inside, and leads to the screen that it stands for. One that has something to explain does that first.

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

// What is seen of a building; any of it can be missing.
class BuildingStage final : public engine::Component {
public:
    engine::Ref<engine::Text> BuildingTitle;
    engine::Ref<engine::Object> Collider;  // answers taps, and is looked at
    engine::Ref<BuildingNotification> Notifications;
    engine::Ref<game::GeneratorDisplay> GeneratorDisplay;
    engine::Ref<GeneratorCollectAnimController> GeneratorCollectAnim;
    engine::Ref<game::HatcheryDisplay> HatcheryDisplay;
    engine::Ref<engine::Animator> Animator;

    void BuildingTapped();  // the building gives way a little

    DESCRIBE(BuildingStage, base(engine::Component),
             fields(BuildingTitle, Collider, Notifications, GeneratorDisplay, GeneratorCollectAnim, HatcheryDisplay,
                    Animator))
};

class HubBuilding : public engine::Component {
public:
    BuildingType Type = BuildingType::Invalid;
    int BuildingActivationNode = 0;  // the last place of the story before it opens

    // How it looks from some place of the story on, or as soon as a feature is open. The last that fits is shown.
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
    virtual void Refresh();  // whenever the player comes to the town
    void ProcessBuildingPress();
    virtual void ProcessBuildingTap();
    void SayItIsClosed() const;  // what it stands for isn't there yet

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
    static int PassedNode();  // the last one that lies behind the player
    BuildingNotification* Badge() const {
        return CurrentBuildingStage ? CurrentBuildingStage->Notifications.Get() : nullptr;
    }
    void ShowToolTip(const std::string& message, float height) const;  // in words
};

// On a root object of a town's scene.
class HubBuildingContainer final : public engine::Component {
public:
    std::vector<engine::Ref<HubBuilding>> HubBuildings;
    DESCRIBE(HubBuildingContainer, base(engine::Component), fields(HubBuildings))
};

}  // namespace game
