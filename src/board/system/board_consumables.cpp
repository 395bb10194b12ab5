// Consumables that act on the board. They clear it, replace all its blocks, or turn the blocks of one element into
// blocks of the creature's own element.

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "content/util/extension_methods.h"
#include "data/rules/battle_rules.h"
#include "engine/scene/reference.h"

namespace game {

void DropCollectionSystem::ConsumableSwapElements() {
    Start(RunConsumableSwapElements());
}
void DropCollectionSystem::ConsumableBoardClear() {
    Start(RunConsumableBoardClear());
}
void DropCollectionSystem::ConsumableNewBoard(int numNewBlocks) {
    Start(RunConsumableNewBoard(numNewBlocks));
}

// Waits until nothing moves on the board, and then reserves it for a consumable, so that taps wait. `returnsHeld`: also
// returns the blocks that the player holds to their columns.
engine::Routine DropCollectionSystem::TakeBoard(bool returnsHeld) {
    ClearHints();
    ++waiting_consumables_;
    while (!IsAtRest() || GameBoardInstance->IsInConsumable()) co_await engine::NextFrame();
    --waiting_consumables_;
    GameBoardInstance->ConsumableActors.push_back(this);
    DropController* controller = Controller();
    if (!returnsHeld || !controller || !controller->HasStartedMove()) co_return;
    controller->CancelMove();
    while (controller->CancelRoutine) co_await engine::NextFrame();
}

std::optional<std::pair<BlockType, BlockType>> DropCollectionSystem::ElementsToSwap() const {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const TeamBase* team = flow ? flow->CurrentTeam() : nullptr;
    const CombatantBase* front = team && team == flow->LeftTeam ? team->NextInFront() : nullptr;
    if (!front) return {};
    const ElementType element = front->CombatantElement;
    const BlockType own = UtilityMethods::GetBlockTypeFromElement(element);
    const BlockType weaker = UtilityMethods::GetBlockTypeFromElement(ExtensionMethods::GetWeakerElement(element));
    if (own == BlockType::Inactive || weaker == BlockType::Inactive) return {};
    const bool has_blocks =
        std::ranges::any_of(GameBoardInstance->ItemsOf(weaker), [](auto* block) { return block->Y() > 0; });
    return has_blocks ? std::optional(std::pair(weaker, own)) : std::nullopt;
}

engine::Routine DropCollectionSystem::RunConsumableSwapElements() {
    const engine::Ref<DropGameBoard> board = GameBoardInstance;
    ClearHints();
    const auto elements = ElementsToSwap();
    if (!elements) co_return;

    co_await TakeBoard(false);
    board->SwitchItemElements(elements->first, elements->second, false, false);
    PlayBattleSound(SoundEvent::ElementSwap);
    while (board->AnyBlocksSwitchingColour()) co_await engine::NextFrame();
    std::erase(board->ConsumableActors, this);
}

engine::Routine DropCollectionSystem::RunConsumableBoardClear() {
    co_await TakeBoard(true);
    PlayBattleSound(SoundEvent::BoardClear);
    co_await GameBoardInstance->ForceClearBoard();
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->ProtagonistSpecial();
    co_await FillBoard();
}

// Ignores the number of blocks that the effect names: the usual rules for refills decide.
engine::Routine DropCollectionSystem::RunConsumableNewBoard(int) {
    co_await TakeBoard(true);
    PlayBattleSound(SoundEvent::NewBoard);
    for (DropColumnContainer* column : GameBoardInstance->Columns) column->ForceClearSpawnQueue();
    co_await GameBoardInstance->ForceClearBoard();
    co_await DistributeSpawnedItems();
    for (DropColumnContainer* column : GameBoardInstance->Columns) co_await column->LoadSpawnQueueHidden();
    co_await FillBoard();
}

}  // namespace game
