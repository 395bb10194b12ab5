#pragma once
// Passes rewards to the handlers for their kind. Call it with the rewards of each reply from the server, which has
// already added them to its own copy of the records.
//
//   RewardReceiver::ApplyRewards(reply.Rewards);
//
//   class Trophies final : public ListenerHandlerSingleton<Trophies, IRewardHandler<RewardTrophy>> {
//       void OnRewardReceived(const RewardData& reward) override { ... }
//   };

#include <array>

#include "content/catalogue/reward_data.h"
#include "content/types/object_type.h"
#include "core/base/singleton.h"
#include "engine/core/event.h"

namespace game {

// ---- The kinds of rewards that can be handled. All others change nothing on the client ----

template <int kind>
struct RewardBase {
    static constexpr int TypeID = kind;
};
using RewardGachaTicket = RewardBase<ZXObjectType::GachaTicket>;
using RewardSoftCurrency = RewardBase<ZXObjectType::SoftCurrency>;
using RewardHardCurrency = RewardBase<ZXObjectType::HardCurrency>;
using RewardSocialCurrency = RewardBase<ZXObjectType::SocialCurrency>;
using RewardMonster = RewardBase<ZXObjectType::Monster>;
using RewardMonsterXP = RewardBase<ZXObjectType::MonsterXP>;
using RewardPlayerXP = RewardBase<ZXObjectType::PlayerXP>;
using RewardMedal = RewardBase<ZXObjectType::Medal>;
using RewardConsumable = RewardBase<ZXObjectType::Consumable>;
using RewardSet = RewardBase<ZXObjectType::Set>;
using RewardManaStone = RewardBase<ZXObjectType::ManaStone>;
using RewardRune = RewardBase<ZXObjectType::Rune>;
using RewardIncubator = RewardBase<ZXObjectType::Incubator>;
using RewardFactionToken = RewardBase<ZXObjectType::FactionToken>;
using RewardMonsterToken = RewardBase<ZXObjectType::MonsterToken>;
using RewardKey = RewardBase<ZXObjectType::Key>;
using RewardKeyLimit = RewardBase<ZXObjectType::KeyLimit>;
using RewardRaidTicket = RewardBase<ZXObjectType::RaidTicket>;
using RewardTrophy = RewardBase<ZXObjectType::Trophy>;
using RewardSeasonalSummon = RewardBase<ZXObjectType::SeasonalSummon>;
using RewardSeasonalBoost = RewardBase<ZXObjectType::SeasonalBoost>;
using RewardBooster = RewardBase<ZXObjectType::Booster>;
using RewardEgg = RewardBase<ZXObjectType::Egg>;
using RewardNewGachaTicket = RewardBase<ZXObjectType::NewGachaTicket>;

class IHandlerBaseRewards {
public:
    virtual ~IHandlerBaseRewards() = default;
    virtual void OnRewardReceived(const RewardData& data) = 0;
};

class RewardReceiver final : public MonoSingleton<RewardReceiver> {
public:
    // Apply the rewards in their order, without those that have been merged into others.
    static void ApplyRewards(const std::vector<RewardData>& rewards);
    static void ApplyReward(const RewardData& reward);

    // ---- Merging rewards of the same type into a sum. Those that went into it are marked as merged ----

    // Appends the sum of all rewards of this type, if it is above 0. The next function only counts those of one object.
    static void MergeRewards(int type, std::vector<RewardData>& rewards);
    static void MergeRewardsPerObjectID(int type, unsigned objectID, std::vector<RewardData>& rewards);
    // Returns the rewards, with those of the given type merged into one for each object id, or into none if their sum
    // isn't above 0. Rewards of other types come first. With Ignore, merges the rewards of every type.
    static std::vector<RewardData> MergeRewardsByObjectID(std::vector<RewardData> rewards,
                                                          int rewardTypeToMerge = ZXObjectType::Ignore);

    // Called by IRewardHandler. Handlers for the same kind are called in the order in which they were registered.
    void RegisterRewardListener(int type, IHandlerBaseRewards* handler);
    void RemoveRewardListener(int type, IHandlerBaseRewards* handler);

    DESCRIBE(RewardReceiver)

private:
    void BroadcastReward(const RewardData& reward) const;

    std::array<engine::Event<const RewardData&>, ZXObjectType::NewGachaTicket + 1> RewardHandlers;  // by kind
};

// Handles rewards of the kinds T. A listener names it in its base list, as in the example above.
template <class... T>
class IRewardHandler : public IHandlerBaseRewards {
public:
    static void Register(IRewardHandler* handler) {
        if (RewardReceiver* receiver = RewardReceiver::Instance())
            (receiver->RegisterRewardListener(T::TypeID, handler), ...);
    }
    static void Remove(IRewardHandler* handler) {
        if (RewardReceiver* receiver = RewardReceiver::Existing())
            (receiver->RemoveRewardListener(T::TypeID, handler), ...);
    }
};

}  // namespace game
