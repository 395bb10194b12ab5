#pragma once
// Shows the rewards of one or more raids, and lets the player use more tickets at once. The chest opens when the player
// claims the rewards.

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
    // Adds the rewards of another raid; the chests are merged into one.
    void Add(const std::vector<RewardData>& commonRewards, const std::vector<RewardData>& chestRewards,
             const std::string& chestName, bool lucky);
    void Clear();
    void Hide();
    void Claim();
    void More();

    DESCRIBE(RaidPopup, base(engine::Component), fields(RewardsPanel, ExpText, MoreButton), method(Claim, More))

private:
    void Refresh();
    static bool AreKeysFree();   // while a booster replaces them
    static int TicketsAtOnce();  // how many tickets the next tap uses: at most 5, and no more than the player has keys

    engine::Ref<engine::Object> MoreButton;
    std::vector<RewardData> common_;
};

}  // namespace game
