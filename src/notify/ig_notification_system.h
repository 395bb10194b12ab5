#pragma once
// Badges: something new is behind a button, or waits for the player. Whoever knows lights one; the buttons that show
// that kind wear it, on the screens where they may. Nothing of it is stored.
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

// A badge that is lit.
struct IGNData {
    IGNType Type;
    int Number = 0;         // below 1 it shows none
    engine::Color BgColor;  // all zero: as usual
};

class IGNotificationSystem final : public ListenerHandlerSingleton<IGNotificationSystem, IStateHandler<State::All>> {
public:
    void Initialise();  // lights what has waited since the last time

    // A header brings a banner, too, when the player is where the game's bars are; the latest one.
    void Notify(IGNType type, const std::string& bannerHeader = {}, const std::string& bannerMessage = {},
                engine::Color bgColor = {0, 0, 0, 0}, int number = 0);
    void Clear(IGNType type);
    bool IsNotificationActive(IGNType type) const { return GetData(type); }
    const IGNData* GetData(IGNType type) const;                                    // null when it isn't lit
    const std::vector<IGNData>& ActiveTypes() const { return ActiveNotifyTypes; }  // the first lit first
    void ShowQueued();
    engine::Routine RegisterStashedRewardListener();  // watches for what is left lying about, until there is something

    engine::Event<IGNType> NotificationActivated, NotificationDeactivated;  // by every call, before anything changes

    void RegisterListener(IGNotificationComponent* component);
    void DeregisterListener(IGNotificationComponent* component);

    void OnEnterNavBarState();  // looks again what waits for the player

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(IGNotificationSystem)

private:
    void OnSingletonDestroy() override;
    void OnExitNavBarState();
    void Show(const IGNData& data) const;

    // ---- What lights them: badge_checks.cpp ----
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
    void CheckWhatHeHas();
    void CheckWhatTimeBrings();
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
