#pragma once
// Displays on the buildings of the town: the progress of a generator, the egg that hatches next, and what was
// collected.

#include "content/catalogue/reward_data.h"
#include "core/record/data_object.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class PlayerGeneratorData;
class PlayerIncubatorData;
class UserData;

class GeneratorDisplay final : public engine::Component {
public:
    engine::Ref<engine::Text> ProgressText;
    engine::Ref<engine::Object> ProgressComplete;

    void UpdateProgress(const PlayerGeneratorData& generator);

    DESCRIBE(GeneratorDisplay, base(engine::Component), fields(ProgressText, ProgressComplete))
};

class GeneratorCollectAnim final : public engine::Component {
public:
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Image> Sprite;
    engine::Ref<engine::Text> QuantityText;

    void PlayRewardAnim(const RewardData& reward);

    DESCRIBE(GeneratorCollectAnim, base(engine::Component), fields(Animator, Sprite, QuantityText))
};

class GeneratorCollectAnimController final : public engine::Component {
public:
    std::vector<engine::Ref<GeneratorCollectAnim>> CollectionAnims;

    void HandleRewardsRecieved(const std::vector<RewardData>& rewards);  // shows only as many as CollectionAnims has

    DESCRIBE(GeneratorCollectAnimController, base(engine::Component), fields(CollectionAnims))
};

class HatcheryDisplay final : public engine::Component {
public:
    engine::Ref<engine::Image> IncubatingEgg;
    engine::Ref<engine::Text> ProgressText;
    engine::Ref<engine::Image> ProgressBar;
    float MinWidth = 0, MaxWidth = 0;

    void UpdateProgress(const PlayerIncubatorData& incubator);  // hides the display when the egg is ready

    DESCRIBE(HatcheryDisplay, base(engine::Component),
             fields(IncubatingEgg, ProgressText, ProgressBar, MinWidth, MaxWidth))
};

// Shows the picture of the player's faction on a building.
class HubBuildingModifierFactions final : public engine::Component, public IDataObserver<UserData> {
public:
    struct FactionDisplayData {
        unsigned FactionID = 0;
        engine::Sprite BuildingMaterials;
        DESCRIBE(HubBuildingModifierFactions::FactionDisplayData, fields(FactionID, BuildingMaterials))
    };
    engine::Ref<engine::Image> FactionSpecificObject;
    std::vector<FactionDisplayData> Factions;

    void OnStart() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(HubBuildingModifierFactions, base(engine::Component), fields(FactionSpecificObject, Factions))

private:
    void Refresh();
};

}  // namespace game
