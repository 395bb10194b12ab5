#pragma once
// Shows the rewards of a raid. The chest opens when the player claims them.

#include <optional>

#include "data/records/set_data.h"
#include "engine/ui/text.h"

namespace game {

class ChestRewardCard;

class RaidPopup final : public engine::Component {
public:
    engine::Ref<engine::Object> RewardsPanel;
    engine::Ref<engine::Text> ExpText;
    std::vector<engine::Ref<ChestRewardCard>> RewardCards;
    std::optional<SetData> ChestData;  // the chest to open

    void Show(const std::vector<RewardData>& commonRewards, const std::vector<RewardData>& chestRewards,
              const std::string& chestName, bool lucky, bool isBossChest);
    void Clear();
    void Hide();
    void Claim();

    DESCRIBE(RaidPopup, base(engine::Component), fields(RewardsPanel, ExpText), method(Claim))
};

}  // namespace game
