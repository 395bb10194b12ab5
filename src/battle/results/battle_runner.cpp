/*
 * Runs steps from a queue in order; a step may append more while it runs. Here AttackAsync appends
 * DoTAsync, so the loop ends after two steps.
 */
#include "battle/results/battle_runner.h"

namespace game {

SYSTEM(BattleSystem)

engine::Async<void> BattleSystem::Initialise(std::shared_ptr<BattleTableEntry>, std::optional<FriendlingOptionData>) {
    // Checked after each step, since this object may be gone by then.
    const engine::Ref<BattleSystem> self = this;
    ScheduledTasks.emplace_back([this] { return AttackAsync(); });
    while (self && !self->ScheduledTasks.empty()) {
        const auto step = std::move(self->ScheduledTasks.front());
        self->ScheduledTasks.pop_front();
        co_await step();
    }
}

engine::Async<void> BattleSystem::AttackAsync() {
    ScheduledTasks.emplace_back([this] { return DoTAsync(); });
    return engine::CompletedAsync();
}

engine::Async<void> BattleSystem::DoTAsync() {
    return engine::CompletedAsync();
}

}  // namespace game
