/*
 * Keeps the generator and hatchery displays up to date and lets the player collect from a
 * generator. Refresh looks up the player's record in the data layer and starts a timer, which
 * redraws the progress between refreshes. A tap on a finished generator leads to a collect
 * message, directly or by way of an ad, and the rewards come back later through the
 * HubGeneratorCollected event. SelectionState holds off further taps from the start of an ad until
 * that event or a failed ad.
 */
#include "map/hub/hub_special_buildings.h"

#include <algorithm>

#include "content/catalogue/items.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/rules/lookup.h"
#include "data/rules/stats.h"
#include "loot/rollable_managers.h"
#include "map/hub/hub_controller.h"
#include "map/hub/hub_displays.h"
#include "notify/ig_notification_badge.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/hud/reward_list_confirmation.h"
#include "shop/shop_user_interface.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(HubGeneratorBuilding)
REGISTER(HubHatcheryBuilding)

namespace {

// Refreshes the building when the list gets an entry: after the start, the town can be loaded before the list.
void RefreshWith(auto& list, HubBuilding& building) {
    list.CollectionChanged.Add(&building, [&building](const auto& change) {
        if (change.Action == CollectionAction::Add) building.Refresh();
    });
}

}  // namespace

// ---- Generators ----

void HubGeneratorBuilding::Initialise() {
    HubBuilding::Initialise();
    // This event reports the collections of all generators, so OnCollectionComplete picks out its
    // own by ID.
    HubController::Instance()->HubGeneratorCollected.Add(this, &HubGeneratorBuilding::OnCollectionComplete);
    RefreshWith(DataLayer::Instance()->PlayerGenerators, *this);
    Ads::Instance()->RegisterAdListener(this, AdPlacementId);
}

void HubGeneratorBuilding::OnDestroy() {
    TimerManager::ClearTimer(TimerGenerationProgressHandle);
    // The singletons may be gone before the building is, so they are asked for only if they still
    // exist.
    if (!HubController::IsNull()) HubController::Instance()->HubGeneratorCollected.RemoveAll(this);
    if (!Ads::IsNull()) Ads::Instance()->DeregisterAdListener(AdPlacementId);
    HubBuilding::OnDestroy();
}

void HubGeneratorBuilding::Refresh() {
    HubBuilding::Refresh();
    if (!ContentLayer::GetDataObject<ContentGeneratorData>(GeneratorPID)) return;
    const auto& generators = DataLayer::Instance()->PlayerGenerators;
    // The search compares the PID in the record, not the key of the map.
    const auto own =
        std::ranges::find_if(generators, [this](const auto& entry) { return *entry.second->PID == GeneratorPID; });
    PlayerGenData = own == generators.end() ? nullptr : (*own).second;
    const bool has_display = CurrentBuildingStage && CurrentBuildingStage->GeneratorDisplay;
    if (!PlayerGenData || !has_display) return;
    UpdateGeneratorProgress();
    // Refresh runs again for each entry added to the list. The handle keeps it from starting a
    // second timer.
    if (!TimerGenerationProgressHandle)
        TimerGenerationProgressHandle =
            TimerManager::AddTimer(1, 0, this, &HubGeneratorBuilding::UpdateGeneratorProgress);
}

// The timer calls this long after Refresh made its checks, and the building stage may have changed
// since, so everything is tested again.
void HubGeneratorBuilding::UpdateGeneratorProgress() {
    if (PlayerGenData && CurrentBuildingStage && CurrentBuildingStage->GeneratorDisplay)
        CurrentBuildingStage->GeneratorDisplay->UpdateProgress(*PlayerGenData);
}

void HubGeneratorBuilding::ProcessBuildingTap() {
    HubBuilding::ProcessBuildingTap();
    // Without a record there is nothing to collect, and while an ad or its collection is under way
    // the tap ends here.
    if (SelectionState != BuildingSelectionState::Selectable || !PlayerGenData) return;
    if (!PlayerGenData->Finished()) {
        if (Type == BuildingType::GeneratorRunes)
            ShowToolTip(Localise("TOOLTIP_GENERATOR_RUNE", UtilityMethods::TimeLeft(PlayerGenData->TimeRemaining())),
                        40);
        return;
    }
    // With no ad ready, the player collects at once, without the question.
    if (!CheckAdsReady()) return SendCollectionMsg(GeneratorPID, false);
    UpdateGeneratorProgress();
    ShowAdConfirmation();
}

// Asks whether to watch an ad, and lists everything that the generator can give.
void HubGeneratorBuilding::ShowAdConfirmation() {
    const auto* kind = ContentLayer::GetDataObject<ContentGeneratorData>(GeneratorPID);
    // If the generator or its roll table is unknown, the question still appears, with an empty
    // list of rewards.
    const auto table = kind ? GeneratorRollableManager::Instance()->GetTable(kind->RollTableName) : nullptr;
    const engine::Ref<RewardListConfirmation> question = HubView::Instance()->WatchAdConfirmation;
    if (!question) return ShowAd();
    const std::string title = Type == BuildingType::GeneratorRunes ? "LOC_WATCH_AD_TITLE_RUNE" : "LOC_WATCH_AD_TITLE";
    // The answer can come after the building is gone, so the callback holds a Ref and tests it
    // before use.
    const engine::Ref<HubGeneratorBuilding> self = this;
    question->Populate(
        true, table ? table->DropAll() : Rollables(),
        [self] {
            if (self) self->ShowAd();
        },
        {}, title, "LOC_WATCH_AD_BODY");
}

