/*
 * Decides when to ask the player about the game, and handles his answers. A change in battle
 * progress sets QueuePopup; entering the map takes that flag and starts ShowWhenCalm, which waits
 * for a quiet moment before it opens the pop-up. The answers act on a stored count that, once it
 * reaches the configured maximum, stops further pop-ups from being queued.
 */
#include "ui/screens/rate_app.h"

#include <algorithm>

#include "content/config/build_settings.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "notify/analytics_system.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"
#include "ui/frame/pop_up_handler.h"
#include "ui/screens/feedback_popup.h"

namespace Preferences = engine::Preferences;

namespace game {

SYSTEM(RateAppManager)
REGISTER(RateAppPopup)

namespace {

// How often the player has said yes; the most there can be once he went to the store.
constexpr const char* kDisplays = "NumRateAppDisplays";

bool IsBusy(const ChapterMap& chapter) {
    return TutorialSystem::Instance()->TutorialRunning() || DialogueSystem::Instance()->IsRunning() ||
           chapter.IsNodePassRunning() || chapter.IsNodeUnlockRunning();
}

}  // namespace

// ---- When ----

void RateAppManager::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Compares addresses, so only changes to the current user's own object count, not those to
    // another UserData.
    if (e.Property != "BattleProgressT1" || &e.Data != UtilityMethods::User().get()) return;
    const ClientConfig& config = *Global::CConfig;
    // With a maximum of 3, stored counts of 0 to 2 pass.
    if (Preferences::GetInt(kDisplays) >= config.RateAppMaxDisplays) return;
    // The medal held before the battle decides: repeating a battle that already had one queues
    // nothing.
    const bool is_first_win = e.Data.LastBattlePreviousMedal == MedalQuality::Incomplete;
    if (is_first_win && std::ranges::count(config.RateAppBattles, e.Data.LastBattleBitSet)) QueuePopup = true;
}

void RateAppManager::OnEnterState(State::Map, State::Type) {
    // The flag is cleared as it is read, so entering the map again doesn't start a second routine
    // for the same request. ShowWhenCalm sets it again if the player leaves too early.
    if (std::exchange(QueuePopup, false)) Start(ShowWhenCalm());
}

engine::Routine RateAppManager::ShowWhenCalm() {
    const auto is_calm = [] {  // the map is still on its way when its screen opens
        const ChapterMap* chapter = MapManager::IsNull() ? nullptr : MapManager::Instance()->LoadedChapter();
        return chapter && !IsBusy(*chapter);
    };
    while (StateManager::IsState<State::Map>() && !is_calm()) co_await engine::NextFrame();
    // The loop also ends when the player leaves the map, so the state is asked once more to tell
    // the two cases apart.
    if (StateManager::IsState<State::Map>())
        PopUpHandler::Instance()->ShowRateApp();
    else
        QueuePopup = true;  // a lesson has led him away: next time
}

void RateAppManager::TriggerAndroidReviewPopup() {
    const std::string& page = BuildSettings::Current().StoreAddress;
    if (!page.empty()) engine::OpenAddress(page);
}

// ---- The questions ----

void RateAppPopup::HandleUserLike() {
    // Counted before the checks below, so a yes is stored even if no animation can be played.
    Preferences::SetInt(kDisplays, Preferences::GetInt(kDisplays) + 1);
    const UserData* player = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserGameData.get();
    // The animation to play is looked up in the configuration for this player, so it can differ
    // between players.
    if (Animator && player) Animator->Play(Global::CConfig->RateAppPopupType.GetValue(*player));
}

void RateAppPopup::HandleUserDislike() {
    // This pop-up is removed before the form is asked for. The count stays as it is, so a player
    // who says no can be asked again after another first win.
    PopUpHandler::Instance()->RemovePopUp(*this);
    PopUpHandler::Instance()->ShowFeedbackPopup(FeedbackPopupSource::RateApp);
}

void RateAppPopup::HandleUserRatingCancel() {
    AnalyticsSystem::TrackRateApp("RatingClose");
    PopUpHandler::Instance()->RemovePopUp(*this);
}

void RateAppPopup::HandleUserRatingConfirm() {
    RateAppManager::TriggerAndroidReviewPopup();
    AnalyticsSystem::TrackRateApp("RatingSubmit");
    // Jumps to the maximum instead of adding one: with a maximum of 3, a count of 1 becomes 3, and
    // HandlePropertyChange queues nothing more. If the configured maximum is raised later, he can
    // be asked again.
    Preferences::SetInt(kDisplays, Global::CConfig->RateAppMaxDisplays);
    PopUpHandler::Instance()->RemovePopUp(*this);
}

}  // namespace game
