#pragma once
// A battle as a queue of steps that run one after the other. No battle of the game uses it.

#include <deque>
#include <functional>
#include <memory>
#include <optional>

#include "combat/team/friendling_option_data.h"
#include "core/base/singleton.h"

namespace game {

struct BattleTableEntry;

struct BattleTeam {
    std::shared_ptr<void> CombatantRoot;
};

class BattleFlow {
public:
    std::shared_ptr<BattleTeam> TeamRoot;
    BattleTeam* TypedTeam() const { return TeamRoot.get(); }
    engine::Async<void> AsyncRunFlow() { return engine::CompletedAsync(); }
};

class BattleSystem final : public MonoSingleton<BattleSystem> {
public:
    std::shared_ptr<BattleFlow> Flow;
    BattleFlow* TypedFlow() const { return Flow.get(); }
    std::deque<std::function<engine::Async<void>()>> ScheduledTasks;

    // Completes when no step is left.
    engine::Async<void> Initialise(std::shared_ptr<BattleTableEntry> battleData,
                                   std::optional<FriendlingOptionData> friendling);
    engine::Async<void> AttackAsync();  // followed by DoTAsync
    engine::Async<void> DoTAsync();     // lasting damage; the last step

    DESCRIBE(BattleSystem)
};

}  // namespace game
