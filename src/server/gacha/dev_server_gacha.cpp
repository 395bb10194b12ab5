#include "server/gacha/dev_server_gacha.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/stats.h"
#include "loot/rollable_managers.h"
#include "navigation/busy.h"
#include "online/clock/timer_manager.h"
#include "rewards/gacha/gacha_system.h"
#include "server/core/dev_server_rewards.h"
#include "server/quests/dev_server_quests.h"

namespace game {

SERVER_CLASS(DevServerGacha)

namespace {

using Roll = ContentGachaData::GachaRollData;

// Returns the time that is stored for the roll: the start of the day, or the current time if the next free roll would
// otherwise be due immediately.
double PlayTime(bool free) {
    const double day = TimerManager::StartOfDay(), now = TimerManager::GetTime();
    return free && now > day + Global::GConfig->GachaDailyRefreshTime ? now : day;
}

// A single roll in the daily hatchery can be free, or paid for with an ad. Skip means that the player pays the price.
GachaCanPlayResult PaymentFor(const ContentGachaData& gacha, const MGacha::CMsg& request, const UserData& user,
                              const UserCurrencyData& purse) {
    if (gacha.Type != GachaType::Daily || request.IsMulti) return GachaCanPlayResult::Skip;
    const GachaCanPlayResult offered = purse.CanPlayGacha(gacha);
    if (offered == GachaCanPlayResult::Free) return offered;  // also if it has become free during the ad
    const bool can_use_ad = offered == GachaCanPlayResult::Ad && GachaSystem::IsAllowedToWatchAd(&gacha, user, purse);
    if (request.AdWatched && !can_use_ad) throw Refusal(ErrorType::AdWatchSpoof);
    return request.AdWatched ? GachaCanPlayResult::Ad : GachaCanPlayResult::Skip;
}

RewardData PriceOf(const Roll& roll, const UserCurrencyData& purse) {
    const auto& ticket = roll.TicketCost;
    if (purse.GetCurrency(ZXObjectType::NewGachaTicket, ticket.CostType) >= ticket.CostValue)
        return {.RewardType = ZXObjectType::NewGachaTicket, .Quantity = -ticket.CostValue, .ObjectId = ticket.CostType};
    if (purse.HasSufficientCurrency(roll.StandardCost.CostType, roll.StandardCost.CostValue, 0))
        return {.RewardType = roll.StandardCost.CostType, .Quantity = -roll.StandardCost.CostValue};
    throw Refusal(ErrorType::InsufficientCurrency);
}

engine::Async<void> Count(PlayerRecords player, GachaType gacha, unsigned pid) {
    if (gacha == GachaType::Faction) co_return;
    const StatType type = gacha == GachaType::Daily ? StatType::Gacha : StatType::PremiumHatch;
    co_await DevServerQuests::Count(player, {{player.UserID(), type, 1, {Stats::PID(pid)}}});
}

}  // namespace

Reply<MGacha> DevServerGacha::Serve(MGacha::CMsg request, PlayerRecords player) {
    co_await engine::Until([] { return GachaRewardsRollableManager::Instance()->IsInitialised; });
    const auto* gacha = ContentLayer::GetDataObject<ContentGachaData>(request.GachaID);
    if (!gacha) throw Refusal(ErrorType::GachaUnavailable);
    if (gacha->Type == GachaType::Daily && !request.IsMulti) co_await TimerManager::ForceUpdateServerTime();

    const auto user = co_await player.LoadData<UserData>();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const GachaCanPlayResult payment = PaymentFor(*gacha, request, *user, *purse);
    const bool free = payment == GachaCanPlayResult::Free, for_ad = payment == GachaCanPlayResult::Ad;
    // The player was shown that this roll is free. Don't take a price that they haven't agreed to.
    if (request.FreeRoll && !free) throw Refusal(ErrorType::DailyGachaTimeSpoof);
    const Roll& roll = request.IsMulti ? gacha->MultiRoll : gacha->StandardRoll;

    engine::Random chance(request.Seed);
    const std::string source = engine::ToText(gacha->PID);
    std::vector<RewardData> rewards =
        roll.Reward.GetRewards({.rewardSource = RewardSourceType::Gacha, .rewardSourceData = source, .rng = &chance});
    if (rewards.empty()) throw Refusal(ErrorType::GachaUnavailable);  // otherwise the player would pay for nothing
    if (!free && !for_ad) {
        RewardData price = PriceOf(roll, *purse);
        price.TrackingSource = RewardSourceType::Gacha;
        price.TrackingSourceData = source;
        rewards.insert(rewards.begin(), std::move(price));
    }

    MGacha::SMsg reply{.PlayTime = PlayTime(free),
                       .Type = gacha->PID,
                       .Skip = request.Skip,
                       .Reroll = request.Reroll,
                       .RerollMUID = request.RerollMUID,
                       .AdSkip = for_ad,
                       .FreeRoll = free};
    purse->GachaRoll(gacha->PID, std::int64_t(reply.PlayTime), free, for_ad);
    purse->SetDirty();
    reply.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(rewards));
    for (const RewardData& reward : reply.Rewards)
        if (reward.RewardType == ZXObjectType::Monster)
            for (const auto& monster : GetMonstersOfReward(reward)) reply.MonsterMIDs.push_back(monster->mid);
    co_await Count(player, gacha->Type, gacha->PID);
    co_return reply;
}

// Called when the player has seen creatures from the market hatch. Tells Stats about them.
Reply<MConfirmGacha> DevServerGacha::Serve(MConfirmGacha::CMsg request, PlayerRecords player) {
    for (const unsigned pid : request.PIDs) {
        const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid);
        if (!species) continue;
        const MonsterGrade grade = MonsterUpgradeDataTable::Instance()->GetMinimumGradeForRarity(species->Rarity);
        DevServerRewards::CountMonster(request.UserID, *species, grade);
    }
    co_return;
}

// ---- For tutorials, in which the player must be able to hatch something ----

namespace {

// Only lessons may send these requests. Otherwise a modified client could get free rolls.
void CheckTutorial() {
    if (!IsTutorialRunning()) throw Refusal(ErrorType::GachaUnavailable);
}

}  // namespace

Reply<MResetGachaTime> DevServerGacha::Serve(MResetGachaTime::CMsg request, PlayerRecords player) {
    CheckTutorial();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    purse->ResetGachaRoll(request.GachaPID);
    purse->SetDirty();
}

Reply<MEnsureGachaTicketAvailable> DevServerGacha::Serve(MEnsureGachaTicketAvailable::CMsg request,
                                                         PlayerRecords player) {
    CheckTutorial();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (purse->GetCurrency(ZXObjectType::NewGachaTicket, request.TicketType) > 0) co_return;
    co_await DevServerRewards::ApplyReward(player, {.RewardType = ZXObjectType::NewGachaTicket,
                                                    .Quantity = 1,
                                                    .ObjectId = request.TicketType,
                                                    .TrackingSource = RewardSourceType::Gacha,
                                                    .TrackingSourceData = "Tutorial"});
}

}  // namespace game
