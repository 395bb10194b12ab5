#include "server/keys/dev_server_keys.h"

#include <cmath>

#include "content/global.h"
#include "content/tables/player_levels_data_table.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"

namespace game {

SERVER_CLASS(DevServerKeys)

namespace {

// Seconds from key to key.
int RechargeInterval(const UserData& user, const UserBoosterData& boosters) {
    const auto* level = PlayerLevelsDataTable::Instance()->GetValue(user.lvl);
    if (!level) throw std::out_of_range("There is no player level " + std::to_string(user.lvl));
    const int interval = int(Global::GConfig->KeyRegenMod.GetValue(user) * float(level->KeyRechargeRate));
    if (!boosters.IsBoosterActivated(BoosterType::KeysRefillTime2x)) return interval;
    const float effect = UtilityMethods::GetActivateBoosterEffectValue(BoosterType::KeysRefillTime2x);
    return int(std::ceil(effect * float(interval)));
}

}  // namespace

Reply<MKeyData> DevServerKeys::Serve(MKeyData::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const auto recharged = UtilityMethods::CalculateAccumulatedKeys(*keys, *user, RechargeInterval(*user, *boosters));
    keys->keys = recharged.accumulatedKeys;
    keys->lkrt = std::int64_t(recharged.lastRechargeTime);
    co_return MKeyData::SMsg{.KeyCount = keys->keys, .LastRechargeTime = keys->lkrt};
}

}  // namespace game
