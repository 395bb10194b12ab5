#pragma once
// Actions with which a dialogue sets up the screens of creatures and teams.

#include <cstdint>

#include "monsters/collection/monster_collection_system.h"
#include "tutorial/actions/text_actions.h"

namespace game {

// "<ms=Level|Ascending>": sets how the collection is sorted. Unless both parts are given, uses the default order.
class MonsterSortAction final : public StatementActionBase {
public:
    MonsterSortAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    Sorting Sort = Sorting::Rating;
    SortingOrder SortOrder = SortingOrder::Descending;
};

// "<mf=4>": from its next opening on, the collection hides creatures with any of these bits (data/rules/filter_bits.h).
class MonsterFilterAction final : public StatementActionBase {
public:
    MonsterFilterAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Filter(ActionUtilities::ActionStringToULong(tag, 0)) {}
    engine::Routine PerformAction() override;

    const std::uint64_t Filter;
};

// "<wait4teammonsterload>": waits until the row with the player's team is set up, if there is one.
class WaitForTeamMonsterLoadAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<clear_team>": empties all teams. Only the player's first creature stays, in the first team.
class ClearTeamAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<join=13>": puts the player's first creature of this species into their team, if there is a free place.
class JoinTeamAction final : public StatementActionBase {
public:
    JoinTeamAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Kind(ActionUtilities::ActionStringToUInt(tag, 0)) {}
    engine::Routine PerformAction() override;

    const unsigned Kind;
};

// "<levelup_preset=2>": sets EnhanceSystem::CurrentProjectedLevelIncrementOverride, which has no effect.
class LevelUpPresetAction final : public StatementActionBase {
public:
    LevelUpPresetAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Increment(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int Increment;
};

// Types the name of a creature in the team, as part of a text.
class TeamMonsterAction final : public TypeTextAction {
public:
    TeamMonsterAction(StatementBase* statement, std::string_view tag, int place, int page)
        : TypeTextAction(statement, place, page), TeamIndex(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int TeamIndex;  // from 1
};

}  // namespace game
