/*
 * Brings a fight into chosen moments by tapping as a player would, and checks whether taps have an
 * effect. Lift() and Drop() make moves in the columns that ColumnsToTap() picks, and most moments
 * are built from them. TapOnce() compares Situation() before and after a tap. Everything works on
 * the one running fight, so the moments only fit if it is the player's move.
 */
#include "fight_moments.h"

#include <sstream>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "copies.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/finger.h"
#include "running.h"

using engine::Object;
using game::CombatSystemBase;
using game::DropCollectionSystem;

namespace trial {
namespace {

constexpr double kSecondsAfterTap = 0.05;  // everything still moves then

void Tap(const std::string& name) {
    if (engine::Finger::Tap(name)) engine::Input::TrustNextPress();
    Pause(kSecondsAfterTap);
}

// Looks for the columns again before each tap, because the last lift has changed the board.
// ColumnsToTap() gives at most two, so more than two blocks, or too few suitable columns, make
// at() throw.
void Lift(int blocks) {
    for (int i = 0; i < blocks; ++i) {
        Tap(ColumnsToTap().at(size_t(i))->Name());
        Pause(0.6);
    }
}

// Ends right after the last tap, with only the short pause in Tap(), so that the caller gets the
// moment in which blocks still fall.
void Drop() {
    Lift(2);
    Tap(ColumnsToTap().at(0)->Name());
}

void WaitForEnemy() {
    Drop();
    Run([] { return CombatSystemBase::Instance()->TypedCombatFlow->CurrentTurn == game::eTurn::Enemy; }, 30);
}

// Expects the first round, which has index 0. In a later one the wait would end at once.
void WinRound() {
    CombatSystemBase::Instance()->OpponentTeam->KillAll();
    Drop();
    Run([] { return CombatSystemBase::Instance()->CurrentRoundIndex > 0; }, 30);
    Pause(1.5);
}

// Returns everything that a tap on the board, or beside it, can change.
std::string Situation() {
    const CombatSystemBase& fight = *CombatSystemBase::Instance();
    const DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    const game::CombatantBase* front = fight.PlayerTeam->CurrentCombatant;
    std::ostringstream all;
    // Pointers are written as addresses, so two results can be compared only within the same
    // process. A block that moves to another place in the list changes the text too.
    all << CountMoves() << front << board.IsMoveAwaited();
    for (const game::DropBlock* block : board.GameBoardInstance->TransitionItems) all << block;
    return all.str();
}

}  // namespace

const std::vector<Moment>& MomentsOfFight() {
    static const std::vector<Moment> all = {
        {"before a move", [] {}},
        {"with a block in hand", [] { Lift(1); }},
        {"with two blocks in hand", [] { Lift(2); }},
        {"while blocks go back", [] { Lift(1), Tap("Cancel"); }},
        {"while a teammate comes in", [] { Tap("LeftTabButton0"); }},
        {"while blocks fall", [] { Drop(); }},
        {"in the enemy's turn", [] { WaitForEnemy(); }},
        {"between two rounds", [] { WinRound(); }},
        {"in the pause", [] { Tap("Pause"), Pause(1); }},
        {"in the guide to the elements", [] { Tap("Guide"), Pause(1); }},
    };
    return all;
}

bool IsPlayersMove() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const game::CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const bool is_awaited = board && !board->AutoPlay && board->IsMoveAwaited();
    // The order matters: the fight's Instance() is asked only after board and flow are known to
    // exist.
    return is_awaited && flow && CombatSystemBase::Instance()->IsLoaded() && flow->HasTurnBegun;
}

bool IsFighting() {
    const CombatSystemBase* fight = CombatSystemBase::Existing();
    return fight && fight->TypedCombatFlow && !fight->TypedCombatFlow->IsOver;
}

int CountMoves() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const game::DropController* hand = board ? board->Controller() : nullptr;
    // A drop counts 3, so that it outweighs two blocks leaving the hand: two held blocks give 2,
    // and after the drop it is 3 * 1 + 0 = 3.
    return hand ? 3 * hand->Drops + hand->BankedItems : 0;
}

std::vector<const Object*> ColumnsToTap() {
    std::vector<const Object*> columns;
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board || !board->GameBoardInstance) return columns;
    for (const game::DropColumnContainer* column : board->GameBoardInstance->Columns)
        if (columns.size() < 2 && column->GetMovableItemCount() > 1 && column->GetAvailableSpaceCount(false) > 2)
            columns.push_back(column->GetObject());
    return columns;
}

std::string TapOnce() {
    std::vector<std::string> places = {"LeftTabButton1", "SpecialButton", "Cancel", "Turn"};
    for (const Object* column : ColumnsToTap()) places.push_back(column->Name());
    std::string faults;
    for (const std::string& place : places)
        faults += Copy([&]() -> std::string {
                      const std::string before = Situation();
                      if (!engine::Finger::Tap(place)) return "";  // it isn't there now
                      engine::Input::TrustNextPress();
                      Pause(3);
                      return Situation() == before ? place + " does nothing\n" : "";
                  }).End();
    return faults;
}

}  // namespace trial
