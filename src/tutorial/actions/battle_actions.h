#pragma once
// Actions with which a dialogue starts a battle, helps in it, and leaves it.

#include <string>
#include <vector>

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<battle=0>": starts battle 0 with the player's team, without the battle selection.
class StartBattleAction final : public StatementActionBase {
public:
    StartBattleAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), BattleIndex(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int BattleIndex;
};

// "<leave_battle=Hub>": leaves the results for Map, Hub, Gacha, MonsterCollection or UserSelect. BattleSelect also
// leads to the map.
class LeaveBattleAction final : public StatementActionBase {
public:
    LeaveBattleAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), State(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string State;
};

// Affects creatures of the player's team by an amount: "0.9|0|2" the first and the third creature, "0.9" all of them.
class TeamEffectAction : public StatementActionBase {
public:
    TeamEffectAction(StatementBase* statement, std::string_view tag);

    float Amount = 0.9f;
    std::vector<int> CombatantIndices;
};

// "<mon_fillspecial=1|0>": fills the special of the first creature.
class MonsterSpecialAction final : public TeamEffectAction {
public:
    using TeamEffectAction::TeamEffectAction;
    engine::Routine PerformAction() override;
};

// "<mon_damage=50|0>": 50 points of damage to the first creature.
class MonsterDamageAction final : public TeamEffectAction {
public:
    using TeamEffectAction::TeamEffectAction;
    engine::Routine PerformAction() override;
};

// "<protag_special>": fills the special of the Keeper.
class ProtagonistSpecialAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<tag=1>": after the next turn of the enemy, switches to the second creature.
class MonsterTagAction final : public StatementActionBase {
public:
    MonsterTagAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), MonsterIndex(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int MonsterIndex;
};

// "<show_element_guide>": in a battle of the story, shows which element beats which.
class ShowElementGuideAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<hidetabs>": hides the teammates on both sides.
class HideTabsAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
