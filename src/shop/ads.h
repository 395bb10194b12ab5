#pragma once
// Short films for which players get something. One is kept ready for each place in the game where they are offered;
// whoever offers it there hears how it went, and grants what was promised.
//
//   Ads::Instance()->RegisterAdListener(this, AdPlacementID::BattleRewards);
//   button->SetInteractable(Ads::Instance()->IsReady(AdPlacementID::BattleRewards));
//   Ads::Instance()->ShowAd(AdPlacementID::BattleRewards);        // then OnAdFinished(Finished, "")

#include <string>

#include "content/types/ad_placement.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/reference.h"

namespace game {

enum class AdStatus { Uninitialised, Loading, Loaded, Showing, Finished };
enum class AdFinishedResult { Failed, Skipped, Finished };

// Implemented by components.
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
    bool IsInitialised = false;  // the places are known; their films may still be on their way

    // One for each place: the last one. It hears at once when a film is ready.
    void RegisterAdListener(IAdListener* listener, AdPlacementID placement);
    void DeregisterAdListener(AdPlacementID placement);

    bool IsReady(AdPlacementID placement) const { return GetAdStatus(placement) == AdStatus::Loaded; }
    AdStatus GetAdStatus(AdPlacementID placement) const;
    void ShowAd(AdPlacementID placement);  // nothing happens where none is ready

    DESCRIBE(Ads)

private:
    struct AdGroup {
        std::string name;  // of the place, for who brings the films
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
