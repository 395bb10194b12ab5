/*
 * Sets up a board for a battle and keeps its blocks filed by type. Initialise builds the columns
 * from the configuration, places them, links their tiles and then creates the stock of Inactive
 * blocks. From then on, a type change moves a block between the lists in BoardItems through
 * OnBlockTypeChanged, and RequestInactiveBlock takes its answer from the Inactive list. The
 * remaining methods only affect looks: the blocker, debug rendering and a spinning board.
 */
#include "board/core/drop_game_board.h"

#include <cmath>

#include "board/fx/board_damage_numbers.h"
#include "board/fx/elemental_data_table.h"
#include "board/fx/pattern_highlights.h"
#include "board/fx/procedural_anim_pool.h"
#include "board/match/cascade_multiplier_fx.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/flying_numbers.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/types/sound_event.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(DropGameBoard)

namespace {

// Returns the column's value, or logs an error and returns `fallback` if the list is too short.
int ForColumn(const std::vector<int>& values, int column, int fallback, const char* name) {
    // A negative column turns into a huge size_t, so it also ends up at the fallback.
    if (size_t(column) < values.size()) return values[size_t(column)];
    engine::Log(engine::LogLevel::Error, "Board",
                std::string("The board has no ") + name + " for column " + std::to_string(column + 1));
    return fallback;
}

}  // namespace

DropGameBoard::DropGameBoard()
    : CascadeSounds{SoundEvent::CascadeX1, SoundEvent::CascadeX2, SoundEvent::CascadeX3, SoundEvent::CascadeX4,
                    SoundEvent::CascadeX5} {}

// Keeps the pointer to the configuration, so the entry must outlive its use by the board. Null is
// logged and leaves the board as it was. Columns are appended to the list, so it must be empty at
// the start.
engine::Routine DropGameBoard::Initialise(const DropCollectionConfigTableEntry* collectionConfig) {
    if (!collectionConfig) {
        engine::Log(engine::LogLevel::Error, "Board", "The board can't be created without a configuration");
        co_return;
    }
    CollectionConfig = collectionConfig;
    ColumnCount = collectionConfig->ColumnCount;
    ColumnObstacleLimits = collectionConfig->ObstacleLimits;
    CombatEffectSum = BoostSum = 0;

    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    int pool_size = 0;  // one block for each playable tile
    for (int i = 0; i < ColumnCount; ++i) {
        DropColumnContainer* column = ColumnTemplate
                                          ? engine::Copy(ColumnTemplate, GetObject())
                                          : engine::Object::Create("Column", GetObject())->Add<DropColumnContainer>();
        column->GetObject()->SetName("Column" + std::to_string(i + 1));
        Columns.push_back(column);
        // The clamp keeps the number of playable rows from going negative: with 8 rows, a depth of
        // 10 becomes 8 and leaves 0. With a depth of 2, the column gets 6 playable rows and adds 6
        // blocks to the pool.
        const int depth = std::clamp(ForColumn(collectionConfig->DangerZoneDepthValues, i, 0, "danger zone"), 0,
                                     collectionConfig->RowCount);
        const int weight = ForColumn(collectionConfig->SpawnWeightValues, i, 10, "spawn weight");
        const int most = ForColumn(collectionConfig->MaxSpawnedPerColumn, i, 3, "greatest number of new blocks");
        column->Initialise(collectionConfig->RowCount - depth, depth, weight, most, this, i, FlipBoard);
        if (system) system->Containers.emplace_back(column);
        pool_size += collectionConfig->RowCount - depth;
    }
    PlaceColumns();
    // Needs a loop of its own, because tiles of later columns don't exist yet while the columns
    // are being created.
    for (const DropColumnContainer* column : Columns)
        for (GameBoardTile* tile : column->BoardTiles) tile->FindNeighbours();

    if (system) system->CustomCollectionEvent.Add(this, &DropGameBoard::OnBoardClear);
    if (BlockNumbers) BlockNumbers->Init();
    // Must come before the blocks are created: clearing the lists afterwards would lose the blocks
    // just filed there.
    InitBoardItemContainer();
    co_await InitialBlockSpawn(pool_size);
}

// Places the columns side by side, with the middle of the field at the board's own position.
void DropGameBoard::PlaceColumns() {
    // The first column stands for all of them, and must already have its tiles. Rows 1 to
    // TotalRows form the field, so 8 rows have their middle at (8 + 1) / 2 = 4.5 tile heights.
    if (Columns.empty()) return;
    const GameBoardTile* tile = Columns[0]->BoardTiles[0];
    const float width = tile->Sprite ? tile->Sprite->Size().x : 1;
    const float middle = float(Columns[0]->TotalRows + 1) / 2 * tile->GetHeight();
    // Seven columns get x from -3 to 3 widths, four get -1.5 to 1.5. The index is converted to
    // float before the subtraction, as unsigned numbers would wrap around left of the middle.
    for (size_t i = 0; i < Columns.size(); ++i)
        Columns[i]->GetObject()->SetLocalPosition({(float(i) - float(Columns.size() - 1) / 2) * width, middle, 0});
}

