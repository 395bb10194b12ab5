// Things that the player can use on the board: all blocks of a weaker element turn into his own, the board is cleared,
// or he gets a new one.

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

// Taps wait from here on. Whatever moves already comes to rest first.
engine::Routine DropCollectionSystem::TakeBoard(bool returnsHeld) {
    ClearHints();
    ++things_to_come_;
    while (!IsAtRest() || GameBoardInstance->IsInConsumable()) co_await engine::NextFrame();
    --things_to_come_;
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
    const bool is_any =
        std::ranges::any_of(GameBoardInstance->ItemsOf(weaker), [](auto* block) { return block->Y() > 0; });
    return is_any ? std::optional(std::pair(weaker, own)) : std::nullopt;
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

// The new board is always full: the number of blocks that the effect names doesn't count.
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
