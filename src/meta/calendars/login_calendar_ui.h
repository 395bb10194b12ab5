#pragma once
// The screen of a login calendar: a house with a window for each day, and the reward of the last day in the attic.
// Calendars of different lengths have different houses; those that reset show cards instead. LoginCalendarSystem shows
// the screen.

#include "engine/ui/button.h"
#include "meta/calendars/login_calendar_day.h"
#include "navigation/state_components.h"

namespace game {

class GuestStage;
class RarityStars;

// Lists the rewards of a day that has several.
class CalendarRewardPopup final : public engine::Component {
public:
    void Show(const std::vector<RewardData>& rewards, const engine::Sprite& chest, const std::string& rollableTable,
              int day);
    void Hide();

    DESCRIBE(CalendarRewardPopup, base(Component), fields(PopupTitle, RewardTitle, RewardChest, RewardsTransform),
             method(Hide))

private:
    engine::Ref<engine::Text> PopupTitle, RewardTitle;
    engine::Ref<engine::Image> RewardChest;
    engine::Ref<engine::Object> RewardsTransform;
};

// All days of a calendar. They are copies of a template, except for the last one in a house.
class LoginCalendarGridBase : public engine::Component {
public:
    LoginCalendarConstants::Length calendarLength = LoginCalendarConstants::Length::TwentyFour;
    LoginCalendarConstants::Mode calendarMode{};

    virtual void Setup(const LoginCalendarEntry& calendar, CalendarRewardPopup* preview);
    virtual void ShowFinalTooltip() = 0;
    virtual void ClaimDay(int dayPID) = 0;
    virtual void WaitNext() = 0;
    virtual void BeReady() {}  // called when the next day can be claimed; windows notice that themselves
    virtual void CleanUp();

    DESCRIBE(LoginCalendarGridBase, base(Component),
             fields(calendarLength, calendarMode, backgroundRoot, backgroundDefault, day_, Days))

protected:
    template <class Item>
    std::vector<engine::Ref<Item>> MakeDays() const;
    virtual void Place(engine::Object& day, int index) const {}

    engine::Ref<engine::Object> backgroundRoot, backgroundDefault, overrideBackground;
    engine::Ref<engine::Object> day_, Days;  // template of a day; parent of all days
    int pendingIndex = -1;                   // index of the next day to claim, if there is one

private:
    static engine::Async<void> LoadBackground(engine::Ref<LoginCalendarGridBase> grid, std::string name);
    std::string loaded_;
};

class LoginCalendarGrid final : public LoginCalendarGridBase {
public:
    void Setup(const LoginCalendarEntry& calendar, CalendarRewardPopup* preview) override;
    void ShowFinalTooltip() override;
    void ClaimDay(int dayPID) override;
    void WaitNext() override;
    void CleanUp() override;
    LoginCalendarItem* Find(int dayPID) const;

    DESCRIBE(LoginCalendarGrid, base(LoginCalendarGridBase), fields(columns, cell, lowest, Final))

private:
    void Place(engine::Object& day, int index) const override;

    std::vector<engine::Ref<LoginCalendarItem>> days;
    int columns = 6;                       // windows in a row; on the ground floor the last one is the door
    engine::Vec2 cell{158, 250}, lowest;   // distance between windows; position of the first one
    engine::Ref<LoginCalendarItem> Final;  // the last day, in the attic
};

class LoginCalendarGridResetting final : public LoginCalendarGridBase {
public:
    void Setup(const LoginCalendarEntry& calendar, CalendarRewardPopup* preview) override;
    void ShowFinalTooltip() override {}
    void ClaimDay(int dayPID) override;
    void WaitNext() override {}
    void BeReady() override;
    void CleanUp() override;

    DESCRIBE(LoginCalendarGridResetting, base(LoginCalendarGridBase), optional(backgroundDefault, backgroundRoot))

private:
    std::vector<engine::Ref<LoginCalendarResettingItem>> days;
};

class LoginCalendarUI final : public StateContentComponent<> {
public:
    void Show(std::shared_ptr<const LoginCalendarEntry> calendar);
    void ShowAgain();  // shows the same calendar again after its creature has hatched; lights the windows again
    void Hide();

    void ReadyToClaim();
    void WaitNext();
    void ClaimDay(int dayPID);
    void ShowFinalTooltip();
    void OnClaimButtonPressed();
    void HandleCalendarDayClaimed();

    DESCRIBE(LoginCalendarUI, base(engine::Component), base(StateCameras),
             fields(loginCalendarGrids, preview, Title, Description, Lit, ClaimButton, ClaimGift, CloseButton, Ended,
                    Tomorrow, finalRewardMonsterRoot, finalRewardMonster, finalRewardItemRoot, finalRewardItem,
                    ItemName, MonsterName, MonsterElementIcon, MonsterRarityIcon, PartsOfSheet, NoSheet),
             method(OnClaimButtonPressed, ShowFinalTooltip))

private:
    using Grid = engine::Ref<LoginCalendarGridBase>;
    LoginCalendarGridBase* Shown() const;
    void ShowFinalReward();
    void ShowButtons();

    std::shared_ptr<const LoginCalendarEntry> activeCalendar;
    std::vector<Grid> loginCalendarGrids;
    engine::Ref<CalendarRewardPopup> preview;
    engine::Ref<engine::Text> Title, Description, Lit;  // Lit: how many windows are lit
    engine::Ref<engine::Object> ClaimButton, ClaimGift, CloseButton, Ended;
    engine::Ref<LoginCalendarCountdown> Tomorrow;
    std::vector<engine::Ref<engine::Object>> PartsOfSheet;
    engine::Ref<engine::Object> NoSheet;  // shown if the player has no calendar, as after completing this month's

    // The reward of the last day: a creature or an item.
    engine::Ref<engine::Object> finalRewardMonsterRoot, finalRewardItemRoot, finalRewardItem;
    engine::Ref<GuestStage> finalRewardMonster;
    engine::Ref<engine::Text> ItemName, MonsterName;
    engine::Ref<engine::Image> MonsterElementIcon;
    engine::Ref<RarityStars> MonsterRarityIcon;
};

}  // namespace game
