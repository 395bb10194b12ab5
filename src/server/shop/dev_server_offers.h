#pragma once
// The records behind the market's offers: who gets a box because somebody has moved in with him, which ones he is
// reminded of before they go, and which subscription has ended.

#include "data/messages/shop.h"
#include "data/rules/stats.h"
#include "server/core/request_handler.h"

namespace game {

// Starts the offer for a creature when the player gets it, or when it grows.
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
