/*
 * Collects from one generator: it finds the player's generator and its content, checks that it has
 * finished, rolls its table, applies the rewards and sets the next end time. The server time is
 * updated first, since both the check and the new end time depend on it. A request that comes too
 * early changes nothing and gets the stored end time back.
 */
#include "server/generators/dev_server_generators.h"

#include <algorithm>

#include "content/catalogue/items.h"
#include "data/records/player_generator_data.h"
#include "data/rules/lookup.h"
#include "data/rules/loot_rewards.h"
#include "loot/rollable_managers.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerGenerators)

Reply<MGeneratorCollect> DevServerGenerators::Serve(MGeneratorCollect::CMsg request, PlayerRecords player) {
    co_await TimerManager::ForceUpdateServerTime();
    co_await engine::Until([] { return GeneratorRollableManager::Instance()->IsInitialised; });

    const auto generators = co_await player.LoadData<PlayerGeneratorData>();
    const auto own = std::ranges::find_if(generators->DataList,
                                          [&](const auto& generator) { return *generator->PID == request.GenPID; });
    const auto* kind = ContentLayer::GetDataObject<ContentGeneratorData>(request.GenPID);
    if (own == generators->DataList.end() || !kind) throw Refusal(ErrorType::GeneratorInvalidGenerator);
    PlayerGeneratorData& generator = **own;
    MGeneratorCollect::SMsg reply{.NextGeneratorCollectionTime = generator.EndTime, .GenPID = request.GenPID};
    if (!generator.Finished()) co_return reply;  // the device's clock was ahead

    // With AdSkipped the player gets no rewards, but the generator still restarts below.
    if (!request.AdSkipped) {
        const auto table = GeneratorRollableManager::Instance()->GetTable(kind->RollTableName);
        auto rolled = UtilityMethods::GetRewardsFromRollableTable(
            table.get(), {.rewardSource = RewardSourceType::ResourceGenerator});
        reply.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(rolled.Rewards));
    }
    // Counts from now, not from the old end time. If it was due at 1000, takes 600 seconds and is
    // collected at 1500, it ends at 2100; the 500 seconds of waiting produce nothing.
    generator.EndTime = reply.NextGeneratorCollectionTime = TimerManager::GetTime() + kind->GenerationTimeSec;
    co_return reply;
}

}  // namespace game
