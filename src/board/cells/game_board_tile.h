#pragma once
// A cell of the board. It knows the block that lies on it, and the one that would lie there after moves that are only
// thought through (see board/core/simulation.h).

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

    int Number = 0;    // on its board; see NumberedSet
    int x = 0, y = 0;  // from the west and from the north, where the danger zone is
    bool isPlayableRow = false, isTranitionRow = false;
    bool isSpawnPreview = false;                  // a PreviewTile: what lies on it isn't on the board yet
    DropColumnContainer* ParentColumn = nullptr;  // these two live longer than the tile
    DropGameBoard* GameBoard = nullptr;
    engine::Ref<engine::SpriteRenderer> Sprite, GlowRenderer;
    engine::Ref<engine::Object> HintObject;
    bool ShowDebugRendering = false;  // tints it by the block that is thought to be there

    virtual void Initialise(DropGameBoard* gameBoardInstance, DropColumnContainer* parentColumn, int coordinateX,
                            int coordinateY);

    // A block leaves the tile where it was before.
    DropBlock* OccupyingItem() const { return simulating ? Simulated : Occupying; }
    void SetOccupyingItem(DropBlock* block);
    DropBlock* SimulatedOccupyingItem() const { return Simulated; }
    void SetSimulatedOccupyingItem(DropBlock* block);  // the block itself hears nothing
    void ResetSimulatedBlock();                        // what is thought to be there is what is there

    // ---- Neighbours; null beyond the edge ----
    GameBoardTile* GetNorthNeighbour() const { return neighbours_[0]; }
    GameBoardTile* GetEastNeighbour() const { return neighbours_[1]; }
    GameBoardTile* GetSouthNeighbour() const { return neighbours_[2]; }
    GameBoardTile* GetWestNeighbour() const { return neighbours_[3]; }
    GameBoardTile* GetNorthEastNeighbour() const;
    GameBoardTile* GetNorthWestNeighbour() const;
    GameBoardTile* GetSouthEastNeighbour() const;
    GameBoardTile* GetSouthWestNeighbour() const;
    std::vector<GameBoardTile*> GetNeighbours() const;  // from the north on, clockwise
    void FindNeighbours();                              // once the board has all its columns

    // ---- What goes together; an empty tile matches nothing ----
    bool IsElementalMatch(BlockType element) const;
    bool IsNeighbourMatch(BlockType element) const;
    bool TileMatch(const GameBoardTile* tile) const;
    // Straight runs from this tile, which itself isn't added.
    void CheckHorizonatlMatches(TileSet& collectionCandidates) const;
    void CheckVerticalMatches(TileSet& collectionCandidates) const;
    // All that is connected with it. Only adds it when the way leads back here.
    void GetMatchingNeighbours(TileSet& collectionCandidates, bool exactMatch,
                               const std::vector<GameBoardTile*>* ignoreList = nullptr) const;
    void GetMatchingNeighbours(BlockType type, TileSet& collectionCandidates, bool exactMatch,
                               const std::vector<GameBoardTile*>* ignoreList = nullptr) const;

    void SetHintEnabled(bool enabled);
    void SetColour(engine::Color colour);
    float GetHeight() const;  // in the board's own units a tile is 1 high

protected:
    DropBlock* Occupying = nullptr;  // blocks live as long as their board
    DropBlock* Simulated = nullptr;

private:
    // In the order in which groups are searched: north, east, south, west.
    std::array<GameBoardTile*, 4> neighbours_{};
    void Fill(BlockType type, TileSet& found, bool exactMatch, const std::vector<GameBoardTile*>* ignoreList) const;
    void ShowThought();

    DESCRIBE(GameBoardTile, base(Component),
             fields(isPlayableRow, isTranitionRow, Sprite, GlowRenderer, HintObject, ShowDebugRendering))
};

// The cell below a column, which shows what comes next.
class PreviewTile : public GameBoardTile {
public:
    PreviewTile() { isSpawnPreview = true; }
    float PreviewHeightScale = 0.2f, PreviewWidthScale = 0.9f;  // of one preview, as part of the tile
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