void DropGameBoard::RegisterControllerEvents(IGameController* controller) {
    if (controller) controller->StateChangedEvent.Add(this, &DropGameBoard::OnControllerStateChanged);
}

void DropGameBoard::OnControllerStateChanged(IGameController*, const IGameController::InputEnabledArgs& args) {
    if (Blocker) Blocker->SetEnabled(!args.IsEnabled);
}

// ---- All blocks, by type ----

void DropGameBoard::InitBoardItemContainer() {
    for (auto& items : BoardItems) items.clear();
}

engine::Routine DropGameBoard::InitialBlockSpawn(int count) {
    engine::Object* parent = SpawnPool ? SpawnPool.Get() : GetObject();
    for (int i = 0; i < count; ++i) {
        DropBlock* block = BlockTemplate ? engine::Copy(BlockTemplate, parent)
                                         : engine::Object::Create("Block", parent)->Add<DropBlock>();
        block->Board = this;
        block->Number = block_count_++;
        // The handler has to be attached before SetBlockType, since it is what files the block
        // under Inactive.
        block->TypeChangedEvent.Add(this, &DropGameBoard::OnBlockTypeChanged);
        block->SetBlockType(BlockType::Inactive);
    }
    co_return;
}

// Erasing comes first, so a block whose type stays the same moves to the end of its list instead
// of vanishing from it. Both lists change here, so don't change types while iterating over
// ItemsOf; iterate over a copy.
void DropGameBoard::OnBlockTypeChanged(DropBlock* sender, const DropBlock::TypeChangeEventArgs& e) {
    std::erase(ItemsOf(e.PreviousType), sender);
    ItemsOf(e.NewType).push_back(sender);
}

// Doesn't reserve the block: it stays in the list until its type changes, so a second call before
// that returns the same one. Freed blocks join at the end, so the one that has waited longest is
// used first.
DropBlock* DropGameBoard::RequestInactiveBlock() const {
    const auto& free = ItemsOf(BlockType::Inactive);
    return free.empty() ? nullptr : free.front();
}

void DropGameBoard::ProcessSpawnedItems(const std::vector<engine::Object*>& items, int, bool startVisible) {
    for (const engine::Object* item : items)
        if (auto* block = item ? item->Get<DropBlock>() : nullptr) block->SetVisible(startVisible);
}

// ---- Looks ----

engine::Routine DropGameBoard::LerpBlockerAlpha(float startAlpha, float targetAlpha) {
    // If ColourLerpTime is 0, the body is skipped, and with it the division.
    for (float timer = 0; timer < ColourLerpTime; timer += engine::Clock::Delta()) {
        // Checked again for each frame, because the blocker can disappear while the routine is
        // suspended.
        if (!Blocker) co_return;
        engine::Color colour = Blocker->Color();
        colour.a = std::lerp(startAlpha, targetAlpha, timer / ColourLerpTime);
        Blocker->SetColor(colour);
        co_await engine::NextFrame();
    }
    if (Blocker && targetAlpha == 0) Blocker->GetObject()->SetActive(false);
}

void DropGameBoard::SetDebugBlockRendering(bool debug) {
    for (const auto& items : BoardItems) {
        for (DropBlock* block : items) {
            // Blocks that aren't on the board may have no tile, and a block without a collectable
            // has no picture to fade.
            if (block->OwningTile()) block->OwningTile()->ShowDebugRendering = debug;
            const auto picture = block->ActiveCollectable ? block->ActiveCollectable->CollectableSprite : nullptr;
            if (!picture) continue;
            engine::Color colour = picture->Color();
            colour.a = debug ? 0.15f : 1;
            picture->SetColor(colour);
        }
    }
}

void DropGameBoard::Update() {
    if (!SpinToWin) return;
    const float time = engine::Clock::Delta();
    const auto turn = engine::Quaternion::Euler({5 * time, 34.2f * time, 259});
    GetObject()->SetLocalRotation(GetObject()->LocalRotation() * turn);
    // The cosine keeps the scale between 0.5 and 1.5. It is computed afresh from the clock,
    // whereas the rotation builds on that of the previous frame.
    const float scale = 1 + 0.5f * float(std::cos(engine::Clock::Now()));
    GetObject()->SetLocalScale({scale, scale, scale});
}

}  // namespace game
