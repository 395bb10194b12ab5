/*
 * Fights for the player's side without a person at the screen. Play() is meant to be called again
 * and again: if the fight waits for the player, it does one thing, such as sending in a creature,
 * using a special or tapping a column. A move takes three taps, so the plan is made while nothing
 * is held and kept in move_ for the calls that follow.
 */
#include "bare_hand.h"

#include <algorithm>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/global.h"
#include "engine/base/random.h"

using game::Hand;

namespace {

constexpr float kPoorMove = 2;  // a thinking player uses a special instead of a move that is worth less than this

}  // namespace

void BareHand::Play() {
    if (hand_ == Hand::Auto) return;
    const game::CombatSystemBase* fight = game::CombatSystemBase::Existing();
    game::TagTeamCombatFlow* flow = fight ? fight->TypedCombatFlow.Get() : nullptr;
    const game::DropCollectionSystem* board = game::DropCollectionSystem::TypedInstance();
    if (!flow || flow->IsOver || !board || !flow->PlayerTeam || !flow->PlayerTeam->CurrentCombatant) return;
    if (flow->PlayerTeam->CurrentCombatant->IsKnockedOut()) {
        // A defeated creature is replaced even if the board is locked, so this comes before the
        // checks of the turn.
        if (!flow->PlayerTeam->IsSwitching()) ReplaceDefeated(*flow->PlayerTeam);
    } else if (board->Controller()->IsEnabled() && flow->WaitForPlayerCollectionProcess && flow->HasTurnBegun &&
               board->IsAtRest() && !board->GameBoardInstance->IsPickingUp() &&
               !board->GameBoardInstance->IsInTransition()) {
        Move(*flow->PlayerTeam, *board);
    }
}

// Falls back to the first creature in the team's order that still stands and isn't about to fall.
// If there is none, nothing happens.
void BareHand::ReplaceDefeated(game::TagTeam& team) {
    game::CombatantBase* next = SendsBestSuited ? game::FindBetterFighter() : nullptr;
    const auto first = std::ranges::find_if(team.Combatants, [](const auto& combatant) {
        return combatant && !combatant->IsKnockedOut() && !combatant->IsGoingKO;
    });
    if (!next && first != team.Combatants.end()) next = first->Get();
    if (next) team.TagMember(next, false);
}

void BareHand::Move(game::TagTeam& team, const game::DropCollectionSystem& board) {
    const int held = board.Controller()->BankedItems;
    if (held == 0) {
        // Clears the last plan, so its columns aren't tapped again if nothing below makes a new
        // one.
        move_ = {};
        if (SendsBestSuited && !has_changed_) {
            if (game::CombatantBase* better = game::FindBetterFighter()) {
                // Allows one voluntary change per turn. The flag is cleared by the third tap or a
                // special.
                has_changed_ = true;
                return team.TagMember(better, false);
            }
        }
        if (hand_ == Hand::Simple) move_ = game::FindFirstMatch();
        if (hand_ == Hand::Thinking) move_ = game::FindBestMove();
        game::CombatSystemBase& fight = *game::CombatSystemBase::Instance();
        // In the arena, only the creatures have specials, not the player's own character.
        const bool has_own_special =
            fight.TypedCombatFlow->ProtagonistSpecialActivated && game::Global::BattleMode != game::BattleModeType::PvP;
        const bool is_ready = has_own_special || team.CurrentCombatant->CanUseSpecial();
        // A thinking hand with a move worth 1.5 uses the special, with one worth 2 it makes the
        // move.
        if (KnowsSpecials && is_ready && (hand_ != Hand::Thinking || move_.worth < kPoorMove)) {
            has_changed_ = false;
            return fight.SpecialActivated();
        }
        // Nothing is held yet, so the next call simply starts over and looks for the hint again.
        if (hand_ == Hand::Hinted && game::IsHintDue()) return;
        if (hand_ == Hand::Hinted) move_ = game::ReadHint();
    }
    const game::DropGameBoard& columns = *board.GameBoardInstance;
    // The number of held items is the index of the tap, and more than two still mean the third
    // column. A negative entry, or a third column that can't receive items, leads to a random one.
    int column = move_.columns[size_t(std::min(held, 2))];
    if (column < 0 || (held == 2 && !columns.Columns[size_t(column)]->CanReceiveItems()))
        column = engine::RandomInt(0, int(columns.Columns.size()));
    if (held == 2) has_changed_ = false;
    game::DropColumnContainer* target = columns.Columns[size_t(column)];
    board.Controller()->OnContainerTapped(target, {target});
}
