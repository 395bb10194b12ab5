/*
 * Applies and removes additive modifiers, counting those that still affect the board's factors.
 */
#include "board/cells/block_modifier.h"

namespace game {

void AddingBlockModifier::ApplyModifierInternal(DropCollectionSystem& board) {
    if (!CanAdd()) return;
    if (std::exchange(resets_, Resets(board)) != resets_) times_ = 0;
    ++times_;
    for (float* target : Targets(board)) *target += Value();
}

void AddingBlockModifier::ForceRemoveModifierInternal(DropCollectionSystem& board) {
    // After a reset nothing of this modifier is left to subtract, so removal does nothing.
    if (!CanAdd() || resets_ != Resets(board) || times_ == 0) return;
    --times_;
    for (float* target : Targets(board)) *target -= Value();
}

}  // namespace game
