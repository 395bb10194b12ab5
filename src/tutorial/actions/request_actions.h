#pragma once
// Actions with which a dialogue prepares the screens that it opens next. Some also send a request to the server.

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<give_gachaticket=12>": gives the player a ticket of this type, unless they have one. Only works in a tutorial.
class EnsureGachaTicketAvailableAction final : public StatementActionBase {
public:
    EnsureGachaTicketAvailableAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), TicketType(ActionUtilities::ActionStringToUInt(tag, 0)) {}
    engine::Routine PerformAction() override;

    const unsigned TicketType;
};

// "<reset_gacha_time=12>": makes this hatchery forget when it was last used. Only works in a tutorial.
class ResetGachaTimeAction final : public StatementActionBase {
public:
    ResetGachaTimeAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), GachaPID(ActionUtilities::ActionStringToUInt(tag, 0)) {}
    engine::Routine PerformAction() override;

    const unsigned GachaPID;
};

// What the player chooses at the next "<state=UserSelect>": who they are, which creature goes with them, which house
// they join.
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

// "<queue_hatch_exit_state=Map>": the screen that opens after the next hatching: Map, Hub, Gacha or Incubation.
class QueueHatchExitStateAction final : public StatementActionBase {
public:
    QueueHatchExitStateAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), ExitState(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string ExitState;
};

}  // namespace game
