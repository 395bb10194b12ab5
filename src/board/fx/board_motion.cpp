/*
 * Derives each block's speed from its height in successive frames and turns it into poses. For
 * every occupied tile, LateUpdate calls Move to notice arrivals, steps the two springs of the
 * block's Body, and lets Show combine them. An arrival from above goes through Land, which also
 * pushes the blocks underneath; one from below makes the block rise too far. Bodies are kept by
 * block number, so they follow a block from tile to tile.
 */
#include "board/fx/board_motion.h"

#include <cmath>

#include "board/core/drop_game_board.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BoardMotion)

namespace {

constexpr float kPassedOn = 0.62f;  // share of a push that each block passes on to the one below

}  // namespace

void BoardMotion::Swing::Step(float seconds) {
    if (Rests()) return;
    constexpr float kStiffness = 1100, kDamping = 17;
    // A spring this stiff would grow without bound if a long frame were taken in one step, so 10
    // ms are split into 4, 4 and 2.
    for (float left = seconds; left > 0; left -= 0.004f) {
        const float step = std::min(left, 0.004f);
        speed -= (value * kStiffness + speed * kDamping) * step;
        value += speed * step;
    }
    // Sets exact zeros, since Rests() compares with 0.
    if (std::abs(value) < 0.002f && std::abs(speed) < 0.08f) value = speed = 0;
}

void BoardMotion::Land(const DropBlock& block, float speed) {
    const GameBoardTile* tile = block.OwningTile();
    float push = std::clamp(speed * 0.012f, 0.05f, 0.22f);
    // Stops at a gap or when the push gets too weak. A speed of 10 gives 0.12, then 0.074 and
    // 0.046; the next would be 0.029, so three blocks are squashed.
    for (; tile && tile->OccupyingItem() && push > 0.03f; tile = tile->GetSouthNeighbour(), push *= kPassedOn)
        if (const size_t number = size_t(tile->OccupyingItem()->Number); number < bodies_.size())
            bodies_[number].stretch.Push(-push);
}

void BoardMotion::Move(DropBlock& block, Body& body, float height, bool moves, float seconds) {
    const float before = body.speed, distance = height - body.height;
    // A new column or a leap of more than 3 tiles is a change of place, not a movement, and must
    // not count as a landing. A new Body has no column yet, so its first frame counts as a jump
    // too.
    const bool jumped = std::abs(distance) > 3 || body.column != block.OwningTile()->ParentColumn;
    body.height = height;
    body.column = block.OwningTile()->ParentColumn;
    body.speed = jumped || seconds <= 0 ? 0 : distance / seconds;
    const bool has_arrived = body.moves && !moves && !jumped;
    body.moves = moves;
    if (!has_arrived) return;
    // The last frame of a slide may cover just the short rest of the way and look slow, so the
    // faster of the last two speeds counts.
    const float speed = std::abs(before) > std::abs(body.speed) ? before : body.speed;
    if (speed < -2) Land(block, -speed);
    if (speed > 2) body.lift.Push(std::min(speed * 0.012f, 0.14f));
}

void BoardMotion::Show(DropBlock& block, Body& body, float below) {
    const bool rests = body.stretch.Rests() && body.lift.Rests() && !body.moves && below <= 0;
    // A resting block gets one neutral pose to clear the last one, and is then left alone.
    if (rests && !body.is_posed) return;
    body.is_posed = !rests;
    const float fall = body.moves && body.speed < 0 ? std::min(-body.speed / 105, 0.18f) : 0;
    const float stretch = std::clamp(body.stretch.value + fall, -0.24f, 0.24f);
    // Blocks below the lowest row are still small and may be faint: half a tile below gives size
    // 0.7 and full alpha, a whole tile 0.4 and alpha 0.6.
    const float grown = below > 0 ? std::max(1 - 0.6f * below, 0.2f) : 1;
    engine::Pose pose{.offset = {0, body.lift.value},
                      .scale = {(1 - stretch) * grown, (1 + stretch) * grown},
                      .pivot = {0, below > 0 ? 0 : -0.5f},
                      .alpha = engine::Clamp01(2.2f - 1.6f * below)};
    block.GetObject()->SetPose(this, rests ? engine::Pose() : pose);
}

void BoardMotion::LateUpdate() {
    if (!Board || simulating) return;
    const float seconds = engine::Clock::Delta();
    for (const DropColumnContainer* column : Board->Columns) {
        const float lowest = column->BoardTiles[size_t(column->TotalRows)]->GetObject()->LocalPosition().y;
        for (int row = 1; row <= column->TotalRows; ++row) {
            const GameBoardTile* tile = column->BoardTiles[size_t(row)];
            DropBlock* block = tile->OccupyingItem();
            if (!block) continue;
            if (size_t(block->Number) >= bodies_.size()) bodies_.resize(size_t(block->Number) + 1);
            // Taken after the resize, which could move the bodies. Nothing called below resizes
            // the vector, so the reference stays valid.
            Body& body = bodies_[size_t(block->Number)];
            const float away = block->GetObject()->LocalPosition().y;
            const float height = tile->GetObject()->LocalPosition().y + away;
            Move(*block, body, height, std::abs(away) > 0.001f, seconds);
            body.stretch.Step(seconds);
            body.lift.Step(seconds);
            Show(*block, body, lowest - height);
        }
    }
}

}  // namespace game
