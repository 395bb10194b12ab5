#pragma once
// A conversation begins a fight, helps in it, and leads out of it.

#include <string>
#include <vector>

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<battle=0>": with the player's team, without further questions.
class StartBattleAction final : public StatementActionBase {
public:
    StartBattleAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), BattleIndex(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int BattleIndex;
};

// "<leave_battle=Hub>": from the victory to Map, Hub, Gacha, MonsterCollection, UserSelect or BattleSelect.
class LeaveBattleAction final : public StatementActionBase {
public:
    LeaveBattleAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), State(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string State;
};

// What is done to some of the player's team: "0.9|0|2" is so much of it, to the first and the third.
class TeamEffectAction : public StatementActionBase {
public:
    TeamEffectAction(StatementBase* statement, std::string_view tag);

    float Amount = 0.9f;
    std::vector<int> CombatantIndices;
};

// "<mon_fillspecial=1|0>": the special of the first one is ready.
class MonsterSpecialAction final : public TeamEffectAction {
public:
    using TeamEffectAction::TeamEffectAction;
    engine::Routine PerformAction() override;
};

// "<mon_damage=50|0>"
class MonsterDamageAction final : public TeamEffectAction {
public:
    using TeamEffectAction::TeamEffectAction;
    engine::Routine PerformAction() override;
};

// The Keeper's own special is ready.
class ProtagonistSpecialAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<tag=1>": after the next turn of the enemy the second one takes over.
class MonsterTagAction final : public StatementActionBase {
public:
    MonsterTagAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), MonsterIndex(ActionUtilities::ActionStringToInt(tag, 1)) {}
    engine::Routine PerformAction() override;

    const int MonsterIndex;
};

// Which element beats which.
class ShowElementGuideAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// Nobody sees who else could take over.
class HideTabsAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
