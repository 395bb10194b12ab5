/*
 * Loads and shows films for fixed placements in the game, and tells one listener per placement how
 * that went. Initialise starts the ad service and fills the table of placements; from then on a
 * status moves from Loading to Loaded, Showing and Finished, and back to Loading for the next
 * film. The coroutines hold a Ref to this object and test it after each wait, before they touch a
 * member.
 */
#include "shop/ads.h"

#include "content/config/client_config.h"
#include "content/global.h"
#include "engine/base/log.h"
#include "services/ads.h"
#include "services/backend.h"
#include "shop/short_film.h"

namespace game {

using engine::Async;

SYSTEM(Ads)

namespace {

// DailyShopItem is left out: in the content that ships, no daily offer of the market costs a film.
constexpr AdPlacementID kPlacesToLoad[] = {AdPlacementID::BattleRewards, AdPlacementID::RuneGenerator,
                                           AdPlacementID::DailyGacha, AdPlacementID::DailySpin};

}  // namespace

void Ads::Initialise() {
    services::backend::SetAdContent(&ShortFilm::Show);
    LoadAdPlacements();
}

Async<void> Ads::LoadAdPlacements() {
    const engine::Ref<Ads> self = this;
    try {
        co_await services::Ads::Instance().Start();
    } catch (const std::exception& error) {
        engine::LogError(std::string("No ads can be shown: ") + error.what());
        co_return;
    }
    if (!self) co_return;
    // Clearing also drops the listeners of an earlier table, so they have to register again.
    AdPlacements.Clear();
    const auto& config = *Global::CConfig;
    const auto& names =
        config.AdProvider == AdProvider::Google ? config.AdPlacementUnitIdsAndroid : config.AdPlacementIdsVideoNetwork;
    for (const AdPlacementID placement : kPlacesToLoad) {
        const std::string* name = names.Find(placement);
        // A placement without a configured name still gets an entry, so it can have a listener,
        // but no film is loaded for it.
        AdPlacements[placement] = {name ? *name : std::string()};
        if (name) Load(placement);
    }
    // The loads above aren't awaited, so this says that the table is filled, not that a film is
    // ready.
    IsInitialised = true;
}

Async<void> Ads::Load(AdPlacementID placement) {
    const engine::Ref<Ads> self = this;
    AdPlacements[placement].status = AdStatus::Loading;
    std::string fault;
    try {
        co_await services::Ads::Instance().Load(AdPlacements[placement].name);
    } catch (const std::exception& error) {
        // The error is kept as text, so that success and failure both pass the test of self below.
        fault = error.what();
    }
    if (!self) co_return;
    AdPlacements[placement].status = fault.empty() ? AdStatus::Loaded : AdStatus::Uninitialised;
    IAdListener* listener = ListenerOf(placement);
    if (!listener) co_return;
    if (fault.empty())
        listener->OnAdLoaded();
    else
        listener->OnAdLoadFailed(fault);
}

AdStatus Ads::GetAdStatus(AdPlacementID placement) const {
    const AdGroup* group = AdPlacements.Find(placement);
    return group ? group->status : AdStatus::Uninitialised;
}

IAdListener* Ads::ListenerOf(AdPlacementID placement) const {
    const AdGroup* group = AdPlacements.Find(placement);
    // The result is null for an unknown placement as well as for one without a listener, so
    // callers need a single test.
    return group ? dynamic_cast<IAdListener*>(group->listener.Get()) : nullptr;
}

void Ads::RegisterAdListener(IAdListener* listener, AdPlacementID placement) {
    AdGroup* group = AdPlacements.Find(placement);
    // Placements enter the table in LoadAdPlacements; a listener that registers before that is
    // ignored.
    if (!group) return;
    // The table refers to listeners as components. One that isn't an engine::Component becomes
    // null here and gets no later calls.
    group->listener = dynamic_cast<engine::Component*>(listener);
    // The film may have been loaded before anyone listened, so a late listener is told now.
    if (IsReady(placement) && listener) listener->OnAdLoaded();
}

void Ads::DeregisterAdListener(AdPlacementID placement) {
    if (AdGroup* group = AdPlacements.Find(placement)) group->listener = nullptr;
}

void Ads::ShowAd(AdPlacementID placement) {
    if (IsReady(placement)) Show(placement);
}

// After a film, the placement's next one is loaded, unless the film failed or the placement has no listener.
Async<void> Ads::Show(AdPlacementID placement) {
    const engine::Ref<Ads> self = this;
    AdPlacements[placement].status = AdStatus::Showing;
    // Stays Failed if Show throws. A film that is closed early returns false and counts as
    // Skipped, which isn't a failure: the status becomes Finished and another film is loaded.
    AdFinishedResult result = AdFinishedResult::Failed;
    std::string fault;
    try {
        const bool seen = co_await services::Ads::Instance().Show(AdPlacements[placement].name);
        result = seen ? AdFinishedResult::Finished : AdFinishedResult::Skipped;
    } catch (const std::exception& error) {
        fault = error.what();
    }
    if (!self) co_return;
    const bool failed = result == AdFinishedResult::Failed;
    AdPlacements[placement].status = failed ? AdStatus::Uninitialised : AdStatus::Finished;
    IAdListener* listener = ListenerOf(placement);
    if (!listener) co_return;
    // The listener is called before Load, while the status is still that of the film that has
    // ended.
    listener->OnAdFinished(result, fault);
    if (!failed) Load(placement);
}

}  // namespace game
