/*
 * Turns stat events into timed offers, and answers the requests about watched bundles and ended
 * subscriptions. OnStatLogged picks out creatures that have an offer; ProcessMonster then loads
 * the purse, lets FindOffer choose, and writes the start time. ProcessMonster and the last-chance
 * handlers both edit the purse through ChangePurse, so that the server's record and the client's
 * copy get the same change. An offer goes up for display only after its start time has been
 * pushed.
 */
#include "server/shop/dev_server_offers.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/rules/lookup.h"
#include "engine/base/log.h"
#include "online/clock/timer_manager.h"
#include "server/core/client_copy.h"
#include "shop/pending_bundles.h"

namespace game {

SERVER_CLASS(DevServerPersonalizedBundles)
SERVER_CLASS(DevServerBundleLastChance)
SERVER_CLASS(DevServerDailySubsciption)

using Offer = ContentPersonalizedBundleData;

namespace {

// Returns the value of the first parameter of kind P. The optional lets callers tell a missing
// parameter from a value of 0.
template <class P>
std::optional<std::int64_t> Detail(const Stats::StatArgs& stat) {
    const auto found = std::ranges::find(stat.Params, P::kKind, &Stats::ParamBase::Kind);
    return found == stat.Params.end() ? std::nullopt : std::optional(found->Value);
}

ContentRarity RarityOf(unsigned monster) {
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(monster);
    return species ? species->Rarity : ContentRarity::Common;
}

// The grade must match exactly, so an offer for one grade doesn't start at a higher one.
// GainedMonster covers upgrades too.
bool IsFor(const Offer& offer, unsigned monster, MonsterGrade grade) {
    return offer.Trigger == TriggerType::GainedMonster && offer.MonsterPID == monster && offer.TargetGrade == grade &&
           offer.Conditional.CheckCondition();
}

// Returns a one-time offer that the player hasn't had yet, or else a repeatable one that isn't running, or else null.
const Offer* FindOffer(unsigned monster, MonsterGrade grade, const UserCurrencyData& purse) {
    // A purchase sets an entry's time to 0 but keeps the entry, so a one-time offer still counts
    // as had.
    const auto& seen = purse.PersonalizedBundlesSeenTime;
    const Offer* once = UtilityMethods::FirstRecord<Offer>([&](const Offer& offer) {
        return !offer.CanRepeat && !seen.Contains(offer.PID) && IsFor(offer, monster, grade);
    });
    if (once) return once;
    return UtilityMethods::FirstRecord<Offer>([&](const Offer& offer) {
        // With a stored time of 1000 and a duration of 600, the offer runs up to and including
        // 1600. Once a purchase has set the time to 0, it no longer runs and may start again.
        const PAUSeenPair* last = seen.Find(offer.PID);
        const bool runs = last && TimerManager::GetTime() <= last->Time + offer.Duration;
        return offer.CanRepeat && !runs && IsFor(offer, monster, grade);
    });
}

// Changes the server's record and, once that is stored, the client's.
template <class Change>
void ChangePurse(const PlayerRecords& player, UserCurrencyData& purse, Change change) {
    // The change is used twice, the second time after the push, so it must capture by value and do
    // the same to both records.
    change(purse);
    ChangeClientCopy(player, &DataLayer::UserCurrencyData, change);
}

}  // namespace

// ---- Offers for a creature ----

void DevServerPersonalizedBundles::OnAwake() {
    Stats::Instance()->StatLoggedEvent.Add(this, &DevServerPersonalizedBundles::OnStatLogged);
    Stats::Instance()->StatLoggedBatchedEvent.Add(this, [this](const Stats::StatArgsBatched& args) {
        for (const Stats::StatArgs& stat : args.Stats) OnStatLogged(stat);
    });
}

void DevServerPersonalizedBundles::OnStatLogged(const Stats::StatArgs& args) {
    const bool is_new =
        args.Type == StatType::GetItem && Detail<Stats::RewardType>(args) == std::int64_t(ZXObjectType::Monster);
    if (!is_new && args.Type != StatType::UpgradeMonster) return;
    const auto monster = Detail<Stats::PID>(args), grade = Detail<Stats::Grade>(args);
    if (!monster || !grade) return;
    // Spares loading the player's records for a creature without offers. Trigger, grade and
    // conditions are left to FindOffer.
    const bool has_offer =
        UtilityMethods::FirstRecord<Offer>([&](const Offer& offer) { return offer.MonsterPID == unsigned(*monster); });
    if (has_offer) ProcessMonster(unsigned(*monster), MonsterGrade(*grade), args.UserID);
}

// OnStatLogged doesn't await this, so errors have to be caught here. The user ID is taken by value
// because the stat may be gone once this suspends. Unlike the request handlers below, it pushes
// its changes itself.
engine::Async<void> DevServerPersonalizedBundles::ProcessMonster(unsigned pid, MonsterGrade grade, std::string userID) {
    const PlayerRecords player(userID);
    try {
        const auto purse = co_await player.LoadData<UserCurrencyData>();
        const Offer* offer = FindOffer(pid, grade, *purse);
        // Only the first waiting bundle is compared. If there is none, or its PID isn't that of a
        // personalized bundle, the new offer goes ahead.
        const std::vector<unsigned> waiting = GetPendingBundles();
        const auto* first = waiting.empty() ? nullptr : ContentLayer::GetDataObject<Offer>(waiting.front());
        // An offer that hasn't been shown yet is replaced only by one for a rarer creature.
        if (!offer || (first && RarityOf(first->MonsterPID) >= RarityOf(pid))) co_return player.Rollback();
        ChangePurse(player, *purse, [offer = offer->PID, now = TimerManager::GetTime()](UserCurrencyData& purse) {
            purse.PersonalizedBundlesSeenTime[offer] = {.PID = offer, .Time = now};
        });
        purse->SetDirty();
        // Waits for the push, so that an offer whose start wasn't stored isn't shown. The new list
        // replaces the old one.
        player.AfterPush([offer = offer->PID] { SetPendingBundles({offer}); });
        co_await player.PushData();
    } catch (const std::exception& error) {
        player.Rollback();
        engine::LogError("An offer didn't start: " + std::string(error.what()));
    }
}

// ---- Bundles that will be offered a last time ----

Reply<MAddLastChanceBundle> DevServerBundleLastChance::Serve(MAddLastChanceBundle::CMsg request, PlayerRecords player) {
    // While a PID is in this list, FindBundle in store_purchases.cpp sells the bundle even if it
    // is no longer available.
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    ChangePurse(player, *purse, [pid = request.BundleID](UserCurrencyData& purse) {
        std::vector<unsigned> watched = *purse.WatchedLastChanceBundles;
        watched.push_back(pid);
        purse.WatchedLastChanceBundles = std::move(watched);
    });
    co_return MAddLastChanceBundle::SMsg{};
}

Reply<MRemoveLastChanceBundle> DevServerBundleLastChance::Serve(MRemoveLastChanceBundle::CMsg request,
                                                                PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    ChangePurse(player, *purse, [pid = request.BundleID](UserCurrencyData& purse) {
        std::vector<unsigned> watched = *purse.WatchedLastChanceBundles;
        const auto found = std::ranges::find(watched, pid);
        if (found != watched.end()) watched.erase(found);
        purse.WatchedLastChanceBundles = std::move(watched);
    });
    co_return MRemoveLastChanceBundle::SMsg{};
}

// ---- Daily subscriptions ----

Reply<MFinishDailySubscription> DevServerDailySubsciption::Serve(MFinishDailySubscription::CMsg request,
                                                                 PlayerRecords player) {
    const auto own = co_await player.LoadData<UserDailySubscriptionData>();
    // If nothing was removed, the reply keeps its default values and the record isn't marked as
    // changed.
    if (!own->RemoveSubscription(request.DailySubscriptionPID)) co_return MFinishDailySubscription::SMsg{};
    own->SetDirty();
    co_return MFinishDailySubscription::SMsg{.Success = true,
                                             .RemovedDailySubscriptionPID = request.DailySubscriptionPID};
}

}  // namespace game
