/*
 * RateAppManager decides when to ask, and RateAppPopup handles the answers. A change in battle
 * progress sets QueuePopup, entering the map turns that into a wait for an idle moment, and
 * entering a battle cancels both. The number saved under kDisplays connects the two classes: the
 * pop-up raises it, and the manager stops asking when it reaches RateAppMaxDisplays.
 */
#include "frame/settings/rate_app.h"

#include <algorithm>

#include "content/config/build_settings.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "frame/action_wait_system.h"
#include "frame/pop_up_handler.h"
#include "frame/settings/feedback_popup.h"
#include "online/analytics_system.h"
#include "ui/popups/information_pop_up.h"

namespace Preferences = engine::Preferences;

namespace game {

SYSTEM(RateAppManager)
REGISTER(RateAppPopup)

namespace {

// How often the player has said that they like the game. Once they agree to rate it, this is set to the maximum. Then
// they aren't asked again.
constexpr const char* kDisplays = "NumRateAppDisplays";

}  // namespace

// ---- When to ask ----

void RateAppManager::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // The data is compared by address, so only a change to the current player's own record counts,
    // not one to another UserData object.
    if (e.Property != "BattleProgressT1" || &e.Data != UtilityMethods::User().get()) return;
    const ClientConfig& config = *Global::CConfig;
    if (Preferences::GetInt(kDisplays) >= config.RateAppMaxDisplays) return;
    // This looks at the medal from before the battle. If it was anything but Incomplete, the
    // battle doesn't queue the question.
    const bool is_first_win = e.Data.LastBattlePreviousMedal == MedalQuality::Incomplete;
    if (is_first_win && std::ranges::count(config.RateAppBattles, e.Data.LastBattleBitSet)) QueuePopup = true;
}

void RateAppManager::OnEnterState(State::Map, State::Type) {
    // Reads and clears the flag in one step, so that one win leads to one wait, even if the player
    // enters the map several times.
    if (!std::exchange(QueuePopup, false)) return;
    calm_moment_ = Start(ActionWaitSystem::WaitForOption(
        ActionWaitSystem::Option::All_Map, [] { PopUpHandler::Instance()->ShowRateApp(); }, 0));
}

void RateAppManager::OnEnterState(State::Battle, State::Type) {
    // Both steps are needed: the flag stands for a question that the map hasn't picked up yet, the
    // task for one that is already waiting for its moment.
    QueuePopup = false;
    calm_moment_.Stop();
}

void RateAppManager::TriggerAndroidReviewPopup() {
    const std::string& page = BuildSettings::Current().StoreAddress;
    if (!page.empty() && engine::OpenAddress(page)) return;
    InformationPopUp::ShowInfoPopUp("LOC_RATE_THANKS_HEADER", "LOC_RATE_THANKS", InformationType::Positive);
}

// ---- The questions ----

void RateAppPopup::HandleUserLike() {
    // With a RateAppMaxDisplays of 3, the third "like" brings the count to 3, and
    // HandlePropertyChange() doesn't queue the question any more.
    Preferences::SetInt(kDisplays, Preferences::GetInt(kDisplays) + 1);
    // The value is looked up for this player and names the animation to play, so without player
    // data nothing is played.
    const UserData* player = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserGameData.get();
    if (Animator && player) Animator->Play(Global::CConfig->RateAppPopupType.GetValue(*player));
}

void RateAppPopup::HandleUserDislike() {
    // Closes this pop-up before the next one opens. Otherwise it would stay below the feedback
    // form on the stack and come back afterwards.
    PopUpHandler::Instance()->RemovePopUp(*this);
    PopUpHandler::Instance()->ShowFeedbackPopup(FeedbackPopupSource::RateApp);
}

void RateAppPopup::HandleUserRatingCancel() {
    // The saved count stays as it is, so the player can be asked again while it is below the
    // maximum.
    AnalyticsSystem::TrackRateApp("RatingClose");
    PopUpHandler::Instance()->RemovePopUp(*this);
}

void RateAppPopup::HandleUserRatingConfirm() {
    RateAppManager::TriggerAndroidReviewPopup();
    AnalyticsSystem::TrackRateApp("RatingSubmit");
    Preferences::SetInt(kDisplays, Global::CConfig->RateAppMaxDisplays);
    PopUpHandler::Instance()->RemovePopUp(*this);
}

}  // namespace game
