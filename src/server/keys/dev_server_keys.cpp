#include "server/keys/dev_server_keys.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"
#include "online/analytics_system.h"
#include "online/clock/timer_manager.h"

namespace game {

SERVER_CLASS(DevServerKeys)

namespace {

constexpr BoosterType kBooster = BoosterType::KeysRefillTime2x;

std::int64_t Now() {
    return std::int64_t(TimerManager::GetTime());
}

// Adds the keys that have recharged since `keys.lkrt`. Time that has already passed for the next key still counts.
void Credit(UserKeyData& keys, const UserData& user, int interval) {
    const auto recharged = UtilityMethods::CalculateAccumulatedKeys(keys, user, interval);
    keys.keys = recharged.accumulatedKeys;
    keys.lkrt = std::int64_t(recharged.lastRechargeTime);
}

// Returns when the booster for keys has expired; 0 if there was none. The time is reset, so that the faster recharging
// is counted only once, even if the client never removes the booster.
double TakeBoosterEnd(UserBoosterData& boosters) {
    for (auto& [pid, booster] : boosters.ActiveBoosters) {
        const auto* content = ContentLayer::GetDataObject<ContentBoosterData>(pid);
        if (!content || content->Type != kBooster) continue;
        boosters.SetDirty();
        return std::exchange(booster.ExpirationTime, 0);
    }
    return 0;
}

// Credits the faster recharging until the booster's end. To do so, moves the time of the last recharge back: the caller
// then counts all the time since the last recharge at the usual rate.
void CreditBooster(UserKeyData& keys, const UserData& user, double end) {
    if (keys.lkrt < 1 || end <= double(keys.lkrt)) return;
    const double boosted = end - double(keys.lkrt);
    const double usual = UtilityMethods::GetKeyRechargeRate(user, false);
    const double quick = std::max(UtilityMethods::GetKeyRechargeRate(user, true), 1);
    keys.lkrt -= std::int64_t(boosted * (usual / quick - 1));
}

}  // namespace

Reply<MKeyData> DevServerKeys::Serve(MKeyData::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const int held = keys->keys;
    const bool is_boosted = boosters->IsBoosterActivated(kBooster);
    // The booster may have expired while the game was closed.
    if (!is_boosted) CreditBooster(*keys, *user, TakeBoosterEnd(*boosters));
    Credit(*keys, *user, UtilityMethods::GetKeyRechargeRate(*user, is_boosted));
    // These keys have recharged while the game was closed. While it runs, the client reports them.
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

// Called when the booster begins or ends. Only the rest of the current wait becomes shorter or longer.
Reply<MKeyRefill2xBooster> DevServerKeys::Serve(MKeyRefill2xBooster::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const bool begins = request.IsBoosterActivated;
    if (boosters->IsBoosterActivated(kBooster) != begins)  // the client's clock was wrong
        co_return MKeyRefill2xBooster::SMsg{.LastRechargeTime = keys->lkrt};

    const int held = keys->keys, usual = UtilityMethods::GetKeyRechargeRate(*user, false);
    if (begins) {
        Credit(*keys, *user, usual);
        const int quick = UtilityMethods::GetKeyRechargeRate(*user, true);
        const double left = double(keys->lkrt) - TimerManager::GetTime() + usual;
        keys->lkrt = Now() - quick + std::int64_t(left * UtilityMethods::GetActivateBoosterEffectValue(kBooster));
    } else {
        const double end = TakeBoosterEnd(*boosters);
        CreditBooster(*keys, *user, end > 0 ? end : TimerManager::GetTime());
        Credit(*keys, *user, usual);
    }
    if (keys->keys != held)
        player.Send(MKeyRecharge::SMsg{.RechargeOK = true, .LastRechargeTime = keys->lkrt, .Keys = keys->keys});
    co_return MKeyRefill2xBooster::SMsg{.LastRechargeTime = keys->lkrt};
}

}  // namespace game
