#pragma once
// Advertisements: short films that players watch for a reward. They are loaded in advance. The listener that offers a
// film is told how it ended; if the player has seen all of it, the listener asks the server for the reward.
//
//   Ads::Instance()->RegisterAdListener(this, AdPlacementID::BattleRewards);
//   button->SetInteractable(Ads::Instance()->IsReady(AdPlacementID::BattleRewards));
//   Ads::Instance()->ShowAd(AdPlacementID::BattleRewards);        // calls OnAdFinished() when the film has ended

#include <string>

#include "content/types/ad_placement.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/reference.h"

namespace game {

enum class AdStatus { Uninitialised, Loading, Loaded, Showing, Finished };
enum class AdFinishedResult { Failed, Skipped, Finished };

// Only components can implement this: Ads keeps a Ref to the component.
class IAdListener {
public:
    virtual ~IAdListener() = default;
    virtual void OnAdLoaded() {}
    virtual void OnAdLoadFailed(const std::string& errorMsg) {}
    virtual void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) = 0;
};

class Ads final : public MonoSingleton<Ads>, public IPersistent {
public:
    void Initialise();
    bool IsInitialised = false;  // the placements are known; their films may still be loading

    // Replaces the listener of the placement. If a film is ready, calls OnAdLoaded() of the new listener at once. No-op
    // while the placement isn't known.
    void RegisterAdListener(IAdListener* listener, AdPlacementID placement);
    void DeregisterAdListener(AdPlacementID placement);

    bool IsReady(AdPlacementID placement) const { return GetAdStatus(placement) == AdStatus::Loaded; }
    AdStatus GetAdStatus(AdPlacementID placement) const;
    void ShowAd(AdPlacementID placement);  // no-op unless a film is ready

    DESCRIBE(Ads)

private:
    struct AdGroup {
        std::string name;  // the provider's id of the placement
        AdStatus status = AdStatus::Uninitialised;
        engine::Ref<engine::Component> listener;
    };
    engine::Async<void> LoadAdPlacements();
    engine::Async<void> Load(AdPlacementID placement);
    engine::Async<void> Show(AdPlacementID placement);
    IAdListener* ListenerOf(AdPlacementID placement) const;

    engine::OrderedMap<AdPlacementID, AdGroup> AdPlacements;
};

}  // namespace game
