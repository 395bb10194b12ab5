/*
 * Keeps the current season in step with the server. A check reads the player's active event and
 * asks the server to begin one if there is none; the replies arrive in the Handle methods, which
 * update the season, the map button, the badges and the open screen. An event whose time is up
 * keeps its data, so the guest stays until it is summoned or its dismissal is confirmed. That
 * confirmation clears the season and asks for the next one.
 */
#include "meta/events/seasonal_event_system.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "meta/events/event_buttons.h"
#include "meta/events/seasonal_event_ui.h"
#include "monsters/hatch_system.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(SeasonalEventSystem)

namespace {

// Sends a request that needs nothing but the player's ID.
template <class M>
void Ask() {
    Dispatcher::Send(typename M::CMsg{.UserID = OrvaneAccounts::UserID()});
}

}  // namespace

bool SeasonalEventSystem::IsUnlocked() {
    return FeatureController::IsFeatureUnlocked(Feature::SeasonalEvents);
}

// ---- The current guest ----

void SeasonalEventSystem::CheckSeasonalEventStatus() {
    const unsigned active = UtilityMethods::ActiveSeasonalEvent();
    ActiveSeasonalEventData = active ? ContentLayer::GetDataObject<ContentSeasonalEventData>(active) : nullptr;
    CheckForEventEnded();
    // Also asks if the player has an active event but the content has no data for it.
    if (!ActiveSeasonalEventData) Ask<MBeginSeasonalEvent>();
}

void SeasonalEventSystem::CheckForEventEnded() const {
    // Reports the end but leaves ActiveSeasonalEventData set, because the last chance on the
    // guest's screen still needs it.
    if (ActiveSeasonalEventData && ActiveSeasonalEventData->TimeRemaining() <= 0) Ask<MEndSeasonalEvent>();
}

Routine SeasonalEventSystem::Handle(MBeginSeasonalEvent::SMsg reply) {
    // An ID of 0 means that no event began; the current data is then left as it is.
    if (reply.BeginingSeasonEvent != 0)
        ActiveSeasonalEventData = ContentLayer::GetDataObject<ContentSeasonalEventData>(reply.BeginingSeasonEvent);
    RefreshButton();
    ShowBadges();
    co_return;
}

void SeasonalEventSystem::RefreshButton() {
    if (!SeasonalEventButtonController::IsNull()) SeasonalEventButtonController::Instance()->Refresh();
}

void SeasonalEventSystem::ShowBadges() const {
    const ContentSeasonalEventData* season = ActiveSeasonalEventData;
    const auto user = UtilityMethods::User();
    const auto purse = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserCurrencyData;
    if (!user || !purse) return;
    const bool is_over = season && season->TimeRemaining() <= 0;
    // Counts the boosts already bought, so it is also the index of the next one. With 5
    // increments, step 5 is past the end and gives no boost badge.
    const auto step = size_t(std::max(0, *user->SeasonalEventData->CurrentBoosts));
    // Doesn't look at is_over, as the guest can still be summoned after the end.
    SetBadge(IGNType::SeasonalSummonAvaliable, season && purse->SeasonalSummon >= season->EvaluatedSummonCost());
    SetBadge(IGNType::SeasonalBoostAvaliable, season && !is_over && step < season->BoostIncrements.size() &&
                                                  purse->SeasonalBoost >= season->BoostIncrements[step].Cost);
    SetBadge(IGNType::SeasonalEventEnd, is_over);
}

// ---- On the guest's screen ----

// Sends the guest away, together with the player's tokens, if the player was warned and has agreed.
void SeasonalEventSystem::OnLeaving() {
    const bool is_over = ActiveSeasonalEventData && ActiveSeasonalEventData->TimeRemaining() <= 0;
    // After a summons, the handler of its reply sends this message itself, so EndedViaSummon
    // prevents a second one.
    if (is_over && EndConfirmed && !EndedViaSummon) Ask<MConfirmedSeasonalEventEnd>();
}

void SeasonalEventSystem::OnPresents() {
    ShowBadges();
    if (StateManager::IsState<State::SeasonalEvent>() && seasonalEventUI) seasonalEventUI->UpdateUI();
}

Routine SeasonalEventSystem::Handle(MBoostSeasonalEvent::SMsg reply) {
    ServerWait::Hide();
    // The player may have left the screen before the reply came.
    if (!seasonalEventUI) co_return;
    if (reply.Success) ZXAudioManager::PlayOneShot(SoundEvent::EventBoostSeq);
    seasonalEventUI->HandleBoost(reply);
}

Routine SeasonalEventSystem::Handle(MSumonSeasonalEvent::SMsg reply) {
    ServerWait::Hide();
    if (!reply.Success) co_return;
    // Set before the state changes, because leaving the screen runs OnLeaving, which reads it.
    EndedViaSummon = true;
    HatchSystem& hatch = *HatchSystem::Instance();
    // The hatch screen's creature must be in place before that screen is entered.
    hatch.PendingMonsters = {reply.MonsterData};
    hatch.PendingEggPID = 0;
    StateManager::ChangeState<State::Hatch>();
    Ask<MConfirmedSeasonalEventEnd>();
}

Routine SeasonalEventSystem::Handle(MConfirmedSeasonalEventEnd::SMsg reply) {
    if (!reply.Success) co_return;
    // Cleared first, so that the button and the badges are refreshed without the old guest.
    ActiveSeasonalEventData = nullptr;
    RefreshButton();
    ShowBadges();
    Ask<MBeginSeasonalEvent>();
}

}  // namespace game
