/*
 * Stores the real and the simulated block of a cell and searches from cell to cell for blocks that
 * match. The switch `simulating` decides which of the two OccupyingItem() returns and
 * SetOccupyingItem() writes, so the same searches serve the real board and a simulated move.
 * FindNeighbours() has to run before a search, because straight runs (AddRun) and connected groups
 * (Fill) both move through neighbours_. Whether a tile belongs to the result is decided by the
 * ActiveCollectable of its block.
 */
#include "board/cells/game_board_tile.h"

#include <algorithm>

#include "board/core/drop_game_board.h"
#include "board/match/changing_blocks.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(GameBoardTile)

void GameBoardTile::Initialise(DropGameBoard* gameBoardInstance, DropColumnContainer* parentColumn, int coordinateX,
                               int coordinateY) {
    GameBoard = gameBoardInstance;
    ParentColumn = parentColumn;
    x = coordinateX;
    y = coordinateY;
    Number = gameBoardInstance->NextTileNumber();
    if (!Sprite) Sprite = Get<engine::SpriteRenderer>();
}

void GameBoardTile::SetOccupyingItem(DropBlock* block) {
    if (block) {
        GameBoardTile* before = block->OwningTile();
        // The old tile is only emptied if it still holds this block, as another one may have taken
        // its place. The inner call passes null and so skips this step, which keeps the recursion
        // one level deep.
        if (before && before != this && before->OccupyingItem() == block) before->SetOccupyingItem(nullptr);
    }
    if (simulating) {
        SetSimulatedOccupyingItem(block);
    } else {
        Occupying = block;
        if (block) block->GetObject()->SetParent(GetObject(), engine::Keep::World);
    }
    // Also changes during a simulation, which is why ResetSimulatedBlock() has to point the real
    // block back to its tile.
    if (block) block->SetOwningTile(this);
}

void GameBoardTile::SetSimulatedOccupyingItem(DropBlock* block) {
    Simulated = block;
    if (ShowDebugRendering) ShowThought();
}

void GameBoardTile::ResetSimulatedBlock() {
    if (Occupying) {
        Occupying->SetOwningTile(this);
        Occupying->ResetSimulatedBlock();
        if (Occupying->ActiveCollectable && Occupying->ActiveCollectable->CombatEffectReference)
            Occupying->ActiveCollectable->CombatEffectReference->EffectModifierValueMultiplier = 1;
    }
    SetSimulatedOccupyingItem(Occupying);
}

// An empty tile and types without a case turn white, which also removes the tint of an earlier
// simulated block.
void GameBoardTile::ShowThought() {
    engine::Color colour;  // white
    switch (Simulated ? Simulated->CurrentType() : BlockType::Inactive) {
        case BlockType::Fire:
            colour = {1, 0, 0, 1};
            break;
        case BlockType::Earth:
            colour = {0, 1, 0, 1};
            break;
        case BlockType::Water:
            colour = {0, 0, 1, 1};
            break;
        case BlockType::Light:
        case BlockType::Dark:
            colour = {1, 0, 1, 1};
            break;
        default:
            break;
    }
    SetColour(colour);
}

// ---- Neighbours ----

void GameBoardTile::FindNeighbours() {
    const DropColumnContainer& column = *ParentColumn;
    const DropColumnContainer* east = (*GameBoard)[x + 1];
    const DropColumnContainer* west = (*GameBoard)[x - 1];
    // The order must stay north, east, south, west, because the getters read the entries by index.
    // With 8 TotalRows, the tile at y = 7 still asks for column[8], while one at y = 8 gets no
    // southern neighbour.
    neighbours_ = {column[y - 1], east ? (*east)[y] : nullptr, y < column.TotalRows ? column[y + 1] : nullptr,
                   west ? (*west)[y] : nullptr};
}

// A diagonal takes two steps, first north or south and then sideways, so it is null whenever the
// tile in between is missing.
GameBoardTile* GameBoardTile::GetNorthEastNeighbour() const {
    return GetNorthNeighbour() ? GetNorthNeighbour()->GetEastNeighbour() : nullptr;
}
GameBoardTile* GameBoardTile::GetNorthWestNeighbour() const {
    return GetNorthNeighbour() ? GetNorthNeighbour()->GetWestNeighbour() : nullptr;
}
GameBoardTile* GameBoardTile::GetSouthEastNeighbour() const {
    return GetSouthNeighbour() ? GetSouthNeighbour()->GetEastNeighbour() : nullptr;
}
GameBoardTile* GameBoardTile::GetSouthWestNeighbour() const {
    return GetSouthNeighbour() ? GetSouthNeighbour()->GetWestNeighbour() : nullptr;
}

std::vector<GameBoardTile*> GameBoardTile::GetNeighbours() const {
    std::vector<GameBoardTile*> all = {GetNorthNeighbour(),     GetNorthEastNeighbour(), GetEastNeighbour(),
                                       GetSouthEastNeighbour(), GetSouthNeighbour(),     GetSouthWestNeighbour(),
                                       GetWestNeighbour(),      GetNorthWestNeighbour()};
    // The position in the list therefore doesn't tell the direction. A tile without northern and
    // western neighbours has at most 3 entries: east, south-east and south.
    std::erase(all, nullptr);
    return all;
}

// ---- Matching ----

