/*
 * Decides which bundle offers open by themselves, and records that the player has seen or declined
 * them. Each of the three systems works in two steps: a check looks for a candidate, and AutoOpen
 * shows it through PopUpHandler. When the pop-up closes, the system reports to AutoOpenStateSystem
 * so that the next screen can follow. The systems are linked by the times at which offers were
 * first seen: these limit how long an offer lasts and tell BundleLastChanceSystem when it has
 * ended.
 */
#include "shop/bundle_offers.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/util/helpers.h"
#include "content/util/parsing.h"
#include "data/layer/data_layer.h"
#include "data/messages/shop.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/base/contains.h"
#include "frame/auto_open_state_system.h"
#include "frame/pop_up_handler.h"
#include "navigation/busy.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "shop/pending_bundles.h"
#include "shop/shop.h"

namespace game {

SYSTEM(PAUConversionSystem)
SYSTEM(PersonalizedBundleSystem)
SYSTEM(BundleLastChanceSystem)

namespace {

bool IsShopOpen() {
    return FeatureController::IsFeatureUnlocked(Feature::Shop) && Shop::IsInitialised;
}

UserCurrencyData& PlayersPurse() {
    // Needs a loaded data layer with a purse, since neither is tested here.
    return *DataLayer::Instance()->UserCurrencyData;
}

// When the pop-up of an offer has closed, lets the next screen in the queue open.
void OpenNextAfterPopUp(IAutoOpenScreen* screen, const engine::RefTarget* owner, std::function<void()> call = {}) {
    PopUpHandler::Instance()->OnClosedEvent.Add(owner, [screen, call = std::move(call)] {
        // The extra call runs before the screen is reported as finished, so its changes are in
        // place when the next screen is considered.
        if (call) call();
        AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(screen, true);
    });
}

}  // namespace

// ---- Offers for what the player did ----

bool PAUConversionSystem::CheckForConversionTrigger() {
    // Forgets the result of the previous check, so that an early return below leaves nothing to
    // show.
    offer = nullptr;
    const auto purse = DataLayer::Instance()->UserCurrencyData;
    if (!purse || IsDialogueOrTutorialRunning() || !FeatureController::IsFeatureUnlocked(Feature::ConversionOffers))
        return false;
    // If the minimum is 3600 seconds and the last offer was 600 seconds ago, 600 < 3600 and no
    // offer is made yet.
    if (TimerManager::GetTime() - purse->LastConversionOffer < Global::CConfig->MinimumSecondsBeforeNextPAUOffer)
        return false;
    const DataLayer& records = *DataLayer::Instance();
    offer = UtilityMethods::FirstRecord<ContentPAUConversionData>([&](const ContentPAUConversionData& each) {
        const auto counter = records.PAUConversionData.Find(each._Condition);
        // NPAU and is_pu must differ: a record with NPAU true fits a player whose is_pu is 0, and
        // one with NPAU false fits the others. The record must also be unseen and its counter must
        // exist and pass the threshold. A PrerequisiteBundlePID of 0 means that no earlier
        // purchase is needed.
        return each.NPAU != bool(records.UserGameData->is_pu) &&
               !engine::Contains(purse->ConversionOffersSeen, each.PID) && counter &&
               UtilityMethods::CheckConditional(int(counter->Value), each.Threshold, each._Operator) &&
               (each.PrerequisiteBundlePID == 0 ||
                engine::Contains(*purse->PurchasedBundlePIDs, each.PrerequisiteBundlePID));
    });
    return offer;
}

bool PAUConversionSystem::ShowConversionOffer() {
    // Taking the offer out means that one successful check leads to one showing at most.
    const auto* shown = std::exchange(offer, nullptr);
    if (!shown) return false;
    is_running_ = true;
    // Set before the pop-up opens, which calls it on closing. The Ref is tested because this
    // system may be gone by then.
    shown->OnContentClosed = [self = engine::Ref<PAUConversionSystem>(this)] {
        if (!self) return;
        self->is_running_ = false;
        AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(self.Get(), true);
    };
    PopUpHandler::Instance()->ShowBundleOffer(shown->BundlePID, shown);
    UserCurrencyData& purse = PlayersPurse();
    const double now = TimerManager::GetTime();
    // The purse is updated here as well as on the server, so the next check already skips this
    // offer and waits for the minimum time.
    UtilityMethods::AddUnique(purse.ConversionOffersSeen, shown->PID);
    // The time of this offer starts only if no other is active. BundleLastChanceSystem later adds
    // the duration to this time to see whether the offer has ended.
    if (!UtilityMethods::HasActivePAUOffer(purse))
        purse.ConversionOffersSeenTime[shown->PID] = {.PID = shown->PID, .Time = now};
    purse.LastConversionOffer = now;
    Dispatcher::Send(MPAUSeen::CMsg{.UserID = OrvaneAccounts::UserID(), .PAUPID = shown->PID});
    return true;
}

// ---- Offers for a creature ----

bool PersonalizedBundleSystem::CheckForPopup() {
    return !IsDialogueOrTutorialRunning() && IsShopOpen() && !GetPendingBundles().empty();
}

bool PersonalizedBundleSystem::ShowBundle() {
    std::vector<unsigned> waiting = GetPendingBundles();
    const ContentPersonalizedBundleData* next = nullptr;
    // Takes PIDs from the front until one can still be offered, and drops those that are unknown,
    // have no seen time or have run out. If 11 has expired and 12 is still open in the list 11,
    // 12, 13, then 12 is shown and 13 stays waiting.
    while (!next && !waiting.empty()) {
        const unsigned pid = waiting.front();
        waiting.erase(waiting.begin());
        const auto* offer = ContentLayer::GetDataObject<ContentPersonalizedBundleData>(pid);
        const PAUSeenPair* seen = PlayersPurse().PersonalizedBundlesSeenTime.Find(pid);
        // Seen at 1000 with a duration of 500, the bundle is offered up to, but not at, 1500.
        if (offer && seen && TimerManager::GetTime() < seen->Time + offer->Duration) next = offer;
    }
    // Saved even when nothing was found, so that the dropped PIDs aren't examined again next time.
    SetPendingBundles(waiting);
    if (!next) return false;
    // Must come before the pop-up is shown. The pop-up closes itself at once if the bundle can't
    // be sold, and without a listener by then the queue would not move on.
    OpenNextAfterPopUp(this, this);
    PopUpHandler::Instance()->ShowPersonalizedBundle(*next, false);
    return true;
}

// ---- Last chances ----

// Returns false as soon as the bundle has been deregistered, even if the server hasn't removed it from the list yet.
bool BundleLastChanceSystem::IsWatched(unsigned pid) const {
    return engine::Contains(*PlayersPurse().WatchedLastChanceBundles, pid) && !engine::Contains(let_go_, pid);
}

void BundleLastChanceSystem::RegisterBundle(unsigned pid) {
    if (IsWatched(pid) || engine::Contains(asked_, pid)) return;
    // Cancels an earlier removal; otherwise IsWatched() would go on ignoring the bundle after the
    // server has added it again.
    std::erase(let_go_, pid);
    asked_.push_back(pid);  // prevents a second request if the bundle is shown again before the server replies
    Dispatcher::Send(MAddLastChanceBundle::CMsg{.UserID = OrvaneAccounts::UserID(), .BundleID = pid});
}

void BundleLastChanceSystem::DeregisterBundle(unsigned pid) {
    std::erase(asked_, pid);
    // After a first call the PID is in let_go_, so a repeated call stops here and sends no second
    // message.
    if (!IsWatched(pid)) return;
    let_go_.push_back(pid);
    Dispatcher::Send(MRemoveLastChanceBundle::CMsg{.UserID = OrvaneAccounts::UserID(), .BundleID = pid});
}

bool BundleLastChanceSystem::CheckForLastChances() {
    personal_ = nullptr;
    bundle_ = nullptr;
    if (IsDialogueOrTutorialRunning() || !IsShopOpen() || PopUpHandler::Instance()->HasActivePopup()) return false;
    const UserCurrencyData& purse = PlayersPurse();
    const double now = TimerManager::GetTime();
    for (const unsigned pid : *purse.WatchedLastChanceBundles) {
        // The server's list can still hold bundles that were bought or deregistered, so both are
        // skipped here.
        if (engine::Contains(*purse.PurchasedBundlePIDs, pid) || !IsWatched(pid)) continue;
        if (const auto* personal = ContentLayer::GetDataObject<ContentPersonalizedBundleData>(pid)) {
            const PAUSeenPair* seen = purse.PersonalizedBundlesSeenTime.Find(pid);
            // A personalized bundle gets its last chance after its own time has run out: seen at
            // 1000 with a duration of 500, it qualifies at 1501. Without a seen time it is passed
            // over.
            if (seen && now > seen->Time + personal->Duration) personal_ = personal;
        } else if (const auto* bundle = ContentLayer::GetDataObject<ContentBundleData>(pid)) {
            // An ordinary bundle may have been shown by a conversion offer. Its seen time is
            // stored under the PID of that offer, not of the bundle, so the offer has to be found
            // first.
            const auto* offer = UtilityMethods::FirstRecord<ContentPAUConversionData>(
                [&](const ContentPAUConversionData& each) { return each.BundlePID == pid; });
            const PAUSeenPair* seen = offer ? purse.ConversionOffersSeenTime.Find(offer->PID) : nullptr;
            // Either end is enough: the bundle itself is no longer available, or the time of its
            // conversion offer is over. A seen time exists only together with an offer, so reading
            // the duration is valid here.
            if (!bundle->Available() || (seen && now >= seen->Time + offer->Duration)) bundle_ = bundle;
        }
        const ContentBundleData* last = personal_ ? personal_ : bundle_;
        // A purchase that is still under way rules the bundle out. Both pointers are then cleared
        // for the next PID, so a result of false leaves neither set.
        if (last && !Shop::Instance()->IsOnItsWay(last->ProductID)) return true;
        personal_ = nullptr;
        bundle_ = nullptr;
    }
    return false;
}

bool BundleLastChanceSystem::ShowLastChanceBundleOffer() {
    const auto* personal = std::exchange(personal_, nullptr);
    const auto* bundle = std::exchange(bundle_, nullptr);
    if (!personal && !bundle) return false;
    const ContentBundleData& last = personal ? *personal : *bundle;
    // The lambda refers to the content record itself, not to the local pointers, so it can run
    // after this method has returned as long as that record exists. Closing without a purchase
    // counts as turning the bundle down.
    OpenNextAfterPopUp(this, this, [&last] {  // a bundle that was bought stays registered until it is delivered
        if (!Shop::Instance()->IsOnItsWay(last.ProductID)) Instance()->DeregisterBundle(last.PID);
    });
    // Passing true puts the pop-up in last-chance mode, in which cancelling asks for confirmation
    // first.
    if (personal)
        PopUpHandler::Instance()->ShowPersonalizedBundle(*personal, true);
    else
        PopUpHandler::Instance()->ShowBundleOffer(*bundle, true);
    return true;
}

}  // namespace game
