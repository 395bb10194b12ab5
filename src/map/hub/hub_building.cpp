/*
 * Shows a town building at the stage that the player's progress has reached, and decides what its
 * badge and a tap on it do. Refresh() picks the stage and the selection state, then updates the
 * badge, which in turn looks for a waiting lesson. A tap leads to a tooltip, to the lesson or to
 * the hub controller, depending on that state. Notifications come in through events from
 * Initialise() until OnDestroy().
 */
#include "map/hub/hub_building.h"

#include "content/localisation/localise.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "map/hub/hub_controller.h"
#include "map/hub/hub_displays.h"
#include "map/map_tap_area.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_badge.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using enum HubBuilding::BuildingSelectionState;

REGISTER(BuildingStage)
REGISTER(HubBuilding)
REGISTER(HubBuildingContainer)

void BuildingStage::BuildingTapped() {
    if (Animator) Animator->Trigger("Tap");
}

int HubBuilding::PassedNode() {
    // With 8 as the latest node, the last passed one is 7.
    return NodesDataTable::GetLatestNodePID(BattleTier::Normal) - 1;
}

void HubBuilding::Initialise() {
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    badges.NotificationActivated.Add(this, &HubBuilding::IGNotificationActivated);
    badges.NotificationDeactivated.Add(this, &HubBuilding::IGNotificationDeactivated);
}

void HubBuilding::OnDestroy() {
    // The notification system may be gone first, and then there is nothing to unsubscribe from.
    if (!IGNotificationSystem::IsNull()) {
        IGNotificationSystem::Instance()->NotificationActivated.RemoveAll(this);
        IGNotificationSystem::Instance()->NotificationDeactivated.RemoveAll(this);
    }
    if (CurrentBuildingStage) CurrentBuildingStage->GetObject()->Destroy();
}

// ---- Look ----

void HubBuilding::Refresh() {
    const int passed = PassedNode();
    const UnlockData* reached = CurrentUnlock;
    // The last stage that fits wins, so the list must go from early to late: with nodes 0, 10 and
    // 25 and 12 passed, it's the second. An unlocked feature can stand in for the node. If none
    // fits, the present stage stays.
    for (const UnlockData& stage : BuildingStages)
        if ((stage.FeatureUnlockOverride && FeatureController::IsFeatureUnlocked(stage.FeatureUnlockID)) ||
            stage.UnlockNodeID <= passed)
            reached = &stage;
    if (reached != CurrentUnlock) {
        if (CurrentBuildingStage) CurrentBuildingStage->GetObject()->Destroy();
        CurrentUnlock = reached;
        CurrentBuildingStage = engine::Copy(reached->BuildingStage, GetObject());
        if (CurrentBuildingStage)  // taps find the building by the name of the tap area
            for (const MapTapArea* area : CurrentBuildingStage->GetObject()->GetAllInChildren<MapTapArea>(true))
                area->GetObject()->SetName(std::string(engine::EnumName(Type)));
    }
    // Must come before the badge, because the search for a lesson is skipped during construction.
    SelectionState = passed < BuildingActivationNode ? InConstruction : Selectable;
    RefreshBuildingNotifications();
}

engine::Vec3 HubBuilding::GetCameraFocusPoint() const {
    const bool is_seen = CurrentBuildingStage && CurrentBuildingStage->Collider;
    return is_seen ? CurrentBuildingStage->Collider->Position() : engine::Vec3();
}

// ---- Badge ----

void HubBuilding::RefreshBuildingNotifications() {
    BuildingNotification* badge = Badge();
    if (!badge) return;
    badge->Clear();
    RefreshPendingTutorial();
    // A lesson takes the badge for itself; other notifications aren't added.
    if (PendingTutorial) return badge->SetState(IGNType::Tutorial);
    for (const IGNData& data : IGNotificationSystem::Instance()->ActiveTypes()) badge->SetState(data.Type);
}

void HubBuilding::IGNotificationActivated(IGNType type) {
    if (BuildingNotification* badge = Badge()) badge->SetState(type);
}

void HubBuilding::IGNotificationDeactivated(IGNType type) {
    BuildingNotification* badge = Badge();
    if (!badge || badge->CurrentType != type) return;
    badge->Clear();
    // A less important badge may have been hidden behind this one.
    for (const IGNData& data : IGNotificationSystem::Instance()->ActiveTypes())
        if (data.Type != type) badge->SetState(data.Type);
}

