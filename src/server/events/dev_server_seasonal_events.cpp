/*
 * Leads a player through a seasonal event, whose guest can be strengthened with one currency and
 * summoned with another. ActiveSeasonalEvent holds the PID of the event, or 0 for none, and
 * CurrentBoosts counts the steps bought so far, which set the guest's strength. Beginning picks an
 * event that the player hasn't completed; boosting and summoning then leave it active, until the
 * confirmed end records it as completed and removes the leftover currencies from purse and stash.
 * Prices are passed to ApplyRewards as rewards with a negative quantity, and TellClient repeats
 * the result on the client's copy.
 */
#include "server/events/dev_server_seasonal_events.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "content/types/object_type.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/monsters/monster_factory.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/guests.h"
#include "data/rules/lookup.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_rewards.h"
#include "server/events/event_monster.h"

namespace game {

SERVER_CLASS(DevServerSeasonalEvents)

namespace {

constexpr RewardSourceType kFromSeason = RewardSourceType::SeasonalEvent;

// Returns the current event if the player hasn't had its guest yet; otherwise null.
const ContentSeasonalEventData* FindNextSeason(const PlayerSeasonalEventData& progress) {
    return UtilityMethods::FirstRecord<ContentSeasonalEventData>([&](const ContentSeasonalEventData& event) {
        return event.Available() && event.Conditional.CheckCondition() &&
               !engine::Contains(*progress.CompletedSeasonEvents, int(event.PID));
    });
}

void TellClient(const PlayerRecords& player, const UserData& user, std::vector<RewardData> rewards = {}) {
    // The progress is cloned during this call, so changes have to be made before it. Unlike the
    // rewards, they also need a SetDirty by the caller, as this function doesn't mark the record.
    const auto follow = [progress = user.SeasonalEventData->Clone(), rewards = std::move(rewards)](UserData& client) {
        client.SeasonalEventData = progress;
        RewardReceiver::ApplyRewards(rewards);
    };
    ChangeClientCopy(player, &DataLayer::UserGameData, follow);
}

void LeaveSeason(UserData& user) {
    PlayerSeasonalEventData& progress = **user.SeasonalEventData;
    // The PID must be stored before it is set to 0 below. FindNextSeason then no longer offers
    // this event.
    progress.CompletedSeasonEvents->push_back(int(*progress.ActiveSeasonalEvent));
    progress.ActiveSeasonalEvent = 0;
    progress.CurrentBoosts = 0;
    user.SetDirty();
}

// Creates the guest, as strong as the player has made it.
std::shared_ptr<MonsterInitData> MakeBoosted(const ContentSeasonalEventData& event, int boosts) {
    const auto guest = MakeGuest(event.SeasonalMonster, event.SeasonalMonsterBackgroundOverride);
    // The strength is a percentage, used for health and attack alike: 150 becomes a factor of 1.5.
    // Without a guest, null is passed on to the caller.
    if (guest) guest->BoostHealth = guest->BoostAttack = float(UtilityMethods::GetGuestStrength(event, boosts)) / 100;
    return guest;
}

// Returns the currencies of the event that the player still has, as a price, so that they are taken away.
std::vector<RewardData> RemainingCurrencies(const UserCurrencyData& purse) {
    // A purse with 30 boosts yields a quantity of -30, which brings it to 0. The amounts are read
    // now, so the purse must not change before they are applied.
    return {{.RewardType = ZXObjectType::SeasonalBoost, .Quantity = -purse.SeasonalBoost},
            {.RewardType = ZXObjectType::SeasonalSummon, .Quantity = -purse.SeasonalSummon}};
}

// Takes away currencies of the event that the player has earned, but not claimed.
engine::Async<void> TakeFromStash(PlayerRecords player) {
    const auto stash = co_await player.LoadData<PendingRewardsData>();
    std::vector<std::string> taken;
    std::erase_if(stash->DataList, [&](const auto& entry) {
        const int kind = entry->PendingReward.RewardType;
        if (kind != ZXObjectType::SeasonalSummon && kind != ZXObjectType::SeasonalBoost) return false;
        // The PIDs are collected while the entries are removed from the server's list, because the
        // client's stash has to lose the same ones.
        taken.push_back(entry->PID);
        return true;
    });
    // The list is captured by value, since the local one may be gone when the callback runs. By
    // then the data layer may be missing too, hence the check inside.
    player.AfterPush([taken] {
        if (!DataLayer::IsNull()) RemoveFromStash(taken);
    });
}

}  // namespace

Reply<MBeginSeasonalEvent> DevServerSeasonalEvents::Serve(MBeginSeasonalEvent::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    // The guest stays until the player decides, even after the end of the event.
    if (ContentLayer::GetDataObject<ContentSeasonalEventData>(progress.ActiveSeasonalEvent))
        co_return MBeginSeasonalEvent::SMsg{};
    if (progress.ActiveSeasonalEvent != 0) {  // no longer in the content
        // This clears ActiveSeasonalEvent and completes the vanished event, so the search below
        // can begin another in the same request. The client is told at once in case none is found.
        LeaveSeason(*user);
        TellClient(player, *user);
    }
    const auto* event = FindNextSeason(progress);
    if (!event) co_return MBeginSeasonalEvent::SMsg{};
    progress.ActiveSeasonalEvent = event->PID;
    // The guest may start with some steps already taken; boosting goes on from this number.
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
    // The number of steps taken is also the index of the next one. With 5 increments, steps 0 to 4
    // can be bought, and at 5 the guest is fully boosted and the request refused.
    if (!event || step < 0 || step >= int(event->BoostIncrements.size())) co_return refused;
    const auto& boost = event->BoostIncrements[size_t(step)];
    if ((co_await player.LoadData<UserCurrencyData>())->SeasonalBoost < boost.Cost) co_return refused;

    // The checks are over, so the step is raised and paid for together. The tracking text below
    // keeps the old number: the step with index 2 in event 7 gives "7,2".
    progress.CurrentBoosts = step + 1;
    user->SetDirty();
    std::vector<RewardData> applied = {{.RewardType = ZXObjectType::SeasonalBoost,
                                        .Quantity = -boost.Cost,
                                        .TrackingSource = kFromSeason,
                                        .TrackingSourceData = engine::ToText(event->PID) + "," + engine::ToText(step)}};
    // The rewards of the step follow the price, which has to stay the first entry for the reply
    // below.
    std::ranges::move(boost.Reward.GetRewards({.rewardSource = kFromSeason}), std::back_inserter(applied));
    applied = co_await DevServerRewards::ApplyRewards(player, std::move(applied));
    TellClient(player, *user, applied);
    const std::string chest = boost.Reward.GetChestName();
    // The reply leaves out the first entry, which is the price, and names a standard chest if the
    // reward has none of its own.
    co_return MBoostSeasonalEvent::SMsg{.Chest = chest.empty() ? "ChestBaseUncommon" : chest,
                                        .Rewards = {applied.begin() + 1, applied.end()}};
}

Reply<MSumonSeasonalEvent> DevServerSeasonalEvents::Serve(MSumonSeasonalEvent::CMsg, PlayerRecords player) {
    const MSumonSeasonalEvent::SMsg refused{.Success = false};
    const auto user = co_await player.LoadData<UserData>();
    const PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    const auto* event = ContentLayer::GetDataObject<ContentSeasonalEventData>(progress.ActiveSeasonalEvent);
    const auto guest = event ? MakeBoosted(*event, progress.CurrentBoosts) : nullptr;
    // A guest exists only if the event does, so the event can be used without another check from
    // here on.
    if (!guest) co_return refused;
    const int cost = event->EvaluatedSummonCost();
    if ((co_await player.LoadData<UserCurrencyData>())->SeasonalSummon < cost) co_return refused;

    // Price and guest carry the same tracking text, for example "Summon,3" after three steps.
    const std::string tracking = "Summon," + engine::ToText(*progress.CurrentBoosts);
    const auto applied = co_await DevServerRewards::ApplyRewards(player, {{.RewardType = ZXObjectType::SeasonalSummon,
                                                                           .Quantity = -cost,
                                                                           .TrackingSource = kFromSeason,
                                                                           .TrackingSourceData = tracking},
                                                                          GuestReward(*guest, kFromSeason, tracking)});
    // Summoning doesn't change the progress: event and boosts stay, so the player can summon again
    // for as long as the currency lasts. The call is needed for the price and the guest.
    TellClient(player, *user, applied);
    co_return MSumonSeasonalEvent::SMsg{.MonsterData = MonsterFactory::Instance()->GenerateMonsterData(guest)};
}

Reply<MEndSeasonalEvent> DevServerSeasonalEvents::Serve(MEndSeasonalEvent::CMsg, PlayerRecords) {
    // The guest stays until the player confirms the end: see MConfirmedSeasonalEventEnd.
    co_return MEndSeasonalEvent::SMsg{};
}

Reply<MConfirmedSeasonalEventEnd> DevServerSeasonalEvents::Serve(MConfirmedSeasonalEventEnd::CMsg,
                                                                 PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerSeasonalEventData& progress = **user->SeasonalEventData;
    // Only the PID is checked, without looking the event up, so an event that has left the content
    // can be ended as well.
    if (progress.ActiveSeasonalEvent == 0) co_return MConfirmedSeasonalEventEnd::SMsg{.Success = false};
    LeaveSeason(*user);
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    // The whole remaining balance of both currencies is taken as a price, so nothing is carried
    // over into the next event.
    const auto applied = co_await DevServerRewards::ApplyRewards(player, RemainingCurrencies(*purse));
    // The stash has to be cleared as well, or the player could claim these currencies after the
    // purse was emptied.
    co_await TakeFromStash(player);
    TellClient(player, *user, applied);
    co_return MConfirmedSeasonalEventEnd::SMsg{};
}

}  // namespace game
