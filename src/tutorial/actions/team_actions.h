#pragma once
// What a conversation sets up on the screens of creatures and teams.

#include <cstdint>

#include "monsters/collection/monster_collection_system.h"
#include "tutorial/actions/text_actions.h"

namespace game {

// "<ms=Level|Ascending>": both, or it is the usual order.
class MonsterSortAction final : public StatementActionBase {
public:
    MonsterSortAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    Sorting Sort = Sorting::Rating;
    SortingOrder SortOrder = SortingOrder::Descending;
};

// "<mf=4>": creatures with these bits aren't shown (data/rules/filter_bits.h).
class MonsterFilterAction final : public StatementActionBase {
public:
    MonsterFilterAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Filter(ActionUtilities::ActionStringToULong(tag, 0)) {}
    engine::Routine PerformAction() override;

    const std::uint64_t Filter;
};

// "<wait4teammonsterload>": until the player sees his team.
class WaitForTeamMonsterLoadAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<clear_team>": all teams are empty, but for the player's first creature.
class ClearTeamAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<join=13>": a creature of that kind takes a free place in his team. Nobody has to make room.
class JoinTeamAction final : public StatementActionBase {
public:
    JoinTeamAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Kind(ActionUtilities::ActionStringToUInt(tag, 0)) {}
    engine::Routine PerformAction() override;

    const unsigned Kind;
};

// "<levelup_preset=2>": by how many levels a creature is to grow.
class LevelUpPresetAction final : public StatementActionBase {
public:
    LevelUpPresetAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Increment(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int Increment;
};

// The name of somebody in the team, in the middle of a text.
class TeamMonsterAction final : public TypeTextAction {
public:
    TeamMonsterAction(StatementBase* statement, std::string_view tag, int place, int page)
        : TypeTextAction(statement, place, page), TeamIndex(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int TeamIndex;  // from 1
};

}  // namespace game
