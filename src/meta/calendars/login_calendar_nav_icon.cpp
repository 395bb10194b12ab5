/*
 * Keeps a row of icons, one for each active calendar, each showing the next unclaimed reward and a
 * highlight when a claim is due. RecheckCalendarStatus waits for the calendar system if necessary,
 * then UpdateNavIcons hands each active calendar to an icon, making new icons when there are too
 * few. Each icon then looks after itself: it retries while its calendar's entry isn't loaded and
 * sets a timer for the moment its highlight is due. Pressing an icon selects its calendar and
 * opens the calendar screen.
 */
#include "meta/calendars/login_calendar_nav_icon.h"

#include <algorithm>

#include "core/optional_parts.h"
#include "engine/scene/template.h"
#include "navigation/state_manager.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/reward_picture.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(LoginCalendarNavIconArray)
REGISTER(LoginCalendarNavIcon)

// ---- The icon of one calendar ----

void LoginCalendarNavIcon::UpdateNavIcon(int calendarPID) {
    if (calendarCountdown) calendarCountdown->Setup(calendarPID, true);
    // The icon may have shown another calendar before; -1 makes sure that the reward is drawn
    // anew. The new number must be stored before the highlight is checked, which reads it.
    if (std::exchange(CalendarPID, calendarPID) != calendarPID) cache = -1;
    if (!SheetSystem().HasActiveCalendar()) return;
    CheckHighlightCallback();
    const auto record = SheetSystem().GetActiveCalendarData(calendarPID);
    const auto calendar = LoginCalendarDataTable::Instance()->GetEntry(calendarPID);
    if (!calendar) {
        // The entry may still be loading, so this tries again every half second while the icon is
        // visible. It uses the number stored by then, which may be a different calendar.
        if (GetObject()->ActiveInHierarchy()) InvokeLater(0.5f, [this] { UpdateNavIcon(CalendarPID); });
        return;
    }
    const bool is_resetting = calendar->mode == LoginCalendarConstants::Mode::Resetting;
    SetShown(resettingIconRoot, is_resetting);
    if (is_resetting) {
        SetShown(cardRoot, false);
        SetShown(icon, false);
        return;
    }
    // Without a record nothing has been claimed, so the first day is taken. If all days are
    // claimed, the picture stays as it was.
    const auto day = std::ranges::find_if(
        calendar->days, [&](const LoginCalendarDay& day) { return !record || !record->IsDayClaimed(day.PID); });
    // Draws only when the day has changed; otherwise every update would rebuild the chest card.
    if (day != calendar->days.end() && std::exchange(cache, day->PID) != day->PID) Populate(*day);
}

void LoginCalendarNavIcon::Populate(const LoginCalendarDay& day) {
    const std::vector<RewardData> rewards = day.Reward.GetRewards(RewardSourceType::CalendarLogin);
    const bool is_single = rewards.size() == 1;
    SetShown(icon, is_single);
    SetShown(cardRoot, !is_single);
    if (is_single) return SetPicture(icon, PictureOfReward(rewards[0], rewards[0].Quantity));
    if (!cardRoot) return;
    cardRoot->DestroyChildren();
    if (ChestRewardCard* card =
            ChestSystem::Instance()->GenerateChestCard(day.Reward.GetChestName(), cardRoot.Get(), false))
        card->RewardButton->SetInteractable(false);
}

void LoginCalendarNavIcon::CheckHighlightCallback() {
    TimerManager::ClearTimer(timerHandle);
    const bool is_due = SheetSystem().HasPendingClaim(CalendarPID);
    SetShown(Highlight, is_due);
    if (is_due || !SheetSystem().HasRemainingClaims(CalendarPID)) return;
    // At least a second, so that a time of zero without a pending claim doesn't restart the check
    // in a tight loop. Once a claim is due, no timer runs until the next update.
    const double left = std::max(1.0, SheetSystem().TimeTillNextClaim(CalendarPID));
    timerHandle = TimerManager::AddTimer(left, 1, this, &LoginCalendarNavIcon::CheckHighlightCallback);
}

void LoginCalendarNavIcon::OnIconPressed() {
    // Set before the change of state, so that the selection is in place when the calendar screen
    // opens.
    SheetSystem().SelectedActiveCalendar = CalendarPID;
    StateManager::ChangeState<State::LoginCalendar>();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
    SetShown(Highlight, false);
}

// ---- The row of icons ----

void LoginCalendarNavIconArray::Appear() {
    SetShown(Icons, LoginCalendarSystem::IsUnlocked());
    RecheckCalendarStatus();
}

void LoginCalendarNavIconArray::Vanish() {
    SetShown(Icons, false);
    for (const auto& icon : navIcons) icon->CleanUp();
}

void LoginCalendarNavIconArray::RecheckCalendarStatus() {
    if (!LoginCalendarSystem::IsUnlocked()) return;
    // Before the system is ready, a visible row waits in Setup; a hidden one does nothing and
    // depends on a later call.
    if (SheetSystem().IsInitialised)
        UpdateNavIcons();
    else if (GetObject()->ActiveInHierarchy())
        Start(Setup());
}

engine::Routine LoginCalendarNavIconArray::Setup() {
    co_await engine::Until([] { return SheetSystem().IsInitialised; });
    UpdateNavIcons();
}

void LoginCalendarNavIconArray::UpdateNavIcons() {
    if (!Icons) return;
    // Icons are reused and never removed here. With three icons and one calendar left, the other
    // two stay hidden.
    for (const auto& icon : navIcons) icon->GetObject()->SetActive(false);
    const std::vector<int> sheets = SheetSystem().ActiveCalendarPIDs();
    Icons->SetActive(!sheets.empty());
    for (size_t i = 0; i < sheets.size(); ++i) {
        if (navIcons.size() <= i)
            navIcons.emplace_back(engine::Copy(Template, Icons.Get())->Get<LoginCalendarNavIcon>());
        // Must come before the update, because an inactive icon wouldn't retry if its entry isn't
        // loaded.
        navIcons[i]->GetObject()->SetActive(true);
        navIcons[i]->UpdateNavIcon(sheets[i]);
    }
}

// The index is the position in the list of active calendars at the last update. It may lead to a
// hidden icon left over from a longer list; outside the row, the result is null.
LoginCalendarNavIcon* LoginCalendarNavIconArray::GetNavIcon(int index) {
    return index >= 0 && size_t(index) < navIcons.size() ? navIcons[size_t(index)].Get() : nullptr;
}

}  // namespace game
