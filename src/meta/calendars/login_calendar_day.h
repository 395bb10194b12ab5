#pragma once
// A day of a login calendar on the screen: its reward, and whether it has been claimed. Most calendars show their days
// as the windows of a house, which light up one after the other. Calendars that reset show cards.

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

// Shows the time until the next day can be claimed, on the calendar itself and on the icon that opens it.
class LoginCalendarCountdown final : public engine::Component {
public:
    std::function<void()> TimerFinished;  // called when the next day can be claimed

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

// Base class of windows and cards.
class LoginCalendarDayItem : public engine::Component, public ILoginClaimableItem {
public:
    int PID = 0, day = 0;  // id and number of the day; the first one is 1
    const std::vector<RewardData>& Rewards() const { return rewards_; }
    void PlayReadyToClaim();
    virtual void CleanUp();

protected:
    void Fill(const LoginCalendarDay& content, int dayNumber, int calendar);
    bool IsDue() const { return isNextClaim && LoginCalendarSystem::Instance()->HasPendingClaim(calendarPID); }
    void Explain() const;  // describes the reward to the player, unless there are several
    virtual void BeReady() = 0;

    engine::Ref<engine::Animator> animator;
    engine::Ref<engine::Image> icon;
    std::vector<engine::Ref<engine::Text>> dayNumbers;
    engine::Ref<engine::Text> quantityNumbers;

    std::vector<RewardData> rewards_;  // only an example if they come from a loot table: the server rolls it again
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
    void PlayCurrent();  // the day has just been claimed
    void PlayNext();     // the day counts down until it can be claimed
    void PlayNextWait() { Play("NextWait"); }
    void PlayIdle() { Play("Idle"); }
    void PlayFinal() { Play("Final"); }
    void ForceCounterToCollect();

    DESCRIBE(LoginCalendarItem, base(LoginCalendarDayItem), fields(loginCalendarCountdown, cardRoot),
             method(ShowTooltipOrClaim))

private:
    void BeReady() override { Play("ItemClaim"); }
    void Play(std::string_view state);

    engine::Ref<engine::Object> cardRoot;  // holds the chest of a day with several rewards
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
