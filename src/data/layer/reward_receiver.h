#pragma once
// Hands every reward to the systems that know what to do with its kind. Whoever receives rewards from the server gives
// them to this; the server has then changed its own copy of the records already.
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

// ---- The kinds that handlers can take. All others change nothing here ----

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
    // In their order. Nothing happens to one that has been merged into another.
    static void ApplyRewards(const std::vector<RewardData>& rewards);
    static void ApplyReward(const RewardData& reward);

    // ---- For a display that sums up what is alike. What was summed up is marked as merged ----

    // All of a kind, as one more reward at the end.
    static void MergeRewards(int type, std::vector<RewardData>& rewards);
    static void MergeRewardsPerObjectID(int type, unsigned objectID, std::vector<RewardData>& rewards);
    // One reward for each thing; those that are not of the kind come first. -1: of all kinds.
    static std::vector<RewardData> MergeRewardsByObjectID(std::vector<RewardData> rewards,
                                                          int rewardTypeToMerge = ZXObjectType::Ignore);

    // IRewardHandler calls these. Several handlers of one kind are called in the order in which they came.
    void RegisterRewardListener(int type, IHandlerBaseRewards* handler);
    void RemoveRewardListener(int type, IHandlerBaseRewards* handler);

    DESCRIBE(RewardReceiver)

private:
    void BroadcastReward(const RewardData& reward) const;

    std::array<engine::Event<const RewardData&>, ZXObjectType::NewGachaTicket + 1> RewardHandlers;  // by kind
};

// Takes rewards of these kinds. Implement it by naming it in a listener's base list.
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
