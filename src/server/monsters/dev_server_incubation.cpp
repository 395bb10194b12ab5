/*
 * Hatches eggs, in incubators or at once, and sells them. An egg is taken from the player when its
 * incubation begins; from then on the incubator holds its PID and its start and end times.
 * Skipping sets the end time to 0, and ending rolls the creature and empties the incubator. The
 * handlers that change something check the request with RefuseIf first, then pass costs and gains
 * to DevServerRewards::ApplyRewards. Hatch rolls from the egg tables, so its callers must wait for
 * UntilEggTablesLoaded before.
 */
#include "server/monsters/dev_server_incubation.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/prices.h"
#include "loot/rollable_managers.h"
#include "navigation/busy.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerIncubation)

namespace {

// Takes the result of one of the WhyNot rules, where empty means that nothing speaks against the
// request. The exception ends the handler, so the code after a call can rely on the rule having
// been met.
void RefuseIf(Objection objection) {
    if (objection) throw Refusal(*objection);
}

// Returns null for an unknown id. The handlers pass that on to their WhyNot rule, so the rule must
// be called before the pointer is used. The record owns the incubator: keep it loaded as long as
// the pointer is in use.
PlayerIncubatorData* Find(const Stored<PlayerIncubatorData>& incubators, int id) {
    const auto found =
        std::ranges::find_if(incubators.DataList, [id](const auto& incubator) { return incubator->ID == id; });
    return found == incubators.DataList.end() ? nullptr : found->get();
}

// Turns a cost into a reward with the opposite sign: a quantity of 1 egg becomes -1, which takes
// the egg. A negative quantity therefore becomes a gain, which the sale of eggs uses.
RewardData Price(int type, int quantity, unsigned pid = 0) {
    return {.RewardType = type,
            .Quantity = -quantity,
            .ObjectId = pid,
            .TrackingSource = RewardSourceType::MonsterIncubate};
}

engine::Async<void> UntilEggTablesLoaded() {
    co_await engine::Until([] { return EggHatchingRollableManager::Instance()->IsInitialised; });
}

// Rolls the creature that hatches from the egg. There is exactly one.
RewardData Hatch(unsigned egg, const PlayerRecords& player) {
    // A PID that is unknown or isn't an egg leads to an empty list, and so to the same refusal as
    // a roll without a result.
    const auto* kind = ContentLayer::GetDataObject<ContentSubCurrencyData>(egg);
    const auto rolled = kind && kind->SubCurrencyType == SubCurrencyType::Egg
                            ? kind->eggData.Reward.GetRewards({}, EggHatchingRollableManager::Instance())
                            : std::vector<RewardData>();
    if (rolled.empty()) throw Refusal(ErrorType::InvalidMonsterReward);
    const RewardData& reward = rolled.front();
    // The creature itself is in the metadata, as JSON. It is parsed here to check it and to find
    // its species and grade; the reward is returned with the JSON unchanged.
    const bool is_monster = reward.RewardType == ZXObjectType::Monster && !reward.RewardMetaData.empty();
    const std::shared_ptr<MonsterInitData> monster =
        is_monster ? engine::FromJson<MonsterInitData>(reward.RewardMetaData) : nullptr;
    if (!monster) throw Refusal(ErrorType::IncubateInvalidMonster);
    // A creature without a known species is still given, but not counted. The grade is copied,
    // because `monster` is released when this function returns.
    if (const auto* species = monster->Content())
        player.AfterPush([user = player.UserID(), species, grade = MonsterGrade(*monster->grd)] {
            DevServerRewards::CountMonster(user, *species, grade);
        });
    return reward;
}

}  // namespace

Reply<MBeginIncubation> DevServerIncubation::Serve(MBeginIncubation::CMsg request, PlayerRecords player) {
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    PlayerIncubatorData* incubator = Find(*incubators, request.IncubatorID);
    RefuseIf(UtilityMethods::WhyNotIncubate(incubator, request.EggPID, *purse));

    incubator->EggPID = request.EggPID;
    incubator->StartTime = TimerManager::GetTime();
    // The booster's effect is included once, here; UpdateHatchingTimes adjusts the result if the
    // booster changes later. An egg that starts at 1000 and needs 600 seconds gets the end time
    // 1600.
    incubator->EndTime = incubator->StartTime + UtilityMethods::GetHatchingTime(request.EggPID, *boosters);
    co_return MBeginIncubation::SMsg{
        .IncubatorID = request.IncubatorID,
        .EggPID = request.EggPID,
        .Results = co_await DevServerRewards::ApplyRewards(player, {Price(ZXObjectType::Egg, 1, request.EggPID)}),
        .StartTime = incubator->StartTime,
        .EndTime = incubator->EndTime};
}

