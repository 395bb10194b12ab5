/*
 * Lets scripted steps start a battle, act on it while it runs and leave it again. Each
 * PerformAction is a coroutine that usually waits for what it needs and then makes a single call
 * on the running battle. The battle can go away during any wait, so the code looks it up afresh
 * through Fight and ReadyTeam instead of keeping a pointer across a co_await.
 */
#include "tutorial/actions/battle_actions.h"

#include "battle/results/i_post_battle_screen.h"
#include "battle/select/battle_select_view.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/team/player_tag_team.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "engine/base/text.h"
#include "navigation/state_manager.h"
#include "start/user_selection.h"
#include "tutorial/actions/patience.h"

namespace game {

STATEMENT_ACTIONS(StartBattleAction, LeaveBattleAction, MonsterSpecialAction, MonsterDamageAction,
                  ProtagonistSpecialAction, MonsterTagAction, ShowElementGuideAction, HideTabsAction)

namespace {

// The running battle, in the story or in the arena; null if there is none.
CombatSystemBase* Fight() {
    return CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
}

// Serves both as a test and as a getter: it gives null until the battle, its flow and the player's
// team all exist and the team is initialised.
PlayerTagTeam* ReadyTeam() {
    const CombatSystemBase* fight = Fight();
    PlayerTagTeam* team = fight && fight->TypedCombatFlow ? fight->TypedCombatFlow->PlayerTeam.Get() : nullptr;
    return team && team->Initialised ? team : nullptr;
}

}  // namespace

engine::Routine StartBattleAction::PerformAction() {
    // The null test comes first, because the wait may begin before the table exists.
    co_await engine::Until([] { return !ChaptersDataTable::IsNull() && ChaptersDataTable::Instance()->IsLoaded; });
    // An index without an entry starts nothing, and the step simply ends.
    if (BattlesDataTable::Instance()->GetEntry(BattleIndex))
        BattleSelectView::Instance()->QuickBattleSelect(BattleIndex);
}

engine::Routine LeaveBattleAction::PerformAction() {
    struct Way {
        State::Type state, above;  // the screen, and the map or town over which it opens
    };
    const auto mode = UserSelection::Instance()->QueuedSelection;
    // Only used for the way to UserSelect: a faction battle opens it over the hub, an invalid mode
    // over nothing in particular, and any other mode over the map.
    const State::Type choice = mode == UserSelection::Mode::Faction   ? State::Type(State::Hub())
                               : mode == UserSelection::Mode::Invalid ? State::Type()
                                                                      : State::Type(State::Map());
    const std::pair<std::string_view, Way> ways[] = {
        {"MonsterCollection", {State::MonsterCollection(), State::Map()}},
        {"Gacha", {State::Gacha(), State::Map()}},
        {"Map", {State::Map(), {}}},
        {"Hub", {State::Hub(), {}}},
        {"UserSelect", {State::UserSelect(), choice}},
    };
    // Handled apart from the table, since it goes to the map directly and needs no battle or
    // results screen. State is the target's name here, while State:: still means the type, because
    // lookup before :: passes over variables.
    if (State == "BattleSelect") StateManager::ChangeState<State::Map>();
    // A name that is not in the table matches nothing, so the step ends without a change of
    // screen. The same happens when there is no results screen.
    for (const auto& [name, way] : ways)
        if (name == State && Fight() && Fight()->PostBattleScreen)
            co_await Fight()->PostBattleScreen->BackToState(way.state, way.above);
}

// The first part is the amount and the rest are team positions: "50", "0", "2" gives 50 for
// members 0 and 2. An amount that can't be read keeps the default, and unreadable positions are
// skipped. If none remain, all three members are meant. Positions are not checked against the
// team's size here.
TeamEffectAction::TeamEffectAction(StatementBase* statement, std::string_view tag) : StatementActionBase(statement) {
    const std::vector<std::string> parts = ActionUtilities::ActionStringToList(tag);
    for (size_t i = 0; i < parts.size(); ++i) {
        if (i == 0)
            Amount = engine::ParseNumber<float>(parts[0]).value_or(Amount);
        else if (const auto index = engine::ParseNumber<int>(parts[i]))
            CombatantIndices.push_back(*index);
    }
    if (CombatantIndices.empty()) CombatantIndices = {0, 1, 2};
}

engine::Routine MonsterSpecialAction::PerformAction() {
    if (co_await UntilOrWarn([] { return ReadyTeam() != nullptr; }, "a fight"))
        Fight()->ForceSpecialAmount(Amount, CombatantIndices);
}

engine::Routine MonsterDamageAction::PerformAction() {
    if (co_await UntilOrWarn([] { return ReadyTeam() != nullptr; }, "a fight"))
        Fight()->ForceDamageAmount(Amount, CombatantIndices);
}

engine::Routine ProtagonistSpecialAction::PerformAction() {
    // Needs only a battle, not a ready team, unlike the two steps above.
    if (co_await UntilOrWarn([] { return Fight() != nullptr; }, "a fight")) Fight()->ProtagonistSpecial();
}

// Waits for the enemy's turn, then for the player's, and then until the creature can be switched in. These waits have
// no time limit, since the player may think as long as they like. They end early if the player leaves the battle; the
// last one also ends if the creature is defeated.
engine::Routine MonsterTagAction::PerformAction() {
    if (!co_await UntilOrWarn([] { return ReadyTeam() != nullptr; }, "a fight")) co_return;
    // Waiting for turn 1 first matters: if it is already the player's turn, a wait for 0 alone
    // would end at once. The test for a ready team also guards the use of Fight() after it.
    for (const int turn : {1, 0})
        co_await engine::Until([turn] { return !ReadyTeam() || Fight()->TypedCombatFlow->ActiveTeamIndex == turn; });
    // Finds the creature anew on each call, and gives null if the team is gone or the index lies
    // outside it.
    const auto member = [this]() -> CombatantBase* {
        const PlayerTagTeam* team = ReadyTeam();
        const bool is_there = team && MonsterIndex >= 0 && MonsterIndex < int(team->Combatants.size());
        return is_there ? team->Combatants[size_t(MonsterIndex)].Get() : nullptr;
    };
    // A missing tab or button counts as not ready yet, so the wait goes on. Capturing by reference
    // works because member lives in the coroutine's frame, which outlasts the wait.
    co_await engine::Until([&] {
        const CombatantBase* combatant = member();
        return !combatant || combatant->IsKnockedOut() ||
               (combatant->TagTab && combatant->TagTab->Button && combatant->TagTab->Button->IsInteractable());
    });
    if (member()) ReadyTeam()->TagMember(MonsterIndex, false);
}

engine::Routine ShowElementGuideAction::PerformAction() {
    if (Global::BattleMode != BattleModeType::Regular) co_return;
    if (co_await UntilOrWarn([] { return Fight() != nullptr; }, "a fight")) Fight()->ShowElementGuidePopup();
}

engine::Routine HideTabsAction::PerformAction() {
    // Does not wait: if the battle's flow is not there yet, nothing is hidden.
    if (!Fight() || !Fight()->TypedCombatFlow) co_return;
    for (const auto& side : {Fight()->TypedCombatFlow->LeftTeam, Fight()->TypedCombatFlow->RightTeam}) {
        // The cast gives null for an empty side or one that is not a TagTeam, and such a side is
        // passed over.
        const auto* team = dynamic_cast<const TagTeam*>(side.Get());
        if (team && team->TagTabsBottomAnchor) team->TagTabsBottomAnchor->SetActive(false);
    }
}

}  // namespace game