// ---- Lesson ----

void HubBuilding::RefreshPendingTutorial() {
    if (SelectionState == InConstruction) return;
    PendingTutorial = nullptr;
    const UserData& user = *UtilityMethods::User();
    const int passed = PassedNode();
    const TutorialSystem& tutorials = *TutorialSystem::Instance();
    for (const auto& [id, tutorial] : tutorials.Tutorials) {
        if (tutorial.TriggerType() != TutorialTriggerType::HubBuildingSelected) continue;
        // The parameter holds a building and a node number: Shop|12 suits the shop once node 12 is
        // passed. An unreadable number counts as 0, but at least one node must be passed anyway.
        const std::vector<std::string> place = ExtensionMethods::SplitToStrings(tutorial.TriggerParameter, '|');
        if (place.size() != 2 || engine::ParseEnum(place[0], BuildingType::Invalid) != Type) continue;
        if (passed <= 0 || passed < engine::ParseNumber<int>(place[1]).value_or(0)) continue;
        if (user.IsTutorialComplete(tutorial.Index) || !tutorials.SuitsPlayer(tutorial)) continue;
        PendingTutorial = &tutorial;
        return;
    }
}

void HubBuilding::StartTutorial() {
    TutorialSystem& tutorials = *TutorialSystem::Instance();
    // A listener is expected to start the lesson during this call, as the next step checks at once
    // whether it runs.
    HubController::Instance()->HubTutorialTriggered.Raise(*PendingTutorial);
    // If the lesson couldn't start, the tap opens the building as usual.
    if (tutorials.CurrentTutorial != PendingTutorial) return HubController::Instance()->OnBuildingSelected(Type);
    SelectionState = WaitingTutorial;
    tutorials.TutorialCompletedEvent.Add(this, &HubBuilding::OnTutorialComplete);
}

void HubBuilding::OnTutorialComplete(const std::string& tutorialID) {
    // The event can report other lessons too; those must not end the wait.
    if (!PendingTutorial || PendingTutorial->ID != tutorialID) return;
    // Cleared here too, because RefreshBuildingNotifications() returns before its own search if
    // there is no badge. With a badge, that search may find the next lesson at once.
    PendingTutorial = nullptr;
    RefreshBuildingNotifications();
    SelectionState = Selectable;
    TutorialSystem::Instance()->TutorialCompletedEvent.Remove(this, &HubBuilding::OnTutorialComplete);
}

// ---- Taps ----

void HubBuilding::ProcessBuildingPress() {
    if (CurrentBuildingStage) CurrentBuildingStage->BuildingTapped();
}

void HubBuilding::ProcessBuildingTap() {
    // The lesson may have ended before it was completed.
    if (SelectionState == WaitingTutorial && !IsTutorialRunning()) SelectionState = Selectable;
    // While the lesson runs, the state fits none of these branches, so a tap does nothing.
    if (SelectionState == InConstruction) {
        ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
        // The key ends in the type's name in capitals, such as TOOLTIP_BUILDING_CON_SHOP. Without
        // a text, only the sound plays.
        const std::string words = LocaliseOr("TOOLTIP_BUILDING_CON_" + engine::ToUpper(engine::EnumName(Type)));
        if (!words.empty())
            ShowToolTip(StringUtil::BuildStringFormat(words, NodesDataTable::GetNodeDisplayID(BuildingActivationNode)),
                        60);
    } else if (SelectionState == Selectable && PendingTutorial) {
        StartTutorial();
    } else if (SelectionState == Selectable) {
        HubController::Instance()->OnBuildingSelected(Type);
    }
}

void HubBuilding::ShowToolTip(const std::string& message, float height) const {
    // The tooltip hangs on the collider, so a building without a stage or collider shows none.
    if (CurrentBuildingStage && CurrentBuildingStage->Collider)
        ToolTipManager::Instance()->ShowFromWorldObject(message, CurrentBuildingStage->Collider.Get(), height,
                                                        StateManager::Instance()->CurrentSceneCamera.Get(), {}, false);
}

}  // namespace game
