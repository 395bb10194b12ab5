#pragma once
// The stash: rewards that were not claimed where they were won, or found no room. A page with a row for each, which is
// there until its time is over. The template is "rewards/stash"; whoever shows it starts PopulateItems.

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
    engine::Routine PopulateItems();  // with what the server has now, gifts to everybody included
    void Show();                      // what the player has there by now
    int PendingRewardsCount() const { return int(rewards_.size()); }
    bool UpdateVisibilities();  // whether anything can be claimed; when nothing is left, the badge goes out

    void ClaimReward(const std::string& pID);
    void ClaimAllRewards();  // creatures as far as there is room

    void OnEnable() override;
    void OnDisable() override { TimerManager::ClearTimer(countdown_); }
    void OnDestroy() override;

    DESCRIBE(StashContent, base(engine::Component), fields(list, nothing, all), method(ClaimAllRewards))

private:
    engine::Routine Handle(MClaimPendingReward::SMsg reply) override;
    engine::Routine Handle(MDevPendingRewardsWrite::SMsg reply) override;
    void OnStart() override;
    void ShowWhatIsThere();
    void Count();
    void Request(std::vector<std::string> ids);
    engine::Routine ShowGains(std::vector<RewardData> rewards);

    engine::Ref<engine::LongList> list;
    engine::Ref<engine::Object> nothing, all;  // shown when there is nothing; the button that takes everything
    std::vector<std::shared_ptr<PendingRewardsData>> rewards_;
    bool HasRefreshedDevRewards = false;
    TimerManager::TimerHandle countdown_;
};

}  // namespace game
