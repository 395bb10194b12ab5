#include "data/layer/key_system.h"

#include <cmath>

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/player_levels_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/player_levels.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"

using engine::Routine;

namespace game {

SYSTEM(KeySystem)

namespace {

UserKeyData& Keys() {
    return *DataLayer::Instance()->UserKeyData;
}

bool IsBoosted() {
    return DataLayer::Instance()->UserBoosterData->IsBoosterActivated(BoosterType::KeysRefillTime2x);
}

}  // namespace

Routine KeySystem::Initialise() {
    co_await engine::Until([] { return PlayerLevelsDataTable::Instance()->IsLoaded; });
    is_boosted_ = IsBoosted();
    StartCountdown();
    IsInitialised = true;
}

// Tells the server when the booster has started or run out.
void KeySystem::Update() {
    if (!IsInitialised || IsBoosted() == is_boosted_) return;
    is_boosted_ = !is_boosted_;
    Dispatcher::Send(MKeyRefill2xBooster::CMsg{.UserID = OrvaneAccounts::UserID(), .IsBoosterActivated = is_boosted_});
}

// ---- The countdown ----

int KeySystem::KeyRechargeRate() const {
    return UtilityMethods::GetKeyRechargeRate(*DataLayer::Instance()->UserGameData, is_boosted_);
}

// Counts from the last recharge. If the next one is overdue, a full wait begins; at its end, the server credits all
// that is due.
void KeySystem::StartCountdown() {
    const double remaining = double(Keys().lkrt) - TimerManager::GetTime() + KeyRechargeRate();
    TimerManager::ClearTimer(KeyRechargeTimerHandle);
    KeyRechargeTimerHandle =
        TimerManager::AddTimer(remaining < 0 ? KeyRechargeRate() : remaining, 1, this, &KeySystem::RechargeKeys);
}

void KeySystem::RechargeKeys() {
    Dispatcher::Send(MKeyRecharge::CMsg{.UserID = OrvaneAccounts::UserID(),
                                        .LastRechargeTime = std::int64_t(TimerManager::GetTime())});
}

double KeySystem::GetTimeUntilKeysFull() const {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const auto* level = PlayerLevelsDataTable::Instance()->Nearest(user.lvl);
    const int missing = Global::GConfig->KeyCapacity.GetValue(user) - Keys().keys;
    if (missing <= 0 || !level || level->KeyRechargeAmount == 0) return 0;
    const double times = std::ceil(double(missing) / level->KeyRechargeAmount);
    return GetKeyRechargeTimeRemaining() + KeyRechargeRate() * (times - 1);
}

// ---- Replies and pushes from the server ----

// RechargeOK is false if the request came too early.
Routine KeySystem::Handle(MKeyRecharge::SMsg reply) {
    if (reply.RechargeOK) {
        const int gained = reply.Keys - Keys().keys;
        Keys().lkrt = reply.LastRechargeTime;
        Keys().keys = reply.Keys;
        if (gained > 0)
            AnalyticsSystem::TrackItemChanged({.RewardType = ZXObjectType::Key,
                                               .Quantity = gained,
                                               .TrackingSource = RewardSourceType::KeyRegenerate});
    }
    StartCountdown();
    co_return;
}

Routine KeySystem::Handle(MKeyRefill2xBooster::SMsg reply) {
    Keys().lkrt = reply.LastRechargeTime;
    StartCountdown();
    co_return;
}

// The player had all the keys they can hold, and has just spent one: recharging starts now.
Routine KeySystem::Handle(MKeyRefreshReset::SMsg push) {
    Keys().lkrt = push.LastRechargeTime;
    StartCountdown();
    co_return;
}

}  // namespace game
