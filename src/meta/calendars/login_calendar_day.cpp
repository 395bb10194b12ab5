/*
 * Shows the days of a login calendar and turns a press on one into a claim or an explanation.
 * Setup fills an item with its rewards; for windows, PlayNext then starts a countdown that asks
 * LoginCalendarSystem every second whether the day is due. Once it is, TimerFinished leads to
 * PlayReadyToClaim, which marks the item and reports it to the system. A press claims through
 * UpdateClaims only if the item is marked and the system has a pending claim. Cards for resetting
 * calendars share the filling and marking, but have no countdown of their own.
 */
#include "meta/calendars/login_calendar_day.h"

#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "meta/calendars/login_calendar_ui.h"
#include "meta/events/guest_stage.h"
#include "navigation/busy.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/reward_picture.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(LoginCalendarCountdown, LoginCalendarItem, LoginCalendarResettingItem)

// ---- Countdown to the next day ----

void LoginCalendarCountdown::Setup(int calendarPID, bool startImediate) {
    // A number of -1 switches the countdown off. Without startImediate, this just prepares it, and
    // nothing is shown until CheckTimer is called.
    CalendarPID = calendarPID;
    countdownFinished = false;
    TimerManager::ClearTimer(timerHandle);
    if (startImediate) CheckTimer(true);
}

void LoginCalendarCountdown::CheckTimer(bool startImediate) {
    const LoginCalendarSystem& sheets = *LoginCalendarSystem::Instance();
    // startImediate lets a check run while the object is hidden. The repeated checks pass false,
    // so they stop having an effect once it is hidden, and someone has to call CheckTimer again
    // when it reappears.
    if (CalendarPID == -1 || (!GetObject()->ActiveInHierarchy() && !startImediate)) return;
    if (sheets.HasPendingClaim(CalendarPID)) {
        // Keeps TimerFinished to one call for each countdown. The flag is set before that call, so
        // a callback that leads back here returns at once.
        if (countdownFinished) return;
        ForceCounterToCollect();
        if (TimerFinished) TimerFinished();
        return;
    }
    countdownFinished = false;
    // The time can be up before the system reports a claim; the text then stays at zero instead of
    // going negative.
    const auto left = engine::TimeSpan::FromSeconds(std::max(0.0, sheets.TimeTillNextClaim(CalendarPID)));
    SetWords(CountdownTimer, UtilityMethods::LocaliseTimeSpan(left));
    // Removing the old timer first keeps calls from outside from adding a second one beside it.
    TimerManager::ClearTimer(timerHandle);
    timerHandle = TimerManager::AddTimer(1, 0, this, [this] { CheckTimer(false); });
}

// When called from outside, this also suppresses TimerFinished for the claim, since CheckTimer
// then takes the countdown as finished.
void LoginCalendarCountdown::ForceCounterToCollect() {
    SetWords(CountdownTimer, Localise("LOC_LOGIN_READY"));
    countdownFinished = true;
}

// ---- Base class of windows and cards ----

void LoginCalendarDayItem::Fill(const LoginCalendarDay& content, int dayNumber, int calendar) {
    PID = content.PID;
    day = dayNumber;
    calendarPID = calendar;
    // An item can be filled again for another day, so marks left from the previous one must go.
    isNextClaim = hasTriggeredReadyToClaim = false;
    rewards_ = content.Reward.GetRewards(RewardSourceType::CalendarLogin);
    for (const auto& number : dayNumbers) SetWords(number, std::to_string(dayNumber));
    const bool is_single = rewards_.size() == 1;
    SetShown(icon, is_single);
    if (is_single) SetPicture(icon, PictureOfReward(rewards_[0], rewards_[0].Quantity));
    // A single token needs its "1", too: it looks like the whole creature, which the player doesn't get for one token.
    const bool is_counted =
        is_single && (rewards_[0].Quantity > 1 || rewards_[0].RewardType == ZXObjectType::MonsterToken);
    // The empty text clears a count that an earlier reward may have left.
    SetWords(quantityNumbers, is_counted ? WriteCount(rewards_[0].Quantity) : "");
}

void LoginCalendarDayItem::PlayReadyToClaim() {
    // Later calls have no effect until Fill, CleanUp or PlayNext resets the flag, so the system is
    // told once.
    if (std::exchange(hasTriggeredReadyToClaim, true)) return;
    isNextClaim = true;
    BeReady();
    LoginCalendarSystem::Instance()->ReadyToClaim(this);
}

void LoginCalendarDayItem::CleanUp() {
    isNextClaim = hasTriggeredReadyToClaim = false;
}

