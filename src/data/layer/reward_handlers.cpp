#include "data/layer/reward_handlers.h"

#include <algorithm>

#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/change_count.h"
#include "data/rules/player_levels.h"
#include "data/rules/stats.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"

namespace game {
namespace {

using Kind = ZXObjectType;

void ChangeTrophies(UserPvPData& profile, int change) {
    const ContentLeagueData* league = UtilityMethods::GetLeagueData(profile.CurrentLeaugePID);
    profile.Trophies = std::max(profile.Trophies + change, league ? league->MinTrophies : 0);
}

// A token reveals its creature, which then counts as seen. Wild tokens belong to no creature. Their ids are so high
// that they are negative here.
void NoteInDex(UserData& user, const RewardData& token) {
    const int species = int(token.ObjectId);
    if (token.Quantity > 0 && species >= 0 && !user.encyclopediaSeen->GetBit(species)) user.SetMonsterSeen(species);
}

}  // namespace

void CurrencyRewardHandler::OnRewardReceived(const RewardData& data) {
    DataLayer& layer = *DataLayer::Instance();
    UserCurrencyData& purse = *layer.UserCurrencyData;
    switch (data.RewardType) {
        // These four aren't reported below. AnalyticsSystem handles rewards of coins and gems itself; gacha tickets and
        // boosters aren't reported.
        case Kind::SoftCurrency:
            purse.SoftCurrency += data.Quantity;
            return;
        case Kind::HardCurrency:
            purse.HardCurrency += data.Quantity;
            return;
        case Kind::GachaTicket:
            return ChangeCount(purse, data, &UserCurrencyData::AddGachaTickets, &UserCurrencyData::RemoveGachaTickets);
        case Kind::Booster:
            ChangeCount(*layer.UserBoosterData, data, &UserBoosterData::AddBooster, &UserBoosterData::RemoveBooster);
            if (data.Quantity > 0) SetBadge(IGNType::BoosterAdded, true);
            return;

        case Kind::FactionToken:
            purse.FactionToken += data.Quantity;
            break;
        case Kind::RaidTicket:
            purse.RaidTicket += data.Quantity;
            break;
        case Kind::SeasonalSummon:
            purse.SeasonalSummon += data.Quantity;
            break;
        case Kind::SeasonalBoost:
            purse.SeasonalBoost += data.Quantity;
            break;
        case Kind::Trophy:
            ChangeTrophies(*layer.PvPData, data.Quantity);
            break;
        case Kind::MonsterToken:
            ChangeCount(purse, data, &UserCurrencyData::AddMonsterToken, &UserCurrencyData::RemoveMonsterTokens);
            NoteInDex(*layer.UserGameData, data);
            break;
        default:  // consumables, stones, runes, eggs and tickets
            ChangeCount<UserCurrencyData, std::string_view>(purse, data, &UserCurrencyData::AddSubCurrency,
                                                            &UserCurrencyData::RemoveSubCurrency,
                                                            Kind::GetContentType(data.RewardType));
    }
    AnalyticsSystem::TrackItemChanged(data);
}

void PlayerRewardHandler::OnRewardReceived(const RewardData& data) {
    DataLayer& layer = *DataLayer::Instance();
    if (data.RewardType == Kind::PlayerXP) return UtilityMethods::ApplyXPToUser(*layer.UserGameData, data.Quantity);
    if (data.RewardType != Kind::Key) return;  // a KeyLimit changes nothing: the limit is GlobalConfig::KeyCapacity
    UserKeyData& keys = *layer.UserKeyData;
    keys.keys += data.Quantity;
    AnalyticsSystem::TrackItemChanged(data);
    // Without keys, the game may offer to send notifications: see PushNotificationStatListener.
    if (keys.keys < 1) Stats::LogStat(OrvaneAccounts::UserID(), StatType::KeyUpdate, -1, {Stats::PID(1)});
}

}  // namespace game
