/*
 * Plays one spin of the daily wheel in a single request. It checks that the player may spin now,
 * rebuilds the wheel from the client's seed, puts the chosen creature on it and draws the place
 * separately. The spin is booked and counted for quests before the prize is given, so the reply
 * carries the new times even if the place holds nothing.
 */
#include "server/events/dev_server_daily_bonus.h"

#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/shop_utilities.h"
#include "loot/rollable_managers.h"
#include "meta/calendars/daily_wheel.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_rewards.h"
#include "server/quests/dev_server_quests.h"

namespace game {

SERVER_CLASS(DevServerDailyBonus)

namespace {

// Draws the place where the wheel stops. This doesn't use the client's seed, so the client can't predict it.
int DrawPlace(size_t places) {
    const auto table = DailySpinRewardsRollableManager::Instance()->GetTable("DailySpinIndex");
    const auto drawn = std::dynamic_pointer_cast<IntegerRollableObject>(table ? table->RollOnce() : nullptr);
    // Falls back to place 0 if the table is missing, the draw isn't an integer or it lies outside
    // the wheel: with 8 places, 7 stays 7, but 8 becomes 0. An empty wheel gives 0 too, so the
    // caller must check for that before indexing.
    return drawn && drawn->Value >= 0 && size_t(drawn->Value) < places ? drawn->Value : 0;
}

}  // namespace

Reply<MDailyBonus> DevServerDailyBonus::Serve(MDailyBonus::CMsg request, PlayerRecords player) {
    co_await TimerManager::ForceUpdateServerTime();
    co_await engine::Until(DailyWheel::IsLoaded);
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto user = co_await player.LoadData<UserData>();
    const DailyBonusCanPlayResult can_play = purse->CanPlayDailyBonus();
    if (can_play == DailyBonusCanPlayResult::False) throw Refusal(ErrorType::DailyBonusTimeSpoof);

    DailyWheel wheel = DailyWheel::Roll(request.Seed, user);
    // The choice must be among the tokens that the seed yields; otherwise the request is refused
    // before anything is booked.
    const auto chosen = std::ranges::find(wheel.Tokens, request.MonsterPID, &RewardData::ObjectId);
    if (chosen == wheel.Tokens.end()) throw Refusal(ErrorType::DailyBonusMonsterVerificationFailed);
    MDailyBonus::SMsg reply{.MonsterExcluded = !wheel.Put(*chosen)};
    reply.PrizeIndex = DrawPlace(wheel.Prizes.size());

    (can_play == DailyBonusCanPlayResult::Ad ? purse->LastDailyBonusAdTime : purse->LastDailyBonusTime) =
        ShopUtilities::GetTimeBlock();
    reply.LastDailyBonusTime = purse->LastDailyBonusTime;
    reply.LastDailyBonusAdTime = purse->LastDailyBonusAdTime;
    co_await DevServerQuests::Count(player, {{request.UserID, StatType::DailySpin, 1}});
    if (wheel.Prizes.empty()) co_return reply;
    const RewardData& prize = wheel.Prizes[size_t(reply.PrizeIndex)];
    if (prize.RewardType != ZXObjectType::Invalid)
        reply.Rewards = co_await DevServerRewards::ApplyRewards(player, {prize});
    for (const RewardData& reward : reply.Rewards)
        if (reward.RewardType == ZXObjectType::Monster)
            for (const auto& monster : GetMonstersOfReward(reward)) reply.MonsterMUID = monster->mid;
    co_return reply;
}

}  // namespace game
