#pragma once
// What a raid has brought, or several of them: here the player can use more tickets at once. The chest opens when he
// takes it.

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
    // The same for one more raid. It goes into the same chest.
    void Add(const std::vector<RewardData>& commonRewards, const std::vector<RewardData>& chestRewards,
             const std::string& chestName, bool lucky);
    void Clear();
    void Hide();
    void Claim();
    void More();

    DESCRIBE(RaidPopup, base(engine::Component), fields(RewardsPanel, ExpText, MoreButton), method(Claim, More))

private:
    void Refresh();
    static int TicketsAtOnce();  // each with a key for its chest

    engine::Ref<engine::Object> MoreButton;
    std::vector<RewardData> common_;
};

}  // namespace game
