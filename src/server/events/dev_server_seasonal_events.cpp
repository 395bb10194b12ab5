#include "server/events/dev_server_seasonal_events.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/loot_rewards.h"
#include "data/util/object_type.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "monsters/monster_factory.h"
#include "rewards/reward_receiver.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_rewards.h"
#include "server/events/event_monster.h"

namespace game {

SERVER_CLASS(DevServerSeasonalEvents)

namespace {

constexpr RewardSourceType kFromSeason = RewardSourceType::SeasonalEvent;

void TellClient(const PlayerRecords& player, const UserData& user, std::vector<RewardData> rewards = {}) {
    const auto follow = [progress = user.SeasonalEventData->Clone(), rewards = std::move(rewards)](UserData& client) {
        client.SeasonalEventData = progress;
        RewardReceiver::ApplyRewards(rewards);
    };
    ChangeClientCopy(player, &DataLayer::UserGameData, follow);
}

void LeaveSeason(UserData& user) {
    PlayerSeasonalEventData& progress = **user.SeasonalEventData;
    progress.CompletedSeasonEvents->push_back(int(*progress.ActiveSeasonalEvent));
    progress.ActiveSeasonalEvent = 0;
    progress.CurrentBoosts = 0;
    user.SetDirty();
}

bool MayBegin(const ContentSeasonalEventData& event, const std::vector<int>& seen) {
    return event.Available() && event.Conditional.CheckCondition() && !engine::Contains(seen, int(event.PID));
}

int Strength(const ContentSeasonalEventData& event, int boosts) {
    int strength = 0;
    for (int i = 0; i < std::min(boosts, int(event.BoostIncrements.size())); ++i)
        strength += event.BoostIncrements[size_t(i)].Increment;
    return strength;
}

}  // namespace

Reply<MBeginSeasonalEvent> DevServerSeasonalEvents::Serve(MBeginSeasonalEvent::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    if (ContentLayer::GetDataObject<ContentSeasonalEventData>(progress.ActiveSeasonalEvent))
        co_return MBeginSeasonalEvent::SMsg{};
    // The content has lost the one that he was in: it must not keep the others away.
    if (progress.ActiveSeasonalEvent != 0) {
        LeaveSeason(*user);
        TellClient(player, *user);
    }
    const auto* event = UtilityMethods::FirstRecord<ContentSeasonalEventData>(
        [&](const auto& event) { return MayBegin(event, progress.CompletedSeasonEvents); });
    if (!event) co_return MBeginSeasonalEvent::SMsg{};
    progress.ActiveSeasonalEvent = event->PID;
    progress.CurrentBoosts = event->StartingBoostIncrements;
    user->SetDirty();
    TellClient(player, *user);
    co_return MBeginSeasonalEvent::SMsg{.BeginingSeasonEvent = event->PID};
}

Reply<MBoostSeasonalEvent> DevServerSeasonalEvents::Serve(MBoostSeasonalEvent::CMsg, PlayerRecords player) {
    const MBoostSeasonalEvent::SMsg refused{.Success = false};
    const auto user = co_await player.LoadData<UserData>();
    PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    const auto* event = ContentLayer::GetDataObject<ContentSeasonalEventData>(progress.ActiveSeasonalEvent);
    const int step = progress.CurrentBoosts;
    if (!event || step < 0 || step >= int(event->BoostIncrements.size())) co_return refused;
    const auto& boost = event->BoostIncrements[size_t(step)];
    if ((co_await player.LoadData<UserCurrencyData>())->SeasonalBoost < boost.Cost) co_return refused;

    progress.CurrentBoosts = step + 1;
    user->SetDirty();
    std::vector<RewardData> applied = {{.RewardType = ZXObjectType::SeasonalBoost,
                                        .Quantity = -boost.Cost,
                                        .TrackingSource = kFromSeason,
                                        .TrackingSourceData = engine::ToText(event->PID) + "," + engine::ToText(step)}};
    std::ranges::move(boost.Reward.GetRewards({.rewardSource = kFromSeason}), std::back_inserter(applied));
    applied = co_await DevServerRewards::ApplyRewards(player, std::move(applied));
    TellClient(player, *user, applied);
    const std::string chest = boost.Reward.GetChestName();
    co_return MBoostSeasonalEvent::SMsg{.Chest = chest.empty() ? "ChestBaseUncommon" : chest,
                                        .Rewards = {applied.begin() + 1, applied.end()}};
}

Reply<MSumonSeasonalEvent> DevServerSeasonalEvents::Serve(MSumonSeasonalEvent::CMsg, PlayerRecords player) {
    const MSumonSeasonalEvent::SMsg refused{.Success = false};
    const auto user = co_await player.LoadData<UserData>();
    const PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    const auto* event = ContentLayer::GetDataObject<ContentSeasonalEventData>(progress.ActiveSeasonalEvent);
    const auto guest = event ? MakeGuest(event->SeasonalMonster, event->SeasonalMonsterBackgroundOverride) : nullptr;
    if (!guest) co_return refused;
    const int cost = event->EvaluatedSummonCost();
    if ((co_await player.LoadData<UserCurrencyData>())->SeasonalSummon < cost) co_return refused;

    const float boost = float(Strength(*event, progress.CurrentBoosts)) / 100;
    guest->BoostHealth = boost;
    guest->BoostAttack = boost;
    const std::string tracking = "Summon," + engine::ToText(*progress.CurrentBoosts);
    const auto applied = co_await DevServerRewards::ApplyRewards(player, {{.RewardType = ZXObjectType::SeasonalSummon,
                                                                           .Quantity = -cost,
                                                                           .TrackingSource = kFromSeason,
                                                                           .TrackingSourceData = tracking},
                                                                          GuestReward(*guest, kFromSeason, tracking)});
    TellClient(player, *user, applied);
    co_return MSumonSeasonalEvent::SMsg{.MonsterData = MonsterFactory::Instance()->GenerateMonsterData(guest)};
}

Reply<MEndSeasonalEvent> DevServerSeasonalEvents::Serve(MEndSeasonalEvent::CMsg, PlayerRecords) {
    co_return MEndSeasonalEvent::SMsg{};  // the player ends it himself
}

Reply<MConfirmedSeasonalEventEnd> DevServerSeasonalEvents::Serve(MConfirmedSeasonalEventEnd::CMsg,
                                                                 PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    if (progress.ActiveSeasonalEvent == 0) co_return MConfirmedSeasonalEventEnd::SMsg{.Success = false};
    LeaveSeason(*user);
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto applied = co_await DevServerRewards::ApplyRewards(
        player, {{.RewardType = ZXObjectType::SeasonalBoost, .Quantity = -purse->SeasonalBoost},
                 {.RewardType = ZXObjectType::SeasonalSummon, .Quantity = -purse->SeasonalSummon}});
    TellClient(player, *user, applied);
    co_return MConfirmedSeasonalEventEnd::SMsg{};
}

}  // namespace game
