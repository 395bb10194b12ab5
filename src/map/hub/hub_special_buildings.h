#pragma once
// Buildings that work while the player is away.

#include "map/hub/hub_building.h"
#include "online/clock/timer_manager.h"
#include "shop/ads.h"

namespace game {

class PlayerGeneratorData;
class PlayerIncubatorData;
struct HubGeneratorCollectedEventArgs;

// Produces something over time, which the player then collects.
class HubGeneratorBuilding final : public HubBuilding, public IAdListener {
public:
    unsigned GeneratorPID = 0;
    AdPlacementID AdPlacementId = AdPlacementID::RuneGenerator;
    std::shared_ptr<PlayerGeneratorData> PlayerGenData;  // null if the player doesn't have this generator

    void Initialise() override;
    void Refresh() override;
    void ProcessBuildingTap() override;
    void OnDestroy() override;

    void UpdateGeneratorProgress();
    bool CheckAdsReady() const { return Ads::Instance()->IsReady(AdPlacementId); }
    void ShowAdConfirmation();
    void ShowAd();
    void SendCollectionMsg(unsigned gid, bool adSkipped);
    void OnCollectionComplete(const HubGeneratorCollectedEventArgs& args);
    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override;

    DESCRIBE(HubGeneratorBuilding, base(HubBuilding), fields(GeneratorPID, AdPlacementId))

private:
    TimerManager::TimerHandle TimerGenerationProgressHandle;
};

// Shows the egg that hatches next, unless a badge says that there is something to do inside.
class HubHatcheryBuilding final : public HubBuilding {
public:
    std::shared_ptr<PlayerIncubatorData> CurrentIncubator;

    void Initialise() override;
    void Refresh() override;
    void OnDestroy() override;

    static std::shared_ptr<PlayerIncubatorData> GetClosestToHatching();  // null if there is no egg in any incubator
    void UpdateHatchingProgress();

    DESCRIBE(HubHatcheryBuilding, base(HubBuilding))

private:
    TimerManager::TimerHandle TimerGenerationProgressHandle;
};

}  // namespace game
