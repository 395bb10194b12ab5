/*
 * Shows an icon for the running seasonal event and one for the running challenge event, each with
 * a countdown and a press that opens the event's screen. Refresh, shared by both controllers, asks
 * its controller for the event, then hides the icon, updates it or loads a new one. LoadIcon adds
 * the icon's component to the loaded object and calls Setup, after which the icon's own timer
 * keeps the countdown going.
 */
#include "meta/events/event_buttons.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "meta/events/asset_place.h"
#include "meta/events/challenge_event_system.h"
#include "meta/events/seasonal_event_system.h"
#include "navigation/state_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(SeasonalEventButtonController)
SYSTEM(ChallengeEventButtonController)
REGISTER(SeasonalEventNavIcon, ChallengeEventNavIcon)

// ---- The icon ----

const ContentDataObject* SeasonalEventNavIcon::CurrentData() const {
    return SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
}
const ContentDataObject* ChallengeEventNavIcon::CurrentData() const {
    return ChallengeEventSystem::Instance()->ActiveChallengeEventData;
}

// Needs an active event, as the data is used without a check; Setup tests CurrentData first.
unsigned SeasonalEventNavIcon::Guest() const {
    return SeasonalEventSystem::Instance()->ActiveSeasonalEventData->SeasonalMonster;
}
unsigned ChallengeEventNavIcon::Guest() const {
    return ChallengeEventSystem::Instance()->ActiveChallengeEventData->ChallengeMonster;
}

void EventNavIcon::Setup() {
    CurrentEvent = CurrentData() ? CurrentData()->PID : 0;
    const auto* guest = CurrentData() ? ContentLayer::GetDataObject<ContentMonsterData>(Guest()) : nullptr;
    if (guest) GetObject()->Part<engine::Image>("Sign").SetSprite(MonsterFactory::Instance()->GetMonsterHead(*guest));
    TimerText = &GetObject()->Part<engine::Text>("Time/Label");
    if (auto* button = Get<engine::Button>()) {
        // Setup may run again on the same button, and a press must still call the handler only
        // once.
        button->Clicked.RemoveAll();
        button->Clicked.Add(this, &EventNavIcon::OnIconPressed);
    }
    UpdateTimerText();
}

// Refresh and Setup call this as well as the timer, so the old timer goes first to keep a single
// countdown.
void EventNavIcon::UpdateTimerText() {
    TimerManager::ClearTimer(timerHandle);
    const ContentDataObject* event = CurrentData();
    if (!event) return;
    const double left = event->TimeRemaining();
    // The countdown stops here, as no new timer is set.
    if (left <= 0) return SetWords(TimerText, Localise("LOC_GUEST_AT_DOOR"));
    SetWords(TimerText, UtilityMethods::TimeLeft(left));
    timerHandle = TimerManager::AddTimer(1, 1, this, &EventNavIcon::UpdateTimerText);
}

void EventNavIcon::OnIconPressed() {
    StateManager::ChangeState(Screen());
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
}

// ---- The place of the icon ----

namespace {
constexpr const char* kUsualIcon = "MonthlyEventPageBtn";
}

bool SeasonalEventButtonController::IsReady() {
    return SeasonalEventSystem::IsUnlocked();
}
// Leaves icon untouched without an event. An empty name makes Refresh fall back to the usual icon.
const ContentDataObject* SeasonalEventButtonController::Event(std::string& icon) {
    const auto* event = SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
    if (event) icon = event->NavIcon;
    return event;
}
bool ChallengeEventButtonController::IsReady() {
    return ChallengeEventSystem::IsUnlocked();
}
const ContentDataObject* ChallengeEventButtonController::Event(std::string& icon) {
    const auto* event = ChallengeEventSystem::Instance()->ActiveChallengeEventData;
    if (event) icon = event->NavIcon;
    return event;
}

template <class T, class Icon>
void EventButtonController<T, Icon>::Refresh() {
    if (!IconRoot || !this->GetObject()->ActiveInHierarchy()) return;
    std::string name;
    const ContentDataObject* event = T::IsReady() ? T::Event(name) : nullptr;
    SetShown(IconRoot, event);
    if (!event) return;
    // The icon for this event is already there, so only its text and timer are renewed. Another
    // PID means another event, and its icon is loaded.
    if (NavIcon && NavIcon->CurrentEvent == event->PID) return NavIcon->UpdateTimerText();
    LoadIcon(static_cast<T*>(this), name.empty() ? kUsualIcon : name, event->PID);
}

// Holds the controller in a Ref, because it may be destroyed while the icon loads.
template <class T, class Icon>
engine::Async<void> EventButtonController<T, Icon>::LoadIcon(engine::Ref<T> self, std::string name, unsigned event) {
    const engine::Ref<engine::Object> made = co_await self->IconRoot->Show(std::move(name));
    if (!self || !made) co_return;
    self->NavIcon = made->template Add<Icon>();
    self->NavIcon->Setup();
}

// NavIcon is kept, so a later Refresh for the same event can show it again without loading.
template <class T, class Icon>
void EventButtonController<T, Icon>::Cleanup() {
    SetShown(IconRoot, false);
    if (NavIcon) NavIcon->CleanUp();
}

// The template's bodies are in this source file, so both versions have to be instantiated here for
// other files to link to them.
template class EventButtonController<SeasonalEventButtonController, SeasonalEventNavIcon>;
template class EventButtonController<ChallengeEventButtonController, ChallengeEventNavIcon>;

}  // namespace game
