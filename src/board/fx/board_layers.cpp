/*
 * Three components that arrange and light the board, each doing its work only when something has
 * changed. BoardLayers waits for the columns, reorders the objects once and switches itself off.
 * NextBlocks lays out its children again when the newest child or their number differs from the
 * last layout. CascadeGlow follows the combo count with a heat value and returns early once all
 * its light has faded.
 */
#include "board/fx/board_layers.h"

#include <utility>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_danger_zone_collector.h"
#include "engine/anim/endless.h"
#include "engine/anim/motion.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BoardLayers)
REGISTER(NextBlocks)
REGISTER(CascadeGlow)

void BoardLayers::Update() {
    // Until the columns exist the component stays enabled and tries again in the next frame.
    if (!Board || Board->Columns.empty()) return;
    for (const DropColumnContainer* column : Board->Columns) {
        for (const GameBoardTile* tile : column->BoardTiles)
            if (engine::Object* cell = tile->GetObject()->Child("Cell")) cell->SetParent(Below);
        if (column->DangerZoneTiles.empty()) continue;
        if (engine::Object* line = column->DangerZoneTiles.back()->GetObject()->Child("Line")) line->SetActive(true);
    }
    for (const auto& object : OnTop)
        if (object) object->SetSiblingIndex(1000);
    SetEnabled(false);
}

void NextBlocks::LateUpdate() {
    const std::vector<engine::Object*>& blocks = GetObject()->Children();
    const engine::Object* newest = blocks.empty() ? nullptr : blocks.back();
    // If the newest block differs, the second exchange is skipped, so the count is stored again
    // below.
    if (std::exchange(last_, newest) == newest && std::exchange(count_, blocks.size()) == blocks.size()) return;
    count_ = blocks.size();
    const bool is_crowded = count_ > Abreast;  // then there are two rows
    // Rounded up, so the first row gets the odd block: 5 blocks make rows of 3 and 2. The lower
    // limit of 1 avoids a division by zero when there are no blocks.
    const size_t in_row = std::max(is_crowded ? (count_ + 1) / 2 : count_, size_t(1));
    const float step = std::min(is_crowded ? Size * 0.6f : Size, Width / float(in_row));
    for (size_t i = 0; i < count_; ++i) {
        const size_t row = i / in_row, in_this_row = std::min(count_ - row * in_row, in_row);
        // Centres each row on its own length: with rows of 3 and 2, x is -1, 0, 1 and then -0.5,
        // 0.5, in units of step.
        const float x = float(i % in_row) - float(in_this_row - 1) / 2, y = is_crowded ? 0.5f - float(row) : 0;
        blocks[i]->SetLocalPosition({x * step, y * step, 0});
        blocks[i]->SetLocalScale({step / Size, step / Size, 1});
        engine::Motion::Arrive(blocks[i], {.from = {}, .scale = 0.3f, .seconds = 0.3f, .delay = 0.05f * float(i)});
    }
}

void CascadeGlow::LateUpdate() {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const bool collects = system && system->GameBoardInstance && system->GameBoardInstance->IsCollecting;
    const int step = collects ? system->BoardComboCount : 0;
    if (step == 0 && step_ == 0 && heat_ == 0 && flash_ == 0) return;
    if (step > std::exchange(step_, step)) {
        // Starts above the new count, so each rise of the combo flares up before it settles: step
        // 2 begins at 2.6 and sinks to 2.
        heat_ = float(step) + 0.6f;
        flash_ = step > 1 ? 1 : 0;
    }
    const float seconds = engine::Clock::Delta();
    // The limit of 1 keeps a long frame from overshooting the target.
    heat_ += (float(step) - heat_) * std::min(seconds * 5, 1.0f);
    // Easing alone would only creep towards 0, and the early return above needs exactly 0.
    if (step == 0 && heat_ < 0.01f) heat_ = 0;
    flash_ = std::max(flash_ - seconds, 0.0f);

    const auto color = [&](float heat, float strength, float most) {
        return engine::Lerp(Cool, Warm, engine::Clamp01((heat - 1) / 3)).WithAlpha(std::min(heat * strength, most));
    };
    if (Edge) Edge->SetColor(color(heat_, 0.3f, 1));
    // The light covers most of the screen, so each change redraws it. Fading in steps costs less and looks the same.
    constexpr float kFadeSteps = 12;
    if (Light) Light->SetColor(color(std::round(heat_ * kFadeSteps) / kFadeSteps, 0.13f, 0.6f));
    if (!Rays) return;
    Rays->SetColor(Warm.WithAlpha(std::min(0.2f * heat_, 0.8f) * flash_ * flash_));
    Rays->GetObject()->SetLocalAngles({0, 0, engine::EndlessTime() * 24});
}

}  // namespace game
