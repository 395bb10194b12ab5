#pragma once
// Achievements count what the player has done since the beginning. Those that are complete have rewards to claim.

#include "data/messages/rewards.h"
#include "data/rules/stats.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerAchievements final : public ServerClass<DevServerAchievements, MAchievementClaimRewards> {
public:
    DESCRIBE(DevServerAchievements)

private:
    void OnAwake() override;
    void OnStatLogged(const Stats::StatArgs& args);
    static engine::Async<void> StatLogged(Stats::StatArgs stat);
    Reply<MAchievementClaimRewards> Serve(MAchievementClaimRewards::CMsg request, PlayerRecords player) override;
};

}  // namespace game
