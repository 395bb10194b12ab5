#pragma once
// Shows what is in a bundle: its name and description, tiles for the first items, and how many more there are.

#include "content/catalogue/reward_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentBundleData;
class MonsterCoin;

// The tile of one item.
class BundleItemPreview final : public engine::Component {
public:
    void Show(const RewardData& reward);
    void SetReward(const RewardData& reward) { Reward = reward; }
    bool SetupForMonster(unsigned monsterPID);  // shows a creature at level 1; false if there is no such species
    void Tapped();                              // explains the item

    DESCRIBE(BundleItemPreview, base(engine::Component), fields(Icon, Quantity),
             optional(IconBgRarity, BGRarityFrame, GradeIcon, MonsterCoin), method(Tapped))

private:
    std::string Explanation() const;

    engine::Ref<engine::Image> Icon, IconBgRarity, BGRarityFrame, GradeIcon;
    engine::Ref<engine::Text> Quantity;
    engine::Ref<game::MonsterCoin> MonsterCoin;
    RewardData Reward;
};

class BundleInfo final : public engine::Component {
public:
    void Show(const ContentBundleData& bundle);
    void Hide() { GetObject()->SetActive(false); }

    DESCRIBE(BundleInfo, base(engine::Component), fields(Body, Items, MoreItems, MoreItemsAmount, Title), method(Hide))

private:
    engine::Ref<engine::Text> Title, Body, MoreItemsAmount;
    std::vector<engine::Ref<BundleItemPreview>> Items;
    engine::Ref<engine::Object> MoreItems;
};

}  // namespace game
