#pragma once
// Shows rewards that are promised, sold or claimed: a tile or a small sign for each, with its quantity.
//
//   "Presents": "template:ui/present"              on a row, column or grid. Small signs: "template:ui/amount"
//
//   row.Part<Presents>("Gifts").Show(rewards);     a tap on a tile explains the reward
//
// What the player has just received is shown by ShopUserInterface::ShowGains().

#include <vector>

#include "content/catalogue/reward_data.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"
#include "engine/scene/reference.h"

namespace game {

class Presents final : public engine::Component {
public:
    void Show(std::vector<RewardData> rewards);
    const std::vector<RewardData>& Shown() const { return rewards_; }

private:
    void Explain(size_t which);

    engine::Ref<engine::Object> each;
    std::vector<engine::Ref<engine::Object>> tiles_;
    std::vector<RewardData> rewards_;

    DESCRIBE(Presents, base(engine::Component), fields(each))
};

// Fills a single "ui/present" or "ui/amount".
void ShowPresent(engine::Object& tile, const RewardData& reward);

}  // namespace game
