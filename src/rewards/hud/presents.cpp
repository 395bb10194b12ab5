/*
 * Turns a list of rewards into tiles, and a tap on a tile into a tooltip. Show() stores the list,
 * copies the template until there are enough tiles, fills those in use and hides the rest. Tiles
 * stay for later calls, and the tile at an index belongs to the reward at the same index, so a tap
 * handler needs only that number to find both.
 */
#include "rewards/hud/presents.h"

#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/rules/descriptions.h"
#include "data/rules/shop_rules.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/hud/reward_picture.h"
#include "ui/popups/tool_tip_manager.h"

using engine::Object;

namespace game {

REGISTER(Presents)

namespace {

using Kind = ZXObjectType;

std::string TitleOf(const RewardData& reward) {
    // Any quantity but 1 is passed on as 2, so 0, 5 and 300 all lead to the same name.
    const int count = reward.Quantity == 1 ? 1 : 2;
    if (reward.RewardType == Kind::Egg || reward.RewardType == Kind::NewGachaTicket)
        return LocaliseOr(UtilityMethods::GetSubCurrencyName(reward.ObjectId));
    // A creature reward whose species isn't found falls through to the name in the icon table.
    const ContentMonsterData* monster = reward.RewardType == Kind::Monster ? MonsterOfReward(reward) : nullptr;
    if (monster) return monster->InterfaceName;
    return CurrencyIconTable::Instance()->GetCurrencyName(reward.RewardType, count, IconItemOfReward(reward));
}

// Returns what the reward is good for; for a consumable, its name comes first. Returns only the name for a creature, or
// if there is no explanation.
std::string Describe(const RewardData& reward) {
    const std::string name = TitleOf(reward);
    if (reward.RewardType == Kind::Monster) return name;
    const std::string words = UtilityMethods::ExplainReward(reward.RewardType, reward.ObjectId);
    if (words.empty()) return name;
    return reward.RewardType == Kind::Consumable ? name + "\n" + words : words;
}

}  // namespace

// ---- Tiles ----

void ShowPresent(Object& tile, const RewardData& reward) {
    tile.Part<engine::Image>("Sign").SetSprite(PictureOfReward(reward));
    tile.Part<engine::Text>("Amount").SetContent(WriteCount(reward.Quantity));
}

void Presents::Show(std::vector<RewardData> rewards) {
    rewards_ = std::move(rewards);
    while (tiles_.size() < rewards_.size()) {
        Object* tile = Copy(each, GetObject());
        if (!tile) return;
        // The index is taken before the tile is added, so the first tile gets 0. The handler keeps
        // the index and not the reward, so it explains whatever the latest Show() has put there.
        if (auto* button = tile->Get<engine::Button>())
            button->Clicked.Add(this, [this, which = tiles_.size()] { Explain(which); });
        tiles_.emplace_back(tile);
    }
    // With 5 tiles from an earlier call and 3 rewards now, tiles 0 to 2 are filled, and 3 and 4
    // are hidden.
    for (size_t i = 0; i < tiles_.size(); ++i) {
        tiles_[i]->SetActive(i < rewards_.size());
        if (i < rewards_.size()) ShowPresent(*tiles_[i], rewards_[i]);
    }
}

void Presents::Explain(size_t which) {
    if (which < rewards_.size())
        ToolTipManager::Instance()->Show(Describe(rewards_[which]), tiles_[which]->Get<engine::Button>(), {}, false);
}

}  // namespace game
