#include "server/keys/dev_server_keys.h"

#include "core/clock/timer_manager.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"
#include "data/util/object_type.h"
#include "notify/analytics_system.h"

namespace game {

SERVER_CLASS(DevServerKeys)

namespace {

constexpr BoosterType kBooster = BoosterType::KeysRefillTime2x;

std::int64_t Now() {
    return std::int64_t(TimerManager::GetTime());
}

// The keys that have come back since the last time. What has passed towards the next one stays counted.
void Credit(UserKeyData& keys, const UserData& user, int interval) {
    const auto recharged = UtilityMethods::CalculateAccumulatedKeys(keys, user, interval);
    keys.keys = recharged.accumulatedKeys;
    keys.lkrt = std::int64_t(recharged.lastRechargeTime);
}

}  // namespace

Reply<MKeyData> DevServerKeys::Serve(MKeyData::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const int held = keys->keys;
    Credit(*keys, *user, UtilityMethods::GetKeyRechargeRate(*user, boosters->IsBoosterActivated(kBooster)));
    // While he plays, the player's side reports them.
    if (const int gained = keys->keys - held; gained > 0)
        player.AfterPush([gained] {
            AnalyticsSystem::TrackItemChanged({.RewardType = ZXObjectType::Key,
                                               .Quantity = gained,
                                               .TrackingSource = RewardSourceType::KeyRegenerate});
        });
    co_return MKeyData::SMsg{.KeyCount = keys->keys, .LastRechargeTime = keys->lkrt};
}

Reply<MKeyRecharge> DevServerKeys::Serve(MKeyRecharge::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const int interval = UtilityMethods::GetKeyRechargeRate(*user, boosters->IsBoosterActivated(kBooster));
    const bool is_due = request.LastRechargeTime <= Now() && request.LastRechargeTime - keys->lkrt >= interval;
    if (!is_due) co_return MKeyRecharge::SMsg{};
    Credit(*keys, *user, interval);
    co_return MKeyRecharge::SMsg{.RechargeOK = true, .LastRechargeTime = keys->lkrt, .Keys = keys->keys};
}

// The part of the wait that is over stays over: the rest becomes shorter or longer.
Reply<MKeyRefill2xBooster> DevServerKeys::Serve(MKeyRefill2xBooster::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const bool begins = request.IsBoosterActivated;
    if (boosters->IsBoosterActivated(kBooster) != begins)  // the client's clock was corrected meanwhile
        co_return MKeyRefill2xBooster::SMsg{.LastRechargeTime = keys->lkrt};

    const int before = UtilityMethods::GetKeyRechargeRate(*user, !begins);
    const int after = UtilityMethods::GetKeyRechargeRate(*user, begins);
    const int held = keys->keys;
    Credit(*keys, *user, before);
    const float effect = UtilityMethods::GetActivateBoosterEffectValue(kBooster);
    const double length = begins ? before : effect * float(after);  // of the wait that is under way
    const double left = double(keys->lkrt) - TimerManager::GetTime() + length;
    keys->lkrt = Now() - after + std::int64_t(begins ? left * effect : left / effect);
    if (keys->keys != held)
        player.Send(MKeyRecharge::SMsg{.RechargeOK = true, .LastRechargeTime = keys->lkrt, .Keys = keys->keys});
    co_return MKeyRefill2xBooster::SMsg{.LastRechargeTime = keys->lkrt};
}

}  // namespace game
