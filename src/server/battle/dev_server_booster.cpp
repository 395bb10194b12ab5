/*
 * Starts boosters that the player owns or buys, and ends them when they have run out or when a
 * developer asks. Both ways to start one first check the request, then go through Begin, and only
 * then take the payment with DevServerRewards::ApplyReward. An expired booster stays listed in
 * UserBoosterData until a deactivation request or a new activation removes it. Whenever the time
 * left of a hatching booster jumps, the nests are told the old and the new value.
 */
#include "server/battle/dev_server_booster.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_rewards.h"
#include "server/monsters/dev_server_incubation.h"

namespace game {

SERVER_CLASS(DevServerBooster)

namespace {

// A booster for hatching also affects eggs that are already in the nests.
engine::Async<void> UpdateHatchingTimes(PlayerRecords player, const ContentBoosterData& booster, double before,
                                        double now) {
    // Both durations are the seconds left on the booster, before and after the change: 0 and 3600
    // when an hour starts, 600 and 0 when a booster is ended ten minutes early.
    if (booster.Type == BoosterType::HalfHatchingTime)
        co_await DevServerIncubation::UpdateHatchingTimes(player, before, now);
}

// Activates a booster and returns its end time. Refuses if it is still active; an expired entry is replaced.
engine::Async<double> Begin(PlayerRecords player, const ContentBoosterData& booster, ErrorType refusal) {
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    // This comes before any change, and the callers pay only after Begin returns, so a refused
    // request costs nothing.
    if (boosters->IsBoosterActivated(booster.PID)) throw Refusal(refusal);
    boosters->RemoveActiveBooster(booster.PID);
    boosters->AddActiveBooster(booster.PID);
    co_await UpdateHatchingTimes(player, booster, 0, booster.TimeInSeconds);
    co_return boosters->GetExpiryTimeOfActiveBooster(booster.PID);
}

}  // namespace

Reply<MUserActivateBooster> DevServerBooster::Serve(MUserActivateBooster::CMsg request, PlayerRecords player) {
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(request.BoosterPID);
    // The null check has to come first, because Begin takes the booster by reference.
    if (!booster || boosters->GetBoosterCount(request.BoosterPID) < 1) throw Refusal(ErrorType::InvalidBooster);
    const double end = co_await Begin(player, *booster, ErrorType::InvalidBooster);
    // The payment is a reward with a negative quantity: -1 takes one booster of this kind from the
    // player.
    co_return MUserActivateBooster::SMsg{.BoosterRewardData = co_await DevServerRewards::ApplyReward(
                                             player, {.RewardType = ZXObjectType::Booster,
                                                      .Quantity = -1,
                                                      .ObjectId = request.BoosterPID,
                                                      .TrackingSource = RewardSourceType::Booster}),
                                         .Success = true,
                                         .ExpirationTime = end};
}

Reply<MUserBoosterPurchase> DevServerBooster::Serve(MUserBoosterPurchase::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(request.BoosterPID);
    // The client gets the same error for an unknown booster, one that isn't for sale, too little
    // currency and, through Begin, one that is still active.
    if (!booster || !booster->Purchasable || !purse->HasSufficientCurrency(booster->CostType, booster->CostValue, 0))
        throw Refusal(ErrorType::InsufficientCurrency);
    const double end = co_await Begin(player, *booster, ErrorType::InsufficientCurrency);
    // A price of 50 is applied as -50 of the booster's own currency. Begin has already started the
    // booster, so it isn't added to those that the player owns.
    co_return MUserBoosterPurchase::SMsg{
        .RewardData = co_await DevServerRewards::ApplyReward(
            player, {.RewardType = booster->CostType,
                     .Quantity = -booster->CostValue,
                     .TrackingSource = RewardSourceType::Booster,
                     .TrackingSourceData = "Booster " + engine::ToText(request.BoosterPID)}),
        .BoosterPID = request.BoosterPID,
        .Success = true,
        .ExpirationTime = end};
}

// The client repeats this request until the expired booster has been removed.
Reply<MUserDeactivateBooster> DevServerBooster::Serve(MUserDeactivateBooster::CMsg request, PlayerRecords player) {
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    // The entry must still be listed and its time must be over. Being inactive isn't enough, since
    // that is also true of a booster that was never started.
    const bool has_run_out =
        boosters->ActiveBoosters.Contains(request.BoosterPID) && !boosters->IsBoosterActivated(request.BoosterPID);
    // A request that comes too early isn't refused: it changes nothing and gets an empty reply.
    if (!has_run_out) co_return MUserDeactivateBooster::SMsg{};
    boosters->RemoveActiveBooster(request.BoosterPID);
    co_return MUserDeactivateBooster::SMsg{.BoosterPID = request.BoosterPID, .Success = true};
}

// For developers: ends an active booster.
Reply<MUserDeactivateBoosterCheat> DevServerBooster::Serve(MUserDeactivateBoosterCheat::CMsg request,
                                                           PlayerRecords player) {
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    if (!boosters->ActiveBoosters.Contains(request.BoosterPID)) throw Refusal(ErrorType::InvalidBooster);
    // An entry that has already expired has no time left to take back from the nests, so it stays
    // for the ordinary deactivation.
    if (!boosters->IsBoosterActivated(request.BoosterPID)) co_return MUserDeactivateBoosterCheat::SMsg{};
    // Read this before the entry is removed. With an end at 10000 and the clock at 9400, 600
    // seconds are left.
    const double left = boosters->GetExpiryTimeOfActiveBooster(request.BoosterPID) - TimerManager::GetTime();
    // If the content doesn't have this booster, only the nests are skipped; the entry is still
    // removed.
    if (const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(request.BoosterPID))
        co_await UpdateHatchingTimes(player, *booster, left, 0);
    boosters->RemoveActiveBooster(request.BoosterPID);
    co_return MUserDeactivateBoosterCheat::SMsg{.BoosterPID = request.BoosterPID, .Success = true};
}

}  // namespace game
