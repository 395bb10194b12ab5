#pragma once
// Badges say that there is something new behind a button, or that something waits for the player. Any code can light
// one. Buttons show it as ig_notification_badge.h explains. Badges aren't stored.
//
//   IGNotificationSystem::Instance()->Notify(IGNType::NewMonsterAvailable);
//   IGNotificationSystem::Instance()->Clear(IGNType::NewMonsterAvailable);    // the player has seen it

#include <optional>

#include "core/base/listeners.h"
#include "data/layer/badges.h"
#include "engine/base/math.h"
#include "engine/base/ordered_map.h"
#include "engine/core/event.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class IGNotificationComponent;

// A lit badge.
struct IGNData {
    IGNType Type;
    int Number = 0;         // from 1 on, it is shown on badges that have a text
    engine::Color BgColor;  // all zero: red
};

class IGNotificationSystem final : public ListenerHandlerSingleton<IGNotificationSystem, IStateHandler<State::All>> {
public:
    void Initialise();  // lights badges for what already waits for the player, and starts to watch for more

    // With a header, there is also a banner when the player next comes to a screen with the navigation bar, unless a
    // lesson is running then. Only the latest banner is shown.
    void Notify(IGNType type, const std::string& bannerHeader = {}, const std::string& bannerMessage = {},
                engine::Color bgColor = {0, 0, 0, 0}, int number = 0);
    void Clear(IGNType type);
    bool IsNotificationActive(IGNType type) const { return GetData(type); }
    const IGNData* GetData(IGNType type) const;                                    // null if the badge isn't lit
    const std::vector<IGNData>& ActiveTypes() const { return ActiveNotifyTypes; }  // the oldest first
    void ShowQueued();
    engine::Routine RegisterStashedRewardListener();  // checks Lost Property until something is there

    // Raised by Notify() and Clear(), before they change anything.
    engine::Event<IGNType> NotificationActivated, NotificationDeactivated;

    void RegisterListener(IGNotificationComponent* component);
    void DeregisterListener(IGNotificationComponent* component);

    void OnEnterNavBarState();  // repeats most of the checks, and shows the latest banner

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(IGNotificationSystem)

private:
    void OnSingletonDestroy() override;
    void OnExitNavBarState();
    void Show(const IGNData& data) const;

    // ---- Checks: those in badge_checks.cpp, then those in ig_notification_system.cpp ----
    engine::Routine RegisterAchievementAndQuestListener();
    engine::Routine RegisterDailyBonusListener();
    engine::Routine RegisterIncubationListener();
    void HandleAchievementComplete(unsigned pid);
    void HandleQuestComplete(unsigned pid);
    void BeginDailyBonusTimer();
    void CheckPlayActiveArenaSeason();
    void CheckUpgradeableMonsters();
    void CheckCanLevelUpMonsters();
    void CheckShopSaleItems();
    void CheckForDailyBonus();

    engine::Routine RegisterMessageListener();
    void CheckStashRewards();
    void ClearTimer() { TimerManager::ClearTimer(StashRewardsTimeHandler); }
    void CheckPossessions();
    void CheckTimedBadges();
    void CheckLevelDifficulty();
    void CheckFreeGachaAvailable();
    void CheckNewShopItems();
    void CheckIncubateableEggs();
    void CheckCraftingAvailable();

    struct Banner {
        std::string header, message;
    };
    std::vector<IGNData> ActiveNotifyTypes;
    engine::OrderedMap<IGNType, std::vector<engine::Ref<IGNotificationComponent>>> Listeners;
    std::optional<Banner> QueuedBannerInfo;
    TimerManager::TimerHandle DailyBonusHandle, StashRewardsTimeHandler;
};

}  // namespace game
