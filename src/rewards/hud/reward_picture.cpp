/*
 * Finds what the UI needs to know about a single reward: its picture, icon id, species, rarity and
 * the player's stock. The functions choose by RewardType where to look, mostly with ObjectId as
 * the key. PictureOfReward() handles creatures, their tokens, eggs and gacha tickets itself, and
 * leaves the other kinds to CurrencyIconTable, with the id from IconItemOfReward().
 */
#include "rewards/hud/reward_picture.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_rules.h"

namespace game {

using Kind = ZXObjectType;

unsigned IconItemOfReward(const RewardData& reward) {
    const bool is_summon = reward.RewardType == Kind::SeasonalSummon;
    // The player's own faction decides the icon here, whatever the reward's ObjectId says.
    if (reward.RewardType == Kind::FactionToken) return DataLayer::Instance()->UserGameData->faction;
    if (!is_summon && reward.RewardType != Kind::SeasonalBoost) return reward.ObjectId;
    // Seasonal summons and boosts take their icon from the active event, not from ObjectId.
    // Without event data, the id is 0.
    const auto* season = ContentLayer::GetDataObject<ContentSeasonalEventData>(UtilityMethods::ActiveSeasonalEvent());
    return !season ? 0 : unsigned(is_summon ? season->SummonCurrencyIcon : season->BoostCurrencyIcon);
}

const ContentMonsterData* MonsterOfReward(const RewardData& reward) {
    // If the reward carries creatures, the first one decides. Otherwise ObjectId is looked up as
    // the id of a species, which can give null.
    const auto monsters = GetMonstersOfReward(reward);
    return monsters.empty() ? ContentLayer::GetDataObject<ContentMonsterData>(reward.ObjectId)
                            : monsters.front()->Content();
}

engine::Sprite PictureOfReward(const RewardData& reward, int amount) {
    switch (reward.RewardType) {
        case Kind::Monster: {
            const ContentMonsterData* species = MonsterOfReward(reward);
            return species ? MonsterFactory::Instance()->GetMonsterSprite(*species) : engine::Sprite();
        }
        case Kind::MonsterToken: {
            MonsterFactory& factory = *MonsterFactory::Instance();
            // An ObjectId that matches no species is treated as a token for a rarity, and gets the
            // icon of that rarity.
            const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(reward.ObjectId);
            return species
                       ? factory.GetMonsterSprite(*species)
                       : factory.GetMonsterCollectionRarirtyIcon(UserCurrencyData::GetWCTokenRarity(reward.ObjectId));
        }
        case Kind::Egg:
        case Kind::NewGachaTicket:
            return UtilityMethods::GetSubCurrencyIcon(reward.ObjectId);
        case Kind::Booster:
            // For boosters, the icon table is given the booster's type in place of an amount, so
            // the caller's amount is dropped.
            amount = int(UtilityMethods::GetBoosterType(reward.ObjectId));
            if (amount == int(BoosterType::None)) return {};  // otherwise it would get the icon of another booster
            break;
        default:
            break;
    }
    return CurrencyIconTable::Instance()->GetCurrencyIcon(reward.RewardType, amount, IconItemOfReward(reward));
}

int RarityOfReward(const RewardData& reward) {
    try {
        // Keeps the result within 0 to 4: a rarity of 6 becomes 4, and -1 becomes 0.
        return std::clamp(int(UtilityMethods::GetRarity(reward.RewardType, reward.ObjectId)), 0, 4);
    } catch (const std::out_of_range&) {
        return 0;
    }
}

int HeldOfReward(const RewardData& reward) {
    const DataLayer& data = *DataLayer::Instance();
    // Kinds without a case here are looked up as currencies, so a new kind that is stored
    // elsewhere needs its own case.
    switch (reward.RewardType) {
        case Kind::Monster:
        case Kind::PlayerXP:
        case Kind::PlayerSP:
        case Kind::Key:
            return reward.Quantity;
        case Kind::Booster:
            return data.UserBoosterData->GetBoosterCount(reward.ObjectId);
        default:
            return data.UserCurrencyData->GetCurrency(reward.RewardType, reward.ObjectId);
    }
}

}  // namespace game
