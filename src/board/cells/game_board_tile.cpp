#include "board/cells/game_board_tile.h"

#include "board/core/drop_column_container.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(PreviewTile)

void GameBoardTile::Initialise(DropGameBoard* gameBoardInstance, DropColumnContainer* parentColumn, int coordinateX,
                               int coordinateY) {
    NOT_BUILT("battles");
}

void GameBoardTile::SetOccupyingItem(DropBlock* block) {
    NOT_BUILT("battles");
}

void GameBoardTile::SetSimulatedOccupyingItem(DropBlock* block) {
    NOT_BUILT("battles");
}

void GameBoardTile::ResetSimulatedBlock() {
    NOT_BUILT("battles");
}

GameBoardTile* GameBoardTile::GetNorthNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetSouthNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetEastNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetWestNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetNorthEastNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetNorthWestNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetSouthEastNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* GameBoardTile::GetSouthWestNeighbour() const {
    NOT_BUILT("battles");
    return {};
}

std::vector<GameBoardTile*> GameBoardTile::GetNeighbours() const {
    NOT_BUILT("battles");
    return {};
}

bool GameBoardTile::IsElementalMatch(BlockType element) const {
    NOT_BUILT("battles");
    return {};
}

bool GameBoardTile::IsNeighbourMatch(BlockType element) const {
    NOT_BUILT("battles");
    return {};
}

bool GameBoardTile::TileMatch(const GameBoardTile* tile) const {
    NOT_BUILT("battles");
    return {};
}

void GameBoardTile::CheckHorizonatlMatches(TileSet& collectionCandidates) const {
    NOT_BUILT("battles");
}

void GameBoardTile::CheckVerticalMatches(TileSet& collectionCandidates) const {
    NOT_BUILT("battles");
}

void GameBoardTile::GetMatchingNeighbours(TileSet& collectionCandidates, bool exactMatch,
                                          const std::vector<GameBoardTile*>* ignoreList) const {
    NOT_BUILT("battles");
}

void GameBoardTile::GetMatchingNeighbours(BlockType type, TileSet& collectionCandidates, bool exactMatch,
                                          const std::vector<GameBoardTile*>* ignoreList) const {
    NOT_BUILT("battles");
}

void GameBoardTile::SetHintEnabled(bool enabled) {
    NOT_BUILT("battles");
}

void GameBoardTile::SetColour(engine::Color colour) {
    NOT_BUILT("battles");
}

float GameBoardTile::GetHeight() const {
    NOT_BUILT("battles");
    return {};
}

void GameBoardTile::OnDestroy() {
    NOT_BUILT("battles");
}

void PreviewTile::SetPreviewColours(const std::vector<DropBlock*>& pendingItems, bool reverseOrder) {
    NOT_BUILT("battles");
}

void PreviewTile::ClearPreview() {
    NOT_BUILT("battles");
}

}  // namespace game
