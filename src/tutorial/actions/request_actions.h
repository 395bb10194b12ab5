#pragma once
// What a conversation prepares for the screens that it opens next, where needed with the server's help.

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<give_gachaticket=12>": the player has one of these afterwards.
class EnsureGachaTicketAvailableAction final : public StatementActionBase {
public:
    EnsureGachaTicketAvailableAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), TicketType(ActionUtilities::ActionStringToUInt(tag, 0)) {}
    engine::Routine PerformAction() override;

    const unsigned TicketType;
};

// "<reset_gacha_time=12>": this hatchery hatches as for the first time.
class ResetGachaTimeAction final : public StatementActionBase {
public:
    ResetGachaTimeAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), GachaPID(ActionUtilities::ActionStringToUInt(tag, 0)) {}
    engine::Routine PerformAction() override;

    const unsigned GachaPID;
};

// What the player chooses when "<state=UserSelect>" comes next: who he is, who goes with him, which house he joins.
class QueueGenderSelectAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};
class QueueMonsterSelectAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};
class QueueFactionSelectAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<queue_hatch_exit_state=Map>": where the player goes when the next egg has hatched.
class QueueHatchExitStateAction final : public StatementActionBase {
public:
    QueueHatchExitStateAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), ExitState(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string ExitState;
};

}  // namespace game
