#include "board/system/drop_collection_system.h"

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

DropController* DropCollectionSystem::Controller() const {
    return dynamic_cast<DropController*>(InputController.Get());
}

ProceduralAnimPool* DropCollectionSystem::AnimPool() const {
    NOT_BUILT("battles");
    return {};
}

void DropCollectionSystem::IncreaseComboCount(int combo) {
    if (combo > 0 && !DisableCascades) BoardComboCount += combo;
}

engine::Routine DropCollectionSystem::Initialise(int pID, bool ForceInitialise, std::string spawnTableOverride) {
    NOT_BUILT("battles");
    co_return;
}

void DropCollectionSystem::ApplyCollectionConfigTableEntry(const CollectionConfigTableEntry* config,
                                                           const std::string& spawnTableOverride) {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ConfigureContainers(const CollectionConfigTableEntry* config,
                                               const std::string& spawnTableOverride) {
    NOT_BUILT("battles");
}

const CollectionConfigTableEntry* DropCollectionSystem::LoadConfiguration(int pID) {
    NOT_BUILT("battles");
    return {};
}

void DropCollectionSystem::SetCameraScale() {
    NOT_BUILT("battles");
}

void DropCollectionSystem::OnRoundStarted(int roundIndex) {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ForceCollect() {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ReadyPlayerCollect() {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ReadyOpponentCollect(CombatFlowBase* sender, const TeamEventArgs& e) {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ReadyPostOpponentSpawn(CombatFlowBase* sender, const TeamEventArgs& e) {
    NOT_BUILT("battles");
}

void DropCollectionSystem::OnInputComplete(IGameController* sender) {
    NOT_BUILT("battles");
}

engine::Routine DropCollectionSystem::FinishBoardMove() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::CollectionRoutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::OpponentCollectionRoutine() {
    NOT_BUILT("battles");
    co_return;
}

bool DropCollectionSystem::ShouldDoEnemyCollection() const {
    NOT_BUILT("battles");
    return {};
}

bool DropCollectionSystem::PrevenEnemyDefaultCollection() const {
    NOT_BUILT("battles");
    return {};
}

void DropCollectionSystem::EnableUserInteraction() {
    if (InputController) InputController->SetIsEnabled(true);
}

void DropCollectionSystem::DisableUserInteraction() {
    if (InputController) InputController->SetIsEnabled(false);
}

void DropCollectionSystem::HandleCollectionReward(const RewardData& rewardData) {
    NOT_BUILT("battles");
}

engine::Routine DropCollectionSystem::InitialSpawn() {
    NOT_BUILT("battles");
    co_return;
}

std::vector<int> DropCollectionSystem::GetInitialSpawnRowCounts() const {
    NOT_BUILT("battles");
    return {};
}

engine::Routine DropCollectionSystem::FillBoard() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::FillContainers() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::DistributeSpawnedItems() {
    NOT_BUILT("battles");
    co_return;
}

void DropCollectionSystem::PreSpawn() {
    NOT_BUILT("battles");
}

std::vector<BlockType> DropCollectionSystem::GetActiveSpawnTypes() const {
    NOT_BUILT("battles");
    return {};
}

std::vector<BlockType> DropCollectionSystem::GetActiveElements() const {
    NOT_BUILT("battles");
    return {};
}

bool DropCollectionSystem::ToggleAutoPlay() {
    NOT_BUILT("battles");
    return {};
}

engine::Routine DropCollectionSystem::SetAutoPlay(bool autoPlay) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::MakeTagDecision(bool autoPlay) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::MakePvPDecision(bool autoPlay) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropCollectionSystem::AutoPlayRoutine() {
    NOT_BUILT("battles");
    co_return;
}

void DropCollectionSystem::ClearHints() {
    NOT_BUILT("battles");
}

void DropCollectionSystem::BeginTurnTimer() {
    NOT_BUILT("battles");
}

engine::Routine DropCollectionSystem::TurnTimer() {
    NOT_BUILT("battles");
    co_return;
}

void DropCollectionSystem::ConsumableSwapElements() {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ConsumableBoardClear() {
    NOT_BUILT("battles");
}

void DropCollectionSystem::ConsumableNewBoard(int numNewBlocks) {
    NOT_BUILT("battles");
}

void DropCollectionSystem::OnAwake() {
    typed_ = this;
    ICombatModifierRecipient::Register(this);
}

void DropCollectionSystem::OnSingletonDestroy() {
    ICombatModifierRecipient::Remove(this);
    CollectionSystemBase::OnSingletonDestroy();
    GameBoardInstance = nullptr;
    DangerZone = nullptr;
    OpponentCollector = nullptr;
}

}  // namespace game
