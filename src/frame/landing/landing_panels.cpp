/*
 * Implements three panels of the news on top of LandingViewPanel. WhatsNewPanel pauses the turning
 * of its area through LandingView, driven by scroll events, page changes and a timer in Update().
 * FounderGiftPanel looks for founder gifts among the pending rewards whenever the news opens,
 * sends a claim to the server, and applies the reply in Handle(). Both subscribe to the opening
 * and closing of the news once, guarded by IsInitialised.
 */
#include "frame/landing/landing_panels.h"

#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/pending_rewards_data.h"
#include "data/rules/feature_controller.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "frame/landing/landing_view.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"

namespace game {

REGISTER(ContinuePanel, WhatsNewPanel, FounderGiftPanel)

// ---- ContinuePanel ----

bool ContinuePanel::IsValidPanel() const {
    const UserData* player = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserGameData.get();
    // With the flag set, the panel is valid while the hub is locked; without it, once the hub is
    // unlocked. So for two panels with opposite flags, exactly one is valid.
    return FeatureController::IsFeatureUnlocked(Feature::Hub, player) != IsActiveWhenHubLocked;
}

void ContinuePanel::GoToHub() {
    StateManager::ChangeState<State::Hub>();
}
void ContinuePanel::GoToMap() {
    StateManager::ChangeState<State::Map>();
}

// ---- WhatsNewPanel ----

void WhatsNewPanel::Initialise() {
    if (IsInitialised) return;
    const std::string& version = engine::Device().app_version;
    // Drops the last part of the version: "1.24.3" is shown as "1.24".
    if (Version) Version->SetContent(Localise("LANDING_NEW_2", version.substr(0, version.rfind('.'))));
    if (ScrollRect) ScrollRect->Changed.Add(this, &WhatsNewPanel::HandleScroll);
    RegisterEnterExitListeners();
    IsInitialised = true;
}

void WhatsNewPanel::OnListenerDestroy() {
    if (ScrollRect) ScrollRect->Changed.RemoveAll();
    LandingViewPanel::OnListenerDestroy();
}

bool WhatsNewPanel::IsAtTop() const {
    // A panel without a scroll view counts as being at its top. At the default of 0.85, a position
    // of 0.9 is at the top and 0.8 isn't.
    return !ScrollRect || ScrollRect->NormalizedPosition().y >= HeightToCancelAutoScroll;
}

void WhatsNewPanel::HoldParent(bool hold) {
    if (hold)
        LandingView::Instance()->PauseCarouselTimer(PanelID);
    else
        LandingView::Instance()->ResumeCarouselTimer(PanelID);
    // Remembered so that HandleScroll() doesn't pause again and OnExitLanding() releases only a
    // hold that is still on.
    IsPausingParent = hold;
}

void WhatsNewPanel::OnEnterLanding() {
    if (ScrollRect) ScrollRect->SetNormalizedPosition({0, 1});
    // A value at the delay means that no countdown is running: Update() can't see it cross the
    // limit until a scroll sets it to 0.
    TimeSinceLastInteraction = DelayBeforeResumingParent;
    if (ScrollIndex == 0) HoldParent(true);  // OnIndexChange() isn't called if the first page is still selected
}

// Otherwise, the area could still be paused when the news is opened the next time.
void WhatsNewPanel::OnExitLanding() {
    if (IsPausingParent) HoldParent(false);
    TimeSinceLastInteraction = DelayBeforeResumingParent;
}

void WhatsNewPanel::HandleScroll(engine::Vec2 position) {
    // The scroll view also reports its first layout, before the player has scrolled at all.
    if (position.y >= 1 && TimeSinceLastInteraction >= DelayBeforeResumingParent) return;
    // Each scroll restarts the countdown, so the delay runs from the last one.
    TimeSinceLastInteraction = 0;
    if (!IsPausingParent && IsVisiblePage()) HoldParent(true);
}

void WhatsNewPanel::Update() {
    // Comparing the time before and after this frame makes the end of the delay fire once. With a
    // delay of 1, going from 0.98 to 1.01 fires; the next frame starts at 1.01 and doesn't.
    const float before = std::exchange(TimeSinceLastInteraction, TimeSinceLastInteraction + engine::Clock::Delta());
    const bool is_over = before < DelayBeforeResumingParent && TimeSinceLastInteraction >= DelayBeforeResumingParent;
    // If the player stopped further down, the area stays paused: they are probably still reading.
    if (is_over && IsAtTop()) HoldParent(false);
}

void WhatsNewPanel::OnIndexChange(int index) {
    LandingViewPanel::OnIndexChange(index);
    HoldParent(IsVisiblePage() && IsAtTop());
}

// ---- FounderGiftPanel ----

namespace {

// Called both to decide whether there are gifts and to fill the claim, so the claim names what is
// pending at the moment of the click. DataLayer must exist.
std::vector<std::string> FounderGifts() {
    std::vector<std::string> ids;
    for (const auto& [pid, reward] : DataLayer::Instance()->PendingRewards)
        if (reward->PendingReward.TrackingSource == RewardSourceType::Founder) ids.push_back(reward->PID);
    return ids;
}

}  // namespace

void FounderGiftPanel::Initialise() {
    if (IsInitialised) return;
    Setup();
    RegisterEnterExitListeners();
    IsInitialised = true;
}

void FounderGiftPanel::Setup() {
    const bool has_gifts = !FounderGifts().empty();
    if (Root) Root->SetActive(has_gifts);
    for (const engine::Ref<engine::Button>& button : PanelButtons) {
        if (!button) continue;
        // Setup() runs again at each opening. Without the removal, one click would send several
        // claims.
        button->Clicked.RemoveAll();
        if (has_gifts) button->Clicked.Add(this, &FounderGiftPanel::Claim);
    }
}

void FounderGiftPanel::Claim() {
    // Registered only while a claim is pending, because other code also claims rewards.
    IMessageHandler<MClaimPendingReward, MsgSender::Server>::Register(this);
    ServerWait::Show();
    Dispatcher::Send(MClaimPendingReward::CMsg{
        .UserID = OrvaneAccounts::UserID(), .RequestingExpiredRewards = true, .PendingRewardIDs = FounderGifts()});
}

engine::Routine FounderGiftPanel::Handle(MClaimPendingReward::SMsg reply) {
    // Removed first, so that replies to claims made elsewhere don't end up here.
    IMessageHandler<MClaimPendingReward, MsgSender::Server>::Remove(this);
    ServerWait::Hide();
    if (Root) Root->SetActive(false);
    // The rewards are applied and taken out of the stash before the chest is shown, so the data
    // doesn't depend on the wait below.
    RewardReceiver::ApplyRewards(reply.Results);
    RemoveFromStash(reply.PendingRewardPIDsToRemove);
    co_await ChestSystem::Instance()->ShowRewards("ChestBaseFounders", reply.Results);
}

void FounderGiftPanel::OnListenerDestroy() {
    // The panel may be destroyed while its claim is still pending.
    IMessageHandler<MClaimPendingReward, MsgSender::Server>::Remove(this);
    LandingViewPanel::OnListenerDestroy();
}

}  // namespace game
