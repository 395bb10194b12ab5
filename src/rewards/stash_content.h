#pragma once
// The stash holds rewards that wait for the player, for example because they weren't claimed where they were won, or
// because there was no room. This page has a row for each of them. The template is "rewards/stash"; whatever contains
// it must call PopulateItems().

#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "data/messages/rewards.h"
#include "engine/ui/long_list.h"
#include "online/clock/timer_manager.h"

namespace game {

class PendingRewardsData;

class StashContent final : public engine::Component,
                           public IMessageHandler<MClaimPendingReward, MsgSender::Server>,
                           public IMessageHandler<MDevPendingRewardsWrite, MsgSender::Server> {
public:
    engine::Routine PopulateItems();  // fetches the rewards from the server, including gifts from the developers
    void Show();                      // refreshes the rows from the records
    int PendingRewardsCount() const { return int(rewards_.size()); }
    bool UpdateVisibilities();  // returns whether anything can be claimed; clears the badge if nothing is left

    void ClaimReward(const std::string& pID);
    void ClaimAllRewards();  // but only as many creatures as there is room for

    void OnEnable() override;
    void OnDisable() override { TimerManager::ClearTimer(countdown_); }
    void OnDestroy() override;

    DESCRIBE(StashContent, base(engine::Component), fields(list, nothing), optional(all), method(ClaimAllRewards))

private:
    engine::Routine Handle(MClaimPendingReward::SMsg reply) override;
    engine::Routine Handle(MDevPendingRewardsWrite::SMsg reply) override;
    void OnStart() override;
    void ShowWhatIsThere();
    void Count();
    void Request(std::vector<std::string> ids);
    engine::Routine ShowGains(std::vector<RewardData> rewards);

    engine::Ref<engine::LongList> list;
    engine::Ref<engine::Object> nothing, all;  // shown if there are no rewards; the button that claims all
    std::vector<std::shared_ptr<PendingRewardsData>> rewards_;
    bool HasRefreshedDevRewards = false;
    TimerManager::TimerHandle countdown_;
};

}  // namespace game
