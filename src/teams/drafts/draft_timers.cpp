/*
 * Drives three pointers to the notice board: a button that counts down the limited notice ending
 * soonest, news panels that lead to the board, and a countdown beside a heading. All of them read
 * the player's notices from DataLayer, and the button also listens for changes to them. Both
 * countdowns clear their old timer before they set the next one, so repeated calls don't leave
 * several running for one component.
 */
#include "teams/drafts/draft_timers.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/player_tb_draft_data.h"
#include "data/rules/feature_controller.h"
#include "frame/landing/landing_view.h"
#include "navigation/state_manager.h"
#include "teams/drafts/drafts_view.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(DraftButtonController)
REGISTER(TBPanel)
REGISTER(DraftHeadingTimer)

namespace {

bool IsOpen(Feature feature = Feature::TeamBuilding) {
    return FeatureController::IsFeatureUnlocked(feature, DataLayer::Instance()->UserGameData.get());
}

// Whether the player can answer this notice now, but only for a few days.
bool IsTemporary(const PlayerTBDraftData& held) {
    const ContentTBDraftData* draft = held.Content();
    return draft && draft->DraftType == DraftType::Normal && !draft->Persistent && !draft->AvailableFrom.empty() &&
           held.Available() && !held.IsAnswered() && IsOpen(draft->FeatureRequired);
}

}  // namespace

// ---- The button ----

// The player's notices may arrive after the first screen has opened.
void DraftButtonController::OnStart() {
    DataLayer::Instance()->PlayerDrafts.CollectionChanged.Add(this, [this](const auto&) {
        // Refresh can show the button, so a change that arrives on another screen must not reach
        // it.
        if (StateManager::IsState<State::Hub>() || StateManager::IsState<State::Map>()) Refresh();
    });
}

void DraftButtonController::OnListenerDestroy() {
    // The listener captures this, so it must be removed before the object goes. The data layer may
    // already be gone by then.
    if (!DataLayer::IsNull()) DataLayer::Instance()->PlayerDrafts.CollectionChanged.RemoveAll(this);
}

void DraftButtonController::OnClick() {
    StateManager::ChangeState<State::TeamBuildingDrafts>();
}

void DraftButtonController::Refresh() {
    // Starting from none hides the button when the feature is locked or no notice qualifies. If
    // two notices end at the same time, the earlier one in the list stays.
    CurrentDraft = nullptr;
    if (IsOpen())
        for (const auto& held : DataLayer::Instance()->PlayerDrafts.List())
            if (IsTemporary(*held) && (!CurrentDraft || held->TimeRemaining() < CurrentDraft->TimeRemaining()))
                CurrentDraft = held;
    SetShown(ButtonReference, CurrentDraft != nullptr);
    if (CurrentDraft) UpdateBundleText();
}

void DraftButtonController::UpdateBundleText() {
    TimerManager::ClearTimer(TimerTextHandle);
    // Once the time is up, Refresh chooses again among the remaining notices or hides the button.
    if (!CurrentDraft || CurrentDraft->TimeRemaining() <= 0) return Refresh();
    SetWords(ButtonText, UtilityMethods::TimeLeft(CurrentDraft->TimeRemaining()));
    TimerTextHandle = TimerManager::AddTimer(1, 1, this, &DraftButtonController::UpdateBundleText);
}

// The listener from OnStart stays, so a change of the notices on the hub or map can bring the
// button back.
void DraftButtonController::Cleanup() {
    TimerManager::ClearTimer(TimerTextHandle);
    TimerTextHandle = {};
    SetShown(ButtonReference, false);
}

// ---- Panels in the news ----

void TBPanel::Initialise() {
    if (IsInitialised) return;
    Setup();
    RegisterEnterExitListeners();
    IsInitialised = true;
}

void TBPanel::Setup() {
    for (const auto& button : PanelButtons) {
        if (!button) continue;
        // Dropping the old handlers first lets Setup run again without one tap acting twice. While
        // the board is locked, the buttons stay without a handler.
        button->Clicked.RemoveAll();
        if (!IsOpen()) continue;
        button->Clicked.Add(this, [] {
            LandingView::Instance()->HidePopup();
            StateManager::ChangeState<State::TeamBuildingDrafts>();
        });
    }
}

// The panels are chosen before the player's notices have arrived. Until then, those that are on the board today count.
bool TBPanel::IsSelfValid() const {
    // The locked panel is the counterpart of the others and ignores DraftPIDs. For the others, an
    // empty DraftPIDs means that they are not valid.
    if (IsDraftingLockedPanel) return !IsOpen();
    const auto& held = DataLayer::Instance()->PlayerDrafts;
    return IsOpen() && std::ranges::any_of(DraftPIDs, [&](unsigned pid) {
               if (held.Count() > 0) return held.ContainsKey(pid);
               const auto* draft = ContentLayer::GetDataObject<ContentTBDraftData>(pid);
               return draft && draft->Available();
           });
}

// ---- Countdown beside a heading ----

void DraftHeadingTimer::OnEnable() {
    if (draftType == DraftType::Normal) return;
    TimerManager::ClearTimer(timerHandle);
    UpdateTimedText();
}

void DraftHeadingTimer::UpdateTimedText() {
    TimerManager::ClearTimer(timerHandle);
    const auto& drafts = DataLayer::Instance()->PlayerDrafts.List();
    const auto first = std::ranges::find_if(drafts, [this](const auto& held) {
        const ContentTBDraftData* content = held->Content();
        return content && content->DraftType == draftType;
    });
    if (first == drafts.end()) return;
    // Read before the reload below, so that nothing uses first after a call that may change the
    // list. The timer is set again even at 0, so a later tick can pick up new notices; if no
    // notice of this type is held, the countdown stops until the next OnEnable.
    const double left = (*first)->TimeRemaining();
    if (left <= 0) TeamBuildingSystemDrafts::Instance()->CheckForReloadDrafts(true);
    SetWords(timer, UtilityMethods::TimeLeft(left));
    timerHandle = TimerManager::AddTimer(1, 0, this, &DraftHeadingTimer::UpdateTimedText);
}

void DraftHeadingTimer::ShowTooltip() {
    if (timer && heading)
        ToolTipManager::Instance()->Show(Localise("LOC_DRAFT_TIMER", heading->Content(), timer->Content()), this, {},
                                         false);
}

}  // namespace game