Reply<MEndIncubation> DevServerIncubation::Serve(MEndIncubation::CMsg request, PlayerRecords player) {
    co_await UntilEggTablesLoaded();
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    PlayerIncubatorData* incubator = Find(*incubators, request.IncubatorID);
    // From this check until the incubator is empty there is no co_await, so the handler doesn't
    // pause with the egg half hatched.
    RefuseIf(UtilityMethods::WhyNotHatch(incubator));
    // Must come before the incubator is cleared, since it reads the egg's PID. If it refuses, the
    // egg is still in the incubator.
    const RewardData monster = Hatch(incubator->EggPID, player);
    incubator->StartTime = incubator->EndTime = 0;
    incubator->EggPID = 0;

    MEndIncubation::SMsg reply{.IncubatorID = request.IncubatorID};
    reply.Results = co_await DevServerRewards::ApplyRewards(player, {monster});
    // The creature is the only reward passed in, so it is expected at the front of the results.
    reply.NewInitData = reply.Results.front().RewardMetaData;
    co_return reply;
}

// The egg stays in the incubator, ready to be hatched. If it is ready anyway, this costs nothing.
Reply<MSkipIncubation> DevServerIncubation::Serve(MSkipIncubation::CMsg request, PlayerRecords player) {
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto user = co_await player.LoadData<UserData>();
    PlayerIncubatorData* incubator = Find(*incubators, request.IncubatorID);
    RefuseIf(UtilityMethods::WhyNotSkip(incubator, *purse, *user));

    // Stays empty if no time remains; ApplyRewards then has nothing to charge. The time and the
    // price are read before the end time is cleared below.
    std::vector<RewardData> price;
    if (incubator->TimeRemaining() > 0)
        price.push_back(Price(ZXObjectType::HardCurrency, UtilityMethods::GetSkipCost(*incubator, *user)));
    // An end time of 0 makes the egg ready. The PID has to stay, because MEndIncubation needs it
    // to roll the creature.
    incubator->EndTime = 0;
    co_return MSkipIncubation::SMsg{.Results = co_await DevServerRewards::ApplyRewards(player, std::move(price)),
                                    .IncubatorID = request.IncubatorID};
}

// The end time of each egg includes the whole effect of the booster, so nothing needs to happen when that runs out.
engine::Async<void> DevServerIncubation::UpdateHatchingTimes(PlayerRecords player, double helpBefore, double helpNow) {
    // Both amounts of help are needed because the stored end time already includes the help that
    // was expected before. Incubators that aren't in use keep their times.
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    for (const auto& incubator : incubators->DataList)
        if (incubator->InUse())
            incubator->EndTime = UtilityMethods::GetEndTimeAfterBooster(*incubator, helpBefore, helpNow);
}

// Returns when the eggs will be ready, after a booster has begun or ended.
Reply<MIncubationHatchery2xBooster> DevServerIncubation::Serve(MIncubationHatchery2xBooster::CMsg,
                                                               PlayerRecords player) {
    // Only reads the times; UpdateHatchingTimes is what changes them.
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    MIncubationHatchery2xBooster::SMsg reply;
    for (const auto& incubator : incubators->DataList)
        if (incubator->InUse()) reply.Incubators.push_back({incubator->ID, incubator->EndTime});
    co_return reply;
}

Reply<MSellEggs> DevServerIncubation::Serve(MSellEggs::CMsg request, PlayerRecords player) {
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    RefuseIf(UtilityMethods::WhyNotSellEggs(request.EggPID, request.EggCount, *purse));
    // With 3 eggs at 50 coins each, this is 150. Price negates its quantity, so -150 below becomes
    // a gain of 150 coins, while the 3 eggs become -3.
    const int coins = request.EggCount * UtilityMethods::GetEggSellValue(request.EggPID);
    std::vector<RewardData> rewards = {Price(ZXObjectType::Egg, request.EggCount, request.EggPID),
                                       Price(ZXObjectType::SoftCurrency, -coins)};
    // Price has marked both entries as incubation, so the source is replaced for the sale.
    for (RewardData& reward : rewards) reward.TrackingSource = RewardSourceType::SellEgg;
    co_return MSellEggs::SMsg{.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(rewards))};
}

// This is free if a tutorial is running and the client says that the tutorial pays for it.
Reply<MInstantHatching> DevServerIncubation::Serve(MInstantHatching::CMsg request, PlayerRecords player) {
    const bool is_free = request.TutorialSkip && IsTutorialRunning();  // the tutorial may end during the waits below
    co_await UntilEggTablesLoaded();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    const auto user = co_await player.LoadData<UserData>();
    // A free hatching still has to pass the check below, with a cost of 0.
    const int cost = is_free ? 0 : UtilityMethods::GetInstantHatchingCost(request.EggPID, *boosters, *user);
    RefuseIf(UtilityMethods::WhyNotHatchAtOnce(request.EggPID, cost, *purse));

    MInstantHatching::SMsg reply{.EggPID = request.EggPID};
    // The creature must stay last, because the reply takes its data from the last result. Hatch
    // runs before ApplyRewards is called, so if it refuses, neither the gems nor the egg have been
    // taken.
    reply.Results = co_await DevServerRewards::ApplyRewards(
        player, {Price(ZXObjectType::HardCurrency, cost), Price(ZXObjectType::Egg, 1, request.EggPID),
                 Hatch(request.EggPID, player)});
    reply.NewInitData = reply.Results.back().RewardMetaData;
    co_return reply;
}

}  // namespace game