void HubGeneratorBuilding::ShowAd() {
    // Set before the ad starts, so that a failure reported at once can still set it back to
    // Selectable.
    SelectionState = BuildingSelectionState::WaitingGenerator;
    // A placement has only one listener. Another building with the same placement may have replaced this one.
    Ads::Instance()->RegisterAdListener(this, AdPlacementId);
    Ads::Instance()->ShowAd(AdPlacementId);
}

void HubGeneratorBuilding::OnAdFinished(AdFinishedResult result, const std::string&) {
    if (result == AdFinishedResult::Failed) {
        UpdateGeneratorProgress();
        SelectionState = BuildingSelectionState::Selectable;
        return;
    }
    // A skipped ad still collects, with the flag set in the message, but only a finished one
    // counts in the statistics. SelectionState stays as it is until OnCollectionComplete.
    const bool skipped = result == AdFinishedResult::Skipped;
    SendCollectionMsg(GeneratorPID, skipped);
    if (!skipped) Stats::LogStat(OrvaneAccounts::UserID(), StatType::AddWatched, 1);
}

void HubGeneratorBuilding::SendCollectionMsg(unsigned gid, bool adSkipped) {
    if (gid != GeneratorPID) return;
    ServerWait::Show();
    Dispatcher::Send(
        MGeneratorCollect::CMsg{.UserID = OrvaneAccounts::UserID(), .GenPID = GeneratorPID, .AdSkipped = adSkipped});
}

void HubGeneratorBuilding::OnCollectionComplete(const HubGeneratorCollectedEventArgs& args) {
    if (args.GeneratorID != GeneratorPID) return;
    UpdateGeneratorProgress();
    SelectionState = BuildingSelectionState::Selectable;
    ShopUserInterface::Instance()->ShowRewardPanels(args.MergedRewards);
    // The reward panels above don't depend on the stage; only the animation and its sound need one
    // with a GeneratorCollectAnim.
    if (!CurrentBuildingStage || !CurrentBuildingStage->GeneratorCollectAnim) return;
    CurrentBuildingStage->GeneratorCollectAnim->HandleRewardsRecieved(args.MergedRewards);
    ZXAudioManager::PlayOneShot(SoundEvent::UIAdd);
}

// ---- The hatchery ----

void HubHatcheryBuilding::Initialise() {
    HubBuilding::Initialise();
    RefreshWith(DataLayer::Instance()->PlayerIncubators, *this);
}

// Takes the smallest EndTime among the incubators in use. The comparison is strict, so with end
// times of 300, 120 and 120 the first 120 that is met stays.
std::shared_ptr<PlayerIncubatorData> HubHatcheryBuilding::GetClosestToHatching() {
    std::shared_ptr<PlayerIncubatorData> closest;
    for (const auto& [id, incubator] : DataLayer::Instance()->PlayerIncubators)
        if (incubator->InUse() && (!closest || *incubator->EndTime < *closest->EndTime)) closest = incubator;
    return closest;
}

void HubHatcheryBuilding::Refresh() {
    HubBuilding::Refresh();
    if (!CurrentBuildingStage || !CurrentBuildingStage->HatcheryDisplay) return;
    engine::Object* display = CurrentBuildingStage->HatcheryDisplay->GetObject();
    const IGNType badge = Badge() ? Badge()->CurrentType : IGNType::Invalid;
    // The timer may go on while a badge hides the display, but UpdateHatchingProgress never
    // switches it on, so it stays hidden until a later Refresh.
    if (badge == IGNType::IncubationFinished || badge == IGNType::Tutorial || badge == IGNType::CanIncubateEgg)
        return display->SetActive(false);
    CurrentIncubator = GetClosestToHatching();
    // This has to come before UpdateHatchingProgress, which hides the display again if the egg's
    // time is already over.
    display->SetActive(bool(CurrentIncubator));
    if (!CurrentIncubator) return;
    UpdateHatchingProgress();
    if (!TimerGenerationProgressHandle)
        TimerGenerationProgressHandle =
            TimerManager::AddTimer(1, 0, this, &HubHatcheryBuilding::UpdateHatchingProgress);
}

void HubHatcheryBuilding::UpdateHatchingProgress() {
    if (!CurrentIncubator || !CurrentBuildingStage || !CurrentBuildingStage->HatcheryDisplay) return;
    if (*CurrentIncubator->EndTime >= TimerManager::GetTime())
        CurrentBuildingStage->HatcheryDisplay->UpdateProgress(*CurrentIncubator);
    else
        CurrentBuildingStage->HatcheryDisplay->GetObject()->SetActive(false);
}

void HubHatcheryBuilding::OnDestroy() {
    HubBuilding::OnDestroy();
    TimerManager::ClearTimer(TimerGenerationProgressHandle);
}

}  // namespace game
