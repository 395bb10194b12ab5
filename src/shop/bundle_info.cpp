/*
 * Turns a bundle into a title, a description and a row of item tiles. BundleInfo gets the rewards
 * from WhatIsIn, sorts them and passes one to each BundleItemPreview, then counts those that found
 * no tile. A tile stores its reward while drawing it, and builds the tooltip from that stored
 * reward when it is tapped. Tiles are reused, so each Show has to undo what the one before it left
 * behind.
 */
#include "shop/bundle_info.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise_count.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/monster_init_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/reward_strings.h"
#include "engine/data/formats.h"
#include "loot/set_tables.h"
#include "monsters/view/monster_widgets.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/reward_picture.h"
#include "ui/popups/tool_tip_manager.h"

using Kind = game::ZXObjectType;

namespace game {

REGISTER(BundleItemPreview, BundleInfo)

// ---- One item ----

void BundleItemPreview::Show(const RewardData& reward) {
    GetObject()->SetActive(true);
    SetReward(reward);
    SetWords(Quantity, reward.Quantity == 1 ? "" : WriteCount(reward.Quantity));
    // Creature tokens are drawn by the coin widget if the tile has one. A tile without it falls
    // back to the plain icon.
    const bool is_coin = reward.RewardType == Kind::MonsterToken && MonsterCoin;
    SetShown(Icon, !is_coin);
    SetShown(MonsterCoin, is_coin);
    if (is_coin) MonsterCoin->SetToken(reward.ObjectId);
    SetPicture(Icon, PictureOfReward(reward, reward.Quantity));
    // Hidden before the early returns below, or a reused tile would keep the grade of the creature
    // it showed before.
    SetShown(GradeIcon, false);

    const ChestSystem& chests = *ChestSystem::Instance();
    // A negative rarity becomes 0, so the conversion to size_t can't turn it into a huge index. A
    // rarity past the end of a list leaves that picture unchanged.
    const auto rarity = size_t(std::max(0, int(UtilityMethods::GetRarity(reward.RewardType, reward.ObjectId))));
    if (rarity < chests.CardBGs.size()) SetPicture(IconBgRarity, chests.CardBGs[rarity]);
    if (rarity < chests.CardBorders.size()) SetPicture(BGRarityFrame, chests.CardBorders[rarity]);
    if (reward.RewardType != Kind::Monster) return;
    // The grade of a creature is in the reward's JSON metadata. If that can't be read, the tile
    // stays without a grade.
    const auto monster = engine::FromJson<MonsterInitData>(reward.RewardMetaData);
    if (!monster) return;
    SetShown(GradeIcon, true);
    SetPicture(GradeIcon, MonsterFactory::Instance()->GetGradeIcon(MonsterGrade(*monster->grd)));
}

bool BundleItemPreview::SetupForMonster(unsigned monsterPID) {
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(monsterPID);
    if (!species) return false;
    MonsterInitData monster;
    monster.tid = monsterPID;
    monster.lvl = 1;
    monster.grd = int(MonsterUpgradeDataTable::Instance()->GetMinimumGradeForRarity(species->Rarity));
    // Wraps the creature in a reward with JSON metadata, so that Show() draws it, grade included,
    // just as it draws a creature from a bundle.
    Show({.RewardType = Kind::Monster,
          .Quantity = 1,
          .ObjectId = monsterPID,
          .RewardMetaData = engine::ToJson(monster)});
    return true;
}

std::string BundleItemPreview::Explanation() const {
    // A creature that can't be found gives an empty text, and Tapped() then opens no tooltip.
    const auto* monster = MonsterOfReward(Reward);
    if (Reward.RewardType == Kind::Monster)
        return monster ? Localise("TOOLTIP_BUNDLE_MONSTER", monster->InterfaceName,
                                  LocaliseOr(monster->MonsterID + "_desc"))
                       : "";
    return UtilityMethods::ExplainReward(Reward.RewardType, Reward.ObjectId);
}

void BundleItemPreview::Tapped() {
    const std::string words = Explanation();
    if (!words.empty()) ToolTipManager::Instance()->Show(words, this, engine::Color(1, 1, 1), false);
}

// ---- All items of a bundle ----

namespace {

// The bundle's own rewards count only if BundleItems is empty. Otherwise the first set in
// BundleItems supplies the contents and the other items are ignored; without a set the result is
// empty and BundleInfo hides itself.
std::vector<RewardData> WhatIsIn(const ContentBundleData& bundle) {
    if (bundle.BundleItems.empty()) return bundle.Rewards.GetRewards(RewardSourceType::Bundle);
    for (const ContentDataObject* item : bundle.BundleItems)
        if (const auto* set = dynamic_cast<const ContentSetData*>(item))
            return SetTables::Instance()->GetSet(set->RollTable, 0, 1).Rewards;
    return {};
}

}  // namespace

void BundleInfo::Show(const ContentBundleData& bundle) {
    SetWords(Title, bundle.InterfaceName);
    SetWords(Body, bundle.InterfaceDescription);
    // Tiles beyond the number of rewards are not touched again below, so they must be hidden here.
    for (const auto& tile : Items) SetShown(tile, false);
    std::vector<RewardData> rewards = WhatIsIn(bundle);
    if (rewards.empty()) return Hide();
    // Orders by type, then object, then metadata, so that equal kinds of items stand side by side.
    std::ranges::stable_sort(rewards, {}, [](const RewardData& reward) {
        return std::tie(reward.RewardType, reward.ObjectId, reward.RewardMetaData);
    });
    for (size_t i = 0; i < std::min(Items.size(), rewards.size()); ++i)
        if (Items[i]) Items[i]->Show(rewards[i]);
    // Both sizes become int before the subtraction, because unsigned values would wrap round when
    // there are fewer rewards than tiles. With 6 tiles, 9 rewards give "3+", while 4 rewards give
    // 0 and hide the counter.
    const int more = std::max(0, int(rewards.size()) - int(Items.size()));
    SetShown(MoreItems, more > 0);
    SetWords(MoreItemsAmount, std::to_string(more) + "+");
    GetObject()->SetActive(true);
}

}  // namespace game
