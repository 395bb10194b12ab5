/*
 * Fills the widgets on the town's buildings from records that callers pass in; only the faction
 * picture watches its own data. The progress displays keep no time themselves: a call works out
 * the time left afresh, so the building has to call again as time passes. Rewards go from the
 * controller to its animations by index.
 */
#include "map/hub/hub_displays.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "online/clock/timer_manager.h"

namespace game {

REGISTER(GeneratorDisplay)
REGISTER(GeneratorCollectAnim)
REGISTER(GeneratorCollectAnimController)
REGISTER(HatcheryDisplay)
REGISTER(HubBuildingModifierFactions)

void GeneratorDisplay::UpdateProgress(const PlayerGeneratorData& generator) {
    const double remaining = generator.TimeRemaining();
    // At exactly 0 seconds left, both widgets already show the finished state.
    if (ProgressComplete) ProgressComplete->SetActive(remaining <= 0);
    if (ProgressText)
        ProgressText->SetContent(remaining > 0
                                     ? Localise("LOC_HUB_GENERATOR_PROGRESS", UtilityMethods::TimeLeft(remaining))
                                     : Localise("LOC_HUB_GENERATOR_COMPLETE"));
}

void GeneratorCollectAnim::PlayRewardAnim(const RewardData& reward) {
    if (QuantityText) QuantityText->SetContent(WriteCount(reward.Quantity));
    if (Sprite)
        Sprite->SetSprite(
            CurrencyIconTable::Instance()->GetCurrencyIcon(reward.RewardType, reward.Quantity, reward.ObjectId));
    if (Animator) Animator->Trigger("Show");
}

void GeneratorCollectAnimController::HandleRewardsRecieved(const std::vector<RewardData>& rewards) {
    // Slots pair with rewards by index: 5 rewards and 3 slots show the first 3. An empty slot
    // drops its reward and doesn't pass it on.
    for (size_t i = 0; i < std::min(rewards.size(), CollectionAnims.size()); ++i)
        if (CollectionAnims[i]) CollectionAnims[i]->PlayRewardAnim(rewards[i]);
}

void HatcheryDisplay::UpdateProgress(const PlayerIncubatorData& incubator) {
    if (!ProgressBar || !IncubatingEgg || !ProgressText) return;
    const double remaining = *incubator.EndTime - TimerManager::GetTime();
    float part = 1;
    if (remaining > 0) {
        const double span = *incubator.EndTime - *incubator.StartTime;
        // With a span of 100 seconds and 25 left, part is 1 - 0.25 = 0.75. The clamp gives 0 while
        // the clock is still before StartTime, and the test avoids dividing by a span of 0.
        part = span > 0 ? engine::Clamp01(float(1 - remaining / span)) : 0;
        ProgressText->SetContent(UtilityMethods::TimeLeft(remaining));
        IncubatingEgg->SetSprite(
            CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Egg, 1, incubator.EggPID));
    } else {
        ProgressText->SetContent("");
        // Nothing in this class switches the object on again; HubHatcheryBuilding::Refresh does
        // that for the next egg.
        GetObject()->SetActive(false);
    }
    auto* bar = ProgressBar->Get<engine::RectTransform>();
    bar->SetSizeDelta({engine::Lerp(MinWidth, MaxWidth, part), bar->SizeDelta().y});
}

void HubBuildingModifierFactions::OnStart() {
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    Refresh();
}

void HubBuildingModifierFactions::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (e.Property == "faction") Refresh();
}

void HubBuildingModifierFactions::Refresh() {
    const auto user = UtilityMethods::User();
    // Faction 0 matches nothing, not even an entry left at its default FactionID of 0.
    const auto found = std::ranges::find_if(Factions, [&](const FactionDisplayData& faction) {
        return user && *user->faction != 0 && faction.FactionID == *user->faction;
    });
    if (found != Factions.end() && FactionSpecificObject) FactionSpecificObject->SetSprite(found->BuildingMaterials);
}

}  // namespace game
