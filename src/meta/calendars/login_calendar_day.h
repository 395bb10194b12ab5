#pragma once
// A day on a sheet: what it has, and whether that has been taken. Days of a house are windows, which light up one after
// the other; those of a sheet that begins anew are cards.

#include "content/catalogue/reward_data.h"
#include "data/records/player_active_calendar_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "meta/calendars/login_calendar_system.h"
#include "online/clock/timer_manager.h"

namespace game {

class CalendarRewardPopup;

inline LoginCalendarSystem& SheetSystem() {
    return *LoginCalendarSystem::Instance();
}

// How long until the next day. On the screen, and on the way there.
class LoginCalendarCountdown final : public engine::Component {
public:
    std::function<void()> TimerFinished;  // once the day has come

    void Setup(int calendarPID, bool startImediate);
    void CheckTimer(bool startImediate);
    void RestartCounter() { CheckTimer(false); }
    void ForceCounterToCollect();

    DESCRIBE(LoginCalendarCountdown, base(Component), fields(CountdownTimer), method(RestartCounter))

private:
    engine::Ref<engine::Text> CountdownTimer;
    int CalendarPID = -1;
    bool countdownFinished = false;
    TimerManager::TimerHandle timerHandle;
};

// What all days have in common.
class LoginCalendarDayItem : public engine::Component, public ILoginClaimableItem {
public:
    int PID = 0, day = 0;  // the day's, and which it is, from 1
    const std::vector<RewardData>& Rewards() const { return rewards_; }
    void PlayReadyToClaim();
    virtual void CleanUp();

protected:
    void Fill(const LoginCalendarDay& content, int dayNumber, int calendar);
    bool IsDue() const { return isNextClaim && LoginCalendarSystem::Instance()->HasPendingClaim(calendarPID); }
    void Explain() const;  // what it has
    virtual void BeReady() = 0;

    engine::Ref<engine::Animator> animator;
    engine::Ref<engine::Image> icon;
    std::vector<engine::Ref<engine::Text>> dayNumbers;
    engine::Ref<engine::Text> quantityNumbers;

    std::vector<RewardData> rewards_;  // as far as one can tell before it is rolled
    int calendarPID = -1;
    bool isNextClaim = false, hasTriggeredReadyToClaim = false;

    DESCRIBE(LoginCalendarDayItem, base(Component), fields(animator, icon, dayNumbers, quantityNumbers))
};

class LoginCalendarItem final : public LoginCalendarDayItem {
public:
    void Setup(const LoginCalendarDay& content, int dayNumber, CalendarRewardPopup* preview, int calendar);
    void ShowTooltipOrClaim() override;
    void CleanUp() override;

    void PlayCollected() { Play("Collected"); }
    void PlayCurrent();  // just opened
    void PlayNext();     // tomorrow's
    void PlayNextWait() { Play("NextWait"); }
    void PlayIdle() { Play("Idle"); }
    void PlayFinal() { Play("Final"); }
    void ForceCounterToCollect();

    DESCRIBE(LoginCalendarItem, base(LoginCalendarDayItem), fields(cardRoot, loginCalendarCountdown),
             method(ShowTooltipOrClaim))

private:
    void BeReady() override { Play("ItemClaim"); }
    void Play(std::string_view state);

    engine::Ref<engine::Object> cardRoot;  // the chest of a day with several things
    engine::Ref<LoginCalendarCountdown> loginCalendarCountdown;
    engine::Ref<CalendarRewardPopup> Preview;
    std::string rollableID, chest_;
};

class LoginCalendarResettingItem final : public LoginCalendarDayItem {
public:
    void Setup(const LoginCalendarDay& content, int dayNumber, int calendar, bool isFinalReward);
    void ShowTooltipOrClaim() override;
    void PlayCollected();

    DESCRIBE(LoginCalendarResettingItem, base(LoginCalendarDayItem), method(ShowTooltipOrClaim))

private:
    void BeReady() override;

    bool hasBeenClaimed = false, IsFinalReward = false;
};

}  // namespace game