namespace {

// Returns the type that the neighbours of `block` must match in a search for `type`: a joker (Chromatic) takes the type
// of `block`, and ice that of the block inside.
BlockType Resolve(BlockType type, const DropBlock& block) {
    // The joker has to be resolved before the ice. A search for Chromatic on ice with Fire inside
    // first becomes Ice and then Fire.
    if (type == BlockType::Chromatic) type = block.CurrentType();
    return type == BlockType::Ice ? block.PreviousType : type;
}

// Adds tile after tile in one direction, as long as the next one matches. If `type` is Chromatic (a joker), it becomes
// the type of the first other block.
void AddRun(const GameBoardTile* from, GameBoardTile* (GameBoardTile::*next)() const, BlockType& type,
            GameBoardTile::TileSet& found) {
    while (const DropBlock* block = from->OccupyingItem()) {
        // Runs before the next tile is tested, so a run that ends right after its first element
        // still passes that element back through `type`. From a joker with Fire, Fire, Water
        // beside it, both Fire tiles are added, `type` becomes Fire and Water ends the run. The
        // tile where the run starts isn't added.
        if (type == BlockType::Chromatic) type = block->CurrentType();
        GameBoardTile* tile = (from->*next)();
        if (!tile || !tile->IsElementalMatch(type)) return;
        found.Add(tile);
        from = tile;
    }
}

}  // namespace

bool GameBoardTile::IsElementalMatch(BlockType element) const {
    const DropBlock* block = OccupyingItem();
    return block && block->ActiveCollectable && block->ActiveCollectable->IsElementalMatch(element);
}

bool GameBoardTile::IsNeighbourMatch(BlockType element) const {
    const DropBlock* block = OccupyingItem();
    return block && block->ActiveCollectable && block->ActiveCollectable->IsNeighbourMatch(element);
}

// The test has a direction: the block on this tile is asked whether it matches the colour of the
// other one, not the reverse.
bool GameBoardTile::TileMatch(const GameBoardTile* tile) const {
    const DropBlock* block = tile ? tile->OccupyingItem() : nullptr;
    return block && IsElementalMatch(block->GetColour());
}

void GameBoardTile::CheckHorizonatlMatches(TileSet& collectionCandidates) const {
    const DropBlock* block = OccupyingItem();
    if (!block) return;
    BlockType type = block->CurrentType() == BlockType::Ice ? block->PreviousType : block->CurrentType();
    // The length test that follows counts the whole set, including tiles that were in it on entry.
    // With a MatchLength of 3, three tiles in the set after this call mean that the east isn't
    // searched.
    AddRun(this, &GameBoardTile::GetWestNeighbour, type, collectionCandidates);
    // A joker that has matched an element in the west only matches the same element in the east. If the run in the west
    // is already long enough, DropGameBoard::WidenCandidates adds the matching blocks in the east.
    if (int(collectionCandidates.size()) < GameBoard->MatchLength)
        AddRun(this, &GameBoardTile::GetEastNeighbour, type, collectionCandidates);
}

void GameBoardTile::CheckVerticalMatches(TileSet& collectionCandidates) const {
    const DropBlock* block = OccupyingItem();
    if (!block) return;
    BlockType type = block->CurrentType();
    AddRun(this, &GameBoardTile::GetSouthNeighbour, type, collectionCandidates);
}

void GameBoardTile::GetMatchingNeighbours(TileSet& collectionCandidates, bool exactMatch,
                                          const std::vector<GameBoardTile*>* ignoreList) const {
    if (const DropBlock* block = OccupyingItem())
        Fill(block->CurrentType(), collectionCandidates, exactMatch, ignoreList);
}

// The block on this tile isn't compared with `type`, but there has to be one, or nothing is added.
void GameBoardTile::GetMatchingNeighbours(BlockType type, TileSet& collectionCandidates, bool exactMatch,
                                          const std::vector<GameBoardTile*>* ignoreList) const {
    Fill(type, collectionCandidates, exactMatch, ignoreList);
}

void GameBoardTile::Fill(BlockType type, TileSet& found, bool exactMatch,
                         const std::vector<GameBoardTile*>* ignoreList) const {
    const DropBlock* block = OccupyingItem();
    // Rocks and currency can be part of a group, but the search doesn't continue from them.
    if (!block || block->CurrentType() == BlockType::Rock || block->IsCurrency()) return;
    // `type` is passed by value, so each branch settles a joker for itself. A group that starts at
    // a joker can hold Fire in the north and Water in the east.
    type = Resolve(type, *block);
    for (GameBoardTile* tile : neighbours_) {
        // The result also marks the visited tiles. Without this test, two matching neighbours
        // would call each other forever. Tiles that the caller put in beforehand are not searched
        // from either.
        if (!tile || found.Contains(tile)) continue;
        // An ignored tile also blocks the way: what lies behind it is only found by another route.
        if (ignoreList && std::ranges::count(*ignoreList, tile)) continue;
        if (!(exactMatch ? tile->IsElementalMatch(type) : tile->IsNeighbourMatch(type))) continue;
        // Has to come before the recursive call, which would otherwise find this tile again.
        found.Add(tile);
        tile->Fill(type, found, exactMatch, ignoreList);
    }
}

// ---- Looks ----

void GameBoardTile::SetHintEnabled(bool enabled) {
    if (HintObject) HintObject->SetActive(enabled);
}

void GameBoardTile::SetColour(engine::Color colour) {
    if (Sprite) Sprite->SetColor(colour);
}

float GameBoardTile::GetHeight() const {
    return Sprite ? Sprite->Size().y : 1;
}

}  // namespace game