void LoginCalendarDayItem::Explain() const {
    // Several rewards have no common description; windows show them in the preview instead.
    if (rewards_.size() != 1) return;
    const RewardData& reward = rewards_[0];
    if (reward.RewardType == ZXObjectType::Monster) {
        const auto monsters = GetMonstersOfReward(reward);
        if (!monsters.empty()) ShowGuestInfo(MonsterFactory::Instance()->GenerateMonsterData(monsters[0]));
        return;
    }
    const std::string words = UtilityMethods::ExplainReward(reward.RewardType, reward.ObjectId);
    if (!words.empty()) ToolTipManager::Instance()->Show(words, this, {}, false);
}

// ---- A day as a window ----

void LoginCalendarItem::Setup(const LoginCalendarDay& content, int dayNumber, CalendarRewardPopup* preview,
                              int calendar) {
    // Comes first because the steps below read rewards_.
    Fill(content, dayNumber, calendar);
    Preview = preview;
    rollableID = content.MultipleItemChestLoc;
    chest_ = content.Reward.GetChestName();
    // The player sees the creature here, so it is listed as seen in the collection.
    if (rewards_.size() == 1 && rewards_[0].RewardType == ZXObjectType::Monster)
        for (const auto& monster : GetMonstersOfReward(rewards_[0])) NoteMonsterSeen(monster->tid);
    if (loginCalendarCountdown) {
        // Just sets the calendar. PlayNext starts the countdown, so days that aren't next don't
        // count down.
        loginCalendarCountdown->Setup(calendar, false);
        loginCalendarCountdown->TimerFinished = [this] { PlayReadyToClaim(); };
    }
    if (!cardRoot) return;
    cardRoot->DestroyChildren();
    if (rewards_.size() == 1) return;
    // Used when the number of rewards isn't one. The card's own button is disabled, so it doesn't
    // react separately from the window.
    if (ChestRewardCard* card = ChestSystem::Instance()->GenerateChestCard(chest_, cardRoot.Get(), false))
        card->RewardButton->SetInteractable(false);
}

void LoginCalendarItem::CleanUp() {
    LoginCalendarDayItem::CleanUp();
    if (cardRoot) cardRoot->DestroyChildren();
    // Stops the timer, and -1 makes later checks return at once.
    if (loginCalendarCountdown) loginCalendarCountdown->Setup(-1, false);
}

void LoginCalendarItem::Play(std::string_view state) {
    if (animator) animator->Play(state);
}

void LoginCalendarItem::PlayCurrent() {
    // Without this mark, a further press explains the reward instead of claiming again.
    isNextClaim = false;
    Play("Current");
}

void LoginCalendarItem::PlayNext() {
    isNextClaim = true;
    hasTriggeredReadyToClaim = false;
    Play("Next");
    // Has to come last. If the claim is already pending, this can call PlayReadyToClaim
    // immediately: a flag not yet reset would swallow the call, and playing "Next" afterwards
    // would replace the "ItemClaim" animation.
    if (loginCalendarCountdown) loginCalendarCountdown->CheckTimer(false);
}

void LoginCalendarItem::ForceCounterToCollect() {
    if (loginCalendarCountdown) loginCalendarCountdown->ForceCounterToCollect();
}

void LoginCalendarItem::ShowTooltipOrClaim() {
    // Checked before the tutorial, so a due day can be claimed during it, while previews and
    // explanations are held back.
    if (IsDue()) return LoginCalendarSystem::Instance()->UpdateClaims();
    if (IsTutorialRunning()) return;
    if (rewards_.size() > 1 && Preview)
        Preview->Show(rewards_, ChestSystem::Instance()->GetChestIcon(chest_), rollableID, day);
    else
        Explain();
}

// ---- A day as a card ----

void LoginCalendarResettingItem::Setup(const LoginCalendarDay& content, int dayNumber, int calendar,
                                       bool isFinalReward) {
    Fill(content, dayNumber, calendar);
    IsFinalReward = isFinalReward;
    hasBeenClaimed = false;
    // Must follow Fill, which has written the bare number into the same texts.
    for (const auto& number : dayNumbers) SetWords(number, Localise("LOC_CAL_DAY", dayNumber));
    if (animator) animator->SetBool("Ready", false);
}

void LoginCalendarResettingItem::PlayCollected() {
    hasBeenClaimed = true;
    if (animator) animator->Play("login_calendar_item_got");
}

void LoginCalendarResettingItem::BeReady() {
    if (animator) animator->SetBool("Ready", true);
}

void LoginCalendarResettingItem::ShowTooltipOrClaim() {
    if (IsDue()) {
        if (animator) animator->Trigger("Collect");
        LoginCalendarSystem::Instance()->UpdateClaims();
        // Set without waiting for PlayCollected, so the next press explains the reward once no
        // claim is pending.
        hasBeenClaimed = true;
    } else if (hasBeenClaimed) {
        Explain();
    } else if (!rewards_.empty()) {
        ToolTipManager::Instance()->Show(IsFinalReward ? "LOC_CAL_DAY7_TOOLTIP" : "LOC_CAL_DAY_TOOLTIP", this);
    }
}

}  // namespace game
