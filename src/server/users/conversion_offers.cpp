// Offers that depend on what the player does. Stores the counters for this, and when an offer was first seen.

#include <algorithm>

#include "content/util/helpers.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "online/clock/timer_manager.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

// Starts the time of an offer, unless it has started already.
void StartTime(UserCurrencyData& purse, unsigned offer) {
    if (!purse.ConversionOffersSeenTime.Contains(offer))
        purse.ConversionOffersSeenTime[offer] = {.PID = offer, .Time = TimerManager::GetTime()};
}

}  // namespace

Reply<MPAUUpdate> DevServerUsers::Serve(MPAUUpdate::CMsg request, PlayerRecords player) {
    const auto counters = co_await player.LoadData<PlayerPAUConversionData>();
    const auto counter = std::ranges::find_if(
        counters->DataList, [&](const auto& counter) { return counter->Condition == request.Condition; });
    if (counter != counters->DataList.end()) {
        (*counter)->Value = request.Value;
        co_return;
    }
    auto added = NewRecord<PlayerPAUConversionData>();
    added->Condition = request.Condition;
    added->Value = request.Value;
    counters->Add(added);
}

Reply<MPAUSeen> DevServerUsers::Serve(MPAUSeen::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    UtilityMethods::AddUnique(purse->ConversionOffersSeen, request.PAUPID);
    if (!UtilityMethods::HasActivePAUOffer(*purse)) StartTime(*purse, request.PAUPID);
    purse->LastConversionOffer = TimerManager::GetTime();
}

Reply<MPAUSetUnsetSeenTime> DevServerUsers::Serve(MPAUSetUnsetSeenTime::CMsg request, PlayerRecords player) {
    StartTime(*co_await player.LoadData<UserCurrencyData>(), request.PAUPID);
}

}  // namespace game
