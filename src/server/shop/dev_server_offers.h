#pragma once
// Stores the state of offers in the market: bundles that are offered because the player has got a certain creature,
// bundles that will be offered a last time when they end, and subscriptions that have ended.

#include "data/messages/shop.h"
#include "data/rules/stats.h"
#include "server/core/request_handler.h"

namespace game {

// Starts the offer for a creature when the player gets it in a certain grade, or upgrades it to that grade.
class DevServerPersonalizedBundles final : public ServerClass<DevServerPersonalizedBundles> {
public:
    DESCRIBE(DevServerPersonalizedBundles)

private:
    void OnAwake() override;
    void OnStatLogged(const Stats::StatArgs& args);
    static engine::Async<void> ProcessMonster(unsigned pid, MonsterGrade grade, std::string userID);
};

class DevServerBundleLastChance final
    : public ServerClass<DevServerBundleLastChance, MAddLastChanceBundle, MRemoveLastChanceBundle> {
public:
    DESCRIBE(DevServerBundleLastChance)

private:
    Reply<MAddLastChanceBundle> Serve(MAddLastChanceBundle::CMsg request, PlayerRecords player) override;
    Reply<MRemoveLastChanceBundle> Serve(MRemoveLastChanceBundle::CMsg request, PlayerRecords player) override;
};

class DevServerDailySubsciption final : public ServerClass<DevServerDailySubsciption, MFinishDailySubscription> {
public:
    DESCRIBE(DevServerDailySubsciption)

private:
    Reply<MFinishDailySubscription> Serve(MFinishDailySubscription::CMsg request, PlayerRecords player) override;
};

}  // namespace game
