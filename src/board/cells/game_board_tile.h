#pragma once
// A cell of the board. It knows the block that lies on it, and, while moves are simulated, the block that would lie
// there (see board/core/simulation.h).

#include <array>
#include <vector>

#include "board/core/numbered_set.h"
#include "board/core/simulation.h"
#include "content/types/vocabulary.h"
#include "engine/core/object.h"
#include "engine/view/renderer.h"

namespace game {

class DropBlock;
class DropColumnContainer;
class DropGameBoard;
class SpawnPreviewItem;

class GameBoardTile : public engine::Component {
public:
    using TileSet = NumberedSet<GameBoardTile>;

    int Number = 0;    // unique on its board; see NumberedSet
    int x = 0, y = 0;  // x counts from the west, y from the north, where the danger zone is
    bool isPlayableRow = false, isTranitionRow = false;
    bool isSpawnPreview = false;                  // a PreviewTile, which shows blocks that aren't on the board yet
    DropColumnContainer* ParentColumn = nullptr;  // column and board outlive the tile
    DropGameBoard* GameBoard = nullptr;
    engine::Ref<engine::SpriteRenderer> Sprite, GlowRenderer;
    engine::Ref<engine::Object> HintObject;
    bool ShowDebugRendering = false;  // tints the tile by its simulated block

    virtual void Initialise(DropGameBoard* gameBoardInstance, DropColumnContainer* parentColumn, int coordinateX,
                            int coordinateY);

    DropBlock* OccupyingItem() const { return simulating ? Simulated : Occupying; }
    void SetOccupyingItem(DropBlock* block);  // also removes the block from its previous tile
    DropBlock* SimulatedOccupyingItem() const { return Simulated; }
    void SetSimulatedOccupyingItem(DropBlock* block);  // leaves the block's OwningTile() unchanged
    void ResetSimulatedBlock();                        // restores the real block, with an effect multiplier of 1

    // ---- Neighbours; null beyond the edge ----
    GameBoardTile* GetNorthNeighbour() const { return neighbours_[0]; }
    GameBoardTile* GetEastNeighbour() const { return neighbours_[1]; }
    GameBoardTile* GetSouthNeighbour() const { return neighbours_[2]; }
    GameBoardTile* GetWestNeighbour() const { return neighbours_[3]; }
    GameBoardTile* GetNorthEastNeighbour() const;
    GameBoardTile* GetNorthWestNeighbour() const;
    GameBoardTile* GetSouthEastNeighbour() const;
    GameBoardTile* GetSouthWestNeighbour() const;
    std::vector<GameBoardTile*> GetNeighbours() const;  // clockwise from the north
    void FindNeighbours();                              // needs all columns of the board

    // ---- Matching; an empty tile matches nothing ----
    bool IsElementalMatch(BlockType element) const;
    bool IsNeighbourMatch(BlockType element) const;
    bool TileMatch(const GameBoardTile* tile) const;
    // Add the straight runs of matching tiles that begin beside this tile. The first looks west, and east if fewer
    // than MatchLength tiles match in the west. The second only looks south.
    void CheckHorizonatlMatches(TileSet& collectionCandidates) const;
    void CheckVerticalMatches(TileSet& collectionCandidates) const;
    // Add the connected tiles that match, but none if this tile has a rock or currency. This tile is only among them if
    // a neighbour's search leads back to it.
    void GetMatchingNeighbours(TileSet& collectionCandidates, bool exactMatch,
                               const std::vector<GameBoardTile*>* ignoreList = nullptr) const;
    void GetMatchingNeighbours(BlockType type, TileSet& collectionCandidates, bool exactMatch,
                               const std::vector<GameBoardTile*>* ignoreList = nullptr) const;

    void SetHintEnabled(bool enabled);
    void SetColour(engine::Color colour);
    float GetHeight() const;  // in the board's units; 1 without a picture

protected:
    DropBlock* Occupying = nullptr;  // blocks live as long as their board
    DropBlock* Simulated = nullptr;

private:
    // In the order in which groups are searched: north, east, south, west.
    std::array<GameBoardTile*, 4> neighbours_{};
    void Fill(BlockType type, TileSet& found, bool exactMatch, const std::vector<GameBoardTile*>* ignoreList) const;
    void ShowThought();

    DESCRIBE(GameBoardTile, base(Component),
             fields(isPlayableRow, isTranitionRow, Sprite, HintObject, ShowDebugRendering), optional(GlowRenderer))
};

// The cell below a column, which previews the next blocks.
class PreviewTile : public GameBoardTile {
public:
    PreviewTile() { isSpawnPreview = true; }
    float PreviewHeightScale = 0.2f, PreviewWidthScale = 0.9f;  // size of one preview, relative to the tile
    engine::Ref<engine::Object> PreviewRoot;
    engine::Ref<SpawnPreviewItem> PreviewTemplate;
    std::vector<engine::Ref<engine::Object>> ActivePreviews;
    engine::Ref<engine::SpriteRenderer> Renderer;  // the picture of the tile itself

    void Initialise(DropGameBoard* gameBoardInstance, DropColumnContainer* parentColumn, int coordinateX,
                    int coordinateY) override;
    virtual void SetPreviewColours(const std::vector<DropBlock*>& pendingItems, bool reverseOrder);
    virtual void ClearPreview();

    DESCRIBE(PreviewTile, base(GameBoardTile),
             fields(PreviewHeightScale, PreviewWidthScale, PreviewRoot, PreviewTemplate))
};

}  // namespace game
