/*
 * Draws the calendar screen: a grid of days, the final reward, the buttons, and a popup for days
 * with several rewards. LoginCalendarUI picks the grid that fits the calendar's length and mode,
 * and the grid sets the state of each day from the player's record. The grids keep pendingIndex,
 * the position of the next day to claim, which Setup finds and ClaimDay moves on. During a claim
 * the system calls WaitNext, then ClaimDay, and finally HandleCalendarDayClaimed through its
 * event. Hide cleans up what Show has filled, but the day objects stay for the next time.
 */
#include "meta/calendars/login_calendar_ui.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "engine/anim/motion.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/rect_transform.h"
#include "meta/events/guest_stage.h"
#include "monsters/view/monster_widgets.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/presents.h"
#include "ui/zx_audio_manager.h"

using engine::Object;

namespace game {

REGISTER(CalendarRewardPopup, LoginCalendarGrid, LoginCalendarGridResetting, LoginCalendarUI)

// ---- A day with several rewards ----

void CalendarRewardPopup::Show(const std::vector<RewardData>& rewards, const engine::Sprite& chest,
                               const std::string& rollableTable, int day) {
    GetObject()->SetActive(true);
    ZXAudioManager::PlayOneShot(SoundEvent::PopupInfo);
    SetWords(PopupTitle, Localise("LOC_CAL_REWARD_TITLE", day));
    SetWords(RewardTitle, rollableTable.empty() ? "" : Localise(rollableTable));
    SetPicture(RewardChest, chest);
    if (!RewardsTransform) return;
    // Removes cards that an earlier Show may have left, if the popup is opened again without Hide.
    RewardsTransform->DestroyChildren();
    ChestSystem::Instance()->GenerateCardsFromRewards(rewards, RewardsTransform.Get(), {.NonChestReveal = true});
}

void CalendarRewardPopup::Hide() {
    if (RewardsTransform) RewardsTransform->DestroyChildren();
    GetObject()->SetActive(false);
}

// ---- Base of all grids of days ----

template <class Item>
std::vector<engine::Ref<Item>> LoginCalendarGridBase::MakeDays() const {
    // Copies the template once for each day and names the copies from 1, while Place gets the
    // index from 0. Without a template the list stays empty.
    std::vector<engine::Ref<Item>> days;
    for (int i = 0; day_ && i < int(calendarLength); ++i) {
        Object* day = engine::Copy(day_, Days.Get());
        day->SetName(std::to_string(i + 1));
        Place(*day, i);
        days.emplace_back(day->Get<Item>());
    }
    return days;
}

void LoginCalendarGridBase::Setup(const LoginCalendarEntry& calendar, CalendarRewardPopup*) {
    // Means that no next day has been found yet. The Setup of the derived grids relies on it to
    // recognise the first unclaimed day, so this base version must run before their loops.
    pendingIndex = -1;
    // The default stays visible until LoadBackground has a replacement, and also if loading fails.
    SetShown(backgroundDefault, true);
    if (backgroundRoot && !calendar.Background.empty()) LoadBackground(this, calendar.Background);
}

// Takes the reference and the name by value, because both must outlive the caller while the load
// is suspended.
engine::Async<void> LoginCalendarGridBase::LoadBackground(engine::Ref<LoginCalendarGridBase> grid, std::string name) {
    const engine::Ref<Object> original =
        co_await DataLoader::LoadAsync<Object>(name, name, AssetBundleLoadType::Cached);
    if (!original) co_return;
    // During the load the grid may have been destroyed or hidden, or have got a background from
    // another load. The asset is then handed back unused, so that no second background is stacked
    // on the first.
    if (!grid || !grid->GetObject()->ActiveInHierarchy() || grid->overrideBackground)
        co_return DataLoader::ReturnAsset(name, true, true, false);
    grid->overrideBackground = engine::Copy(original, grid->backgroundRoot.Get());
    // Remembered because CleanUp needs the name to return the asset.
    grid->loaded_ = name;
    SetShown(grid->backgroundDefault, false);
}

void LoginCalendarGridBase::CleanUp() {
    if (!overrideBackground) return;
    // The copy goes before the asset it was made from is returned. Clearing the reference lets the
    // next Setup load a background again.
    overrideBackground->Destroy();
    overrideBackground = nullptr;
    DataLoader::ReturnAsset(loaded_, true, true, false);
}

// ---- The windows of a house ----

// Fills the rows from the ground floor up. The last place of the ground floor is left out for the door.
void LoginCalendarGrid::Place(Object& day, int index) const {
    // With 4 columns, indices 0 to 2 take places 0 to 2, place 3 is the door, and index 3 moves on
    // to place 4, which is column 0 of row 1.
    const int place = index < columns - 1 ? index : index + 1;
    const engine::Vec2 step{float(place % columns), float(place / columns)};
    engine::RectTransform::Of(&day)->SetAnchoredPosition(lowest + engine::Vec2{cell.x * step.x, cell.y * step.y});
}

LoginCalendarItem* LoginCalendarGrid::Find(int dayPID) const {
    const auto day = std::ranges::find(days, dayPID, [](const auto& day) { return day->PID; });
    return day == days.end() ? nullptr : day->Get();
}

void LoginCalendarGrid::Setup(const LoginCalendarEntry& calendar, CalendarRewardPopup* preview) {
    LoginCalendarGridBase::Setup(calendar, preview);
    // The windows are made once and reused, so later calls only set them up again.
    if (days.empty()) {
        days = MakeDays<LoginCalendarItem>();
        if (Final && !days.empty()) {  // a house shows its last day in the attic, not in a window
            // The last copy is destroyed and Final takes its slot, so the rest of the class can
            // treat the attic as an ordinary last day.
            days.back()->GetObject()->Destroy();
            days.back() = Final;
        }
    }
    // The loop below indexes both lists with the same number, so they have to be equally long.
    if (calendar.days.size() != days.size()) return;
    const auto record = SheetSystem().GetActiveCalendarData(calendar.PID);
    const bool is_due = SheetSystem().HasPendingClaim(calendar.PID);
    for (size_t i = 0; i < days.size(); ++i) {
        LoginCalendarItem& day = *days[i];
        const bool is_last = i + 1 == days.size();
        day.Setup(calendar.days[i], int(i) + 1, preview, calendar.PID);
        // The first unclaimed day becomes the pending one, and those after it are idle or final.
        // With 7 days, 2 claimed and one due, days 1 and 2 are collected, day 3 is ready with
        // pendingIndex 2, days 4 to 6 are idle and day 7 is final. Without a record, as for a
        // calendar that isn't active any more, all days appear collected.
        if (!record || record->IsDayClaimed(day.PID)) {
            day.PlayCollected();
        } else if (pendingIndex < 0) {
            pendingIndex = int(i);
            if (!is_due) {
                day.PlayNext();
                // The last day can be the next one as well, and then gets both looks.
                if (is_last) day.PlayFinal();
                continue;
            }
            day.PlayReadyToClaim();
            day.ForceCounterToCollect();
        } else if (is_last) {
            day.PlayFinal();
        } else {
            day.PlayIdle();
        }
    }
}

void LoginCalendarGrid::ClaimDay(int dayPID) {
    for (size_t i = 0; i < days.size(); ++i) {
        if (days[i]->PID != dayPID) continue;
        days[i]->PlayCurrent();
        // After the last day there is no next one, and -1 makes WaitNext do nothing. In a house of
        // 7, claiming index 5 gives 6, and claiming index 6 gives -1.
        pendingIndex = i + 1 < days.size() ? int(i) + 1 : -1;
        if (pendingIndex >= 0) days[i + 1]->PlayNext();
    }
}

void LoginCalendarGrid::WaitNext() {
    // Called while the claim is on its way to the server, so pendingIndex still points at the day
    // being claimed.
    if (pendingIndex >= 0) days[size_t(pendingIndex)]->PlayNextWait();
}

void LoginCalendarGrid::ShowFinalTooltip() {
    if (!days.empty()) days.back()->ShowTooltipOrClaim();
}

void LoginCalendarGrid::CleanUp() {
    LoginCalendarGridBase::CleanUp();
    // Only the contents of the days are cleaned up. The objects stay in the list, where the next
    // Setup finds them.
    for (const auto& day : days) day->CleanUp();
}

// ---- The cards of a resetting calendar ----

void LoginCalendarGridResetting::Setup(const LoginCalendarEntry& calendar, CalendarRewardPopup* preview) {
    LoginCalendarGridBase::Setup(calendar, preview);
    if (days.empty()) days = MakeDays<LoginCalendarResettingItem>();
    if (calendar.days.size() != days.size()) return;
    const auto record = SheetSystem().GetActiveCalendarData(calendar.PID);
    for (size_t i = 0; i < days.size(); ++i) {
        LoginCalendarResettingItem& day = *days[i];
        day.Setup(calendar.days[i], int(i) + 1, calendar.PID, i + 1 == days.size());
        if (!record || record->IsDayClaimed(day.PID)) {
            day.PlayCollected();
        } else if (pendingIndex < 0) {
            // The index is stored even if the day isn't due yet, because BeReady needs it when the
            // countdown ends with the screen open.
            pendingIndex = int(i);
            if (SheetSystem().HasPendingClaim(calendar.PID)) day.PlayReadyToClaim();
        }
    }
}

void LoginCalendarGridResetting::ClaimDay(int dayPID) {
    const auto day = std::ranges::find(days, dayPID, [](const auto& day) { return day->PID; });
    if (day == days.end()) return;
    (*day)->PlayCollected();
    // After the last card this equals the number of cards, for example 7 of 7, instead of -1 as in
    // a house. BeReady therefore checks the upper bound too.
    pendingIndex = int(day - days.begin()) + 1;
}

void LoginCalendarGridResetting::BeReady() {
    if (pendingIndex >= 0 && size_t(pendingIndex) < days.size()) days[size_t(pendingIndex)]->PlayReadyToClaim();
}

void LoginCalendarGridResetting::CleanUp() {
    LoginCalendarGridBase::CleanUp();
    for (const auto& day : days) day->CleanUp();
}

// ---- The screen ----

LoginCalendarGridBase* LoginCalendarUI::Shown() const {
    const auto fits = [this](const Grid& grid) {
        // Null if there is no calendar, or if no grid has both its length and its mode. The
        // callers test for that.
        return activeCalendar && grid->calendarLength == activeCalendar->calendarLength &&
               grid->calendarMode == activeCalendar->mode;
    };
    const auto grid = std::ranges::find_if(loginCalendarGrids, fits);
    return grid == loginCalendarGrids.end() ? nullptr : grid->Get();
}

void LoginCalendarUI::Show(std::shared_ptr<const LoginCalendarEntry> calendar) {
    GetObject()->SetActive(true);
    activeCalendar = std::move(calendar);
    LoginCalendarGridBase* shown = Shown();
    // The grid has to be active before its Setup runs, because LoadBackground gives up the
    // background of a grid that isn't active.
    for (const Grid& grid : loginCalendarGrids) grid->GetObject()->SetActive(grid.Get() == shown);
    for (const auto& part : PartsOfSheet) SetShown(part, activeCalendar != nullptr);
    SetShown(NoSheet, !activeCalendar);
    // Must return here, since everything below dereferences the calendar.
    if (!activeCalendar) return SetWords(Title, "");
    const auto words = [](const std::string& id) { return id.empty() ? "" : Localise(id); };
    SetWords(Title, words(activeCalendar->TitleLoc));
    SetWords(Description,
             StringUtil::BuildStringFormat(words(activeCalendar->DescriptionLoc), int(activeCalendar->calendarLength)));
    if (shown) shown->Setup(*activeCalendar, preview.Get());
    ShowFinalReward();
    ShowButtons();
}

void LoginCalendarUI::ShowFinalReward() {
    // Both are hidden first, so a resetting calendar, or one without a final day, shows neither.
    SetShown(finalRewardMonsterRoot, false);
    SetShown(finalRewardItemRoot, false);
    const LoginCalendarDay* last = activeCalendar->FinalDay();
    if (activeCalendar->mode == LoginCalendarConstants::Mode::Resetting || !last) return;
    const std::vector<RewardData> rewards = last->Reward.GetRewards(RewardSourceType::CalendarLogin);
    // Only the first reward decides whether a creature is shown, and only its first creature is.
    // If there is none, or its data can't be generated, the item below is shown instead.
    const auto monsters = rewards.empty() ? RecordList<MonsterInitData>() : GetMonstersOfReward(rewards[0]);
    if (const auto prize = monsters.empty() ? nullptr : MonsterFactory::Instance()->GenerateMonsterData(monsters[0])) {
        SetShown(finalRewardMonsterRoot, true);
        // Level 1 is left out, so only a creature of level 2 or more has its level after its name.
        const std::string level = prize->Level > 1 ? " · " + Localise("LV_MEMBER_PANEL", int(*prize->Level)) : "";
        SetWords(MonsterName, prize->BaseData->InterfaceName + level);
        SetPicture(MonsterElementIcon, MonsterFactory::Instance()->GetMonsterElementIcon(prize->Element));
        if (MonsterRarityIcon) MonsterRarityIcon->Setup(int(*prize->Rarity));
        if (finalRewardMonster) finalRewardMonster->Show(prize);
        return;
    }
    SetShown(finalRewardItemRoot, true);
    SetWords(ItemName, "");
    if (!finalRewardItem) return;
    finalRewardItem->DestroyChildren();
    // A chest card stands for a chest whose contents aren't exactly one reward. With exactly one,
    // that reward is shown itself, as it says more than the chest.
    if (const std::string chest = last->Reward.GetChestName(); !chest.empty() && rewards.size() != 1) {
        SetWords(ItemName, LocaliseOr("LOC_" + engine::ToUpper(last->Reward.Reward)));
        if (ChestRewardCard* card = ChestSystem::Instance()->GenerateChestCard(chest, finalRewardItem.Get(), false))
            card->RewardButton->SetInteractable(false);
    } else if (!rewards.empty()) {
        ChestSystem::Instance()->GenerateCardsFromRewards({rewards[0]}, finalRewardItem.Get(),
                                                          {.NonChestReveal = true});
    }
}

void LoginCalendarUI::ShowButtons() {
    if (!activeCalendar) return;
    const int pid = activeCalendar->PID;
    const auto record = SheetSystem().GetActiveCalendarData(pid);
    // A due day implies remaining claims, so these two are never both true, and just one of the
    // claim button, the close button and the ended note is chosen.
    const bool is_due = SheetSystem().HasPendingClaim(pid), is_over = !SheetSystem().HasRemainingClaims(pid);
    SetShown(ClaimButton, is_due);
    SetShown(CloseButton, !is_due && !is_over);
    SetShown(Ended, is_over);
    // Without a record all days count as lit, which matches the grids, where they all appear
    // collected.
    const size_t lit = record ? record->ClaimedDays.size() : activeCalendar->days.size();
    SetWords(Lit, Localise("LOC_CAL_LIT", int(lit), int(activeCalendar->days.size())));
    if (Tomorrow && !is_due && !is_over) {
        Tomorrow->Setup(pid, true);
        // Looks the grid up when the countdown ends, not now, because another calendar may be on
        // the screen by then.
        Tomorrow->TimerFinished = [this] {
            if (LoginCalendarGridBase* grid = Shown()) grid->BeReady();
        };
    }
    if (!is_due || !ClaimGift) return;
    // The record can't be null here: a day is due only if HasRemainingClaims has found the active
    // calendar.
    const auto next =
        std::ranges::find_if(activeCalendar->days, [&](const auto& day) { return !record->IsDayClaimed(day.PID); });
    if (next == activeCalendar->days.end()) return;
    const auto rewards = next->Reward.GetRewards(RewardSourceType::CalendarLogin);
    // The button has room for one present, so a day with several rewards, or none, shows no
    // picture on it.
    ClaimGift->SetActive(rewards.size() == 1);
    if (rewards.size() != 1) return;
    ShowPresent(*ClaimGift, rewards[0]);
    auto& amount = ClaimGift->Part<engine::Text>("Amount");
    amount.SetContent("+" + amount.Content());  // without the plus, it would look like the price of the button
}

void LoginCalendarUI::ShowAgain() {
    // Keeps the calendar alive, because Hide clears activeCalendar and Show needs it again.
    const auto calendar = activeCalendar;
    Hide();
    Show(calendar);
}

void LoginCalendarUI::Hide() {
    // Deactivating the screen also makes a background that is still loading go back to the loader
    // instead of being attached to a hidden grid.
    GetObject()->SetActive(false);
    if (finalRewardItem) finalRewardItem->DestroyChildren();
    if (finalRewardMonster) finalRewardMonster->Clear();
    // Cleans up all grids, not just the shown one, so nothing is left in a grid that was used
    // before the calendar changed.
    for (const Grid& grid : loginCalendarGrids) grid->CleanUp();
    activeCalendar = nullptr;
}

void LoginCalendarUI::ReadyToClaim() {
    ShowButtons();
}

void LoginCalendarUI::WaitNext() {
    if (LoginCalendarGridBase* grid = Shown()) grid->WaitNext();
}

void LoginCalendarUI::ClaimDay(int dayPID) {
    if (LoginCalendarGridBase* grid = Shown()) grid->ClaimDay(dayPID);
}

void LoginCalendarUI::ShowFinalTooltip() {
    if (LoginCalendarGridBase* grid = Shown()) grid->ShowFinalTooltip();
}

void LoginCalendarUI::OnClaimButtonPressed() {
    // Takes the day out of the system, so a second press finds nothing and can't claim twice. The
    // next ReadyToClaim supplies a new one.
    const engine::Ref<ILoginClaimableItem> day = std::exchange(SheetSystem().ClaimingItem, nullptr);
    if (!day) return;
    SetShown(ClaimButton, false);
    day->ShowTooltipOrClaim();
}

void LoginCalendarUI::HandleCalendarDayClaimed() {
    ShowButtons();
    // Runs after ShowButtons, which decides whether the close button is visible. While another day
    // is due it stays hidden and doesn't move.
    if (CloseButton && CloseButton->ActiveSelf()) engine::Motion::Arrive(CloseButton);
}

}  // namespace game
