/*
 * Keeps the key display up to date, and touches its texts only when something has changed. Now()
 * gathers the current state, Update() compares it with the last one drawn, and Show() writes it to
 * the parts. A tap takes a fresh state from Now() to choose the tooltip.
 */
#include "rewards/key_counter.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/text/string_util.h"
#include "data/layer/data_layer.h"
#include "data/layer/key_system.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "engine/base/number.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(KeyCounter)

using engine::TimeSpan;

namespace {

constexpr engine::Color kUsual{1, 0.81960785f, 0.2784314f}, kBoosted{0.20392157f, 1, 0.5882353f};

}  // namespace

KeyCounter::Shown KeyCounter::Now() const {
    const DataLayer& records = *DataLayer::Instance();
    Shown now = {.keys = records.UserKeyData->keys,
                 .capacity = Global::GConfig->KeyCapacity.GetValue(*records.UserGameData),
                 .endless = records.UserBoosterData->IsBoosterActivated(BoosterType::EndlessKeys),
                 .boosted = records.UserBoosterData->IsBoosterActivated(BoosterType::KeysRefillTime2x)};
    // Rounds up, so 0.2 seconds left count as 1. With 5 or 7 keys of 5, seconds stays at -1, which
    // hides the timer in Show().
    if (now.keys < now.capacity) now.seconds = engine::CeilToInt(KeySystem::Instance()->GetKeyRechargeTimeRemaining());
    return now;
}

void KeyCounter::Update() {
    // Now() uses these objects without checking them, so nothing is drawn until they exist.
    if (DataLayer::IsNull() || !DataLayer::Instance()->UserKeyData || KeySystem::IsNull()) return;
    const Shown now = Now();
    // Time counts in whole seconds, so frames within the same second usually end here. As shown_
    // starts with -1 keys, a first state with 0 or more keys is drawn.
    if (now == shown_) return;
    shown_ = now;
    Show(now);
}

void KeyCounter::Show(const Shown& now) {
    if (KeyCount) {
        KeyCount->GetObject()->SetActive(!now.endless);
        KeyCount->SetContent(StringUtil::BuildStringFormat("{0}/{1}", now.keys, now.capacity));
    }
    if (InfiniteKey) InfiniteKey->SetActive(now.endless);
    if (!RechargeTimer) return;
    RechargeTimer->GetObject()->SetActive(now.seconds >= 0);
    RechargeTimer->SetColor(now.boosted ? kBoosted : kUsual);
    RechargeTimer->SetContent(UtilityMethods::LocaliseTimeSpan(TimeSpan::FromSeconds(now.seconds)));
}

void KeyCounter::TapKeys() {
    const Shown now = Now();
    // There is no time to tell when the keys are full, which includes having more than the
    // capacity, such as 7 of 5.
    if (now.keys >= now.capacity) return ToolTipManager::Instance()->Show("TOOLTIP_KEYS", this);
    const auto until_full = TimeSpan::FromSeconds(KeySystem::Instance()->GetTimeUntilKeysFull());
    ToolTipManager::Instance()->Show(
        Localise("TOOLTIP_KEYS_RECHARGE", UtilityMethods::GetLocalisedTimeString(until_full, 2)), this, {}, false);
}

}  // namespace game
