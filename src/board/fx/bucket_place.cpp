/*
 * Plays the picking up and dropping of blocks with a picture that stands in for the real block.
 * PlayCollectionVFX serves both: an empty place looks for a newcomer and runs Take, an occupied
 * one runs Give. Give moves the picture over the column, lets it fall, and ends in Land, which
 * shows the real block again and empties the place. BucketTray cancels the movement of its parent,
 * so that the places stand still.
 */
#include "board/fx/bucket_place.h"

#include <cmath>

#include "board/core/drop_block.h"
#include "board/core/drop_block_bucket.h"
#include "board/fx/block_transition.h"
#include "board/fx/board_motion.h"
#include "engine/anim/motion.h"
#include "engine/base/contains.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BucketTray)
REGISTER(BucketPlace)

namespace motion = engine::Motion;
using engine::Vec3;

void BucketTray::Awake() {
    // The sum ignores rotation and scale, so it holds for a parent that has neither.
    place_ = GetObject()->Parent()->LocalPosition() + GetObject()->LocalPosition();
}

void BucketTray::StayInPlace() {
    // If the tray began at x = 1 under a parent at 2, place_ is 3; once the parent is at 5, the
    // local x becomes -2.
    GetObject()->SetLocalPosition(place_ - GetObject()->Parent()->LocalPosition());
}

// ---- Picking up ----

DropBlock* BucketPlace::Newcomer() const {
    // Finds the first block in the bucket that no place of this tray holds yet.
    if (!Bucket || !Bucket->TransitionBlocks) return nullptr;
    const auto places = GetObject()->Parent()->GetAllInChildren<BucketPlace>(true);
    for (DropBlock* block : *Bucket->TransitionBlocks)
        if (!engine::Contains(places, block, &BucketPlace::Held)) return block;
    return nullptr;
}

float BucketPlace::Tile() const {
    return engine::Length(GetObject()->WorldMatrix().up);
}

void BucketPlace::PlayCollectionVFX() {
    if (!Picture) return;
    if (held_) {
        Start(Give());
    } else if (DropBlock* block = Newcomer()) {
        // Held before the routine starts, so that another place asking for a newcomer does not
        // pick the same block.
        held_ = block;
        Start(Take());
    }
}

engine::Routine BucketPlace::Take() {
    const engine::Ref<engine::Object> picture = Picture->GetObject();
    const BoardCollectableBase* behaviour = held_->ActiveCollectable;
    if (behaviour && behaviour->CollectableSprite) Picture->SetSprite(behaviour->CollectableSprite->Sprite());
    const Vec3 from = held_->GetObject()->Position();
    // Put the tray back first: the bucket has just moved to the block's column, and took the tray along.
    if (auto* tray = GetObject()->Parent()->Get<BucketTray>()) tray->StayInPlace();
    picture->SetActive(true);
    picture->SetPosition(from);
    if (CollectionParticles) CollectionParticles->Play();

    // The block squats, jumps, and settles.
    co_await motion::Act(picture, "gather", 0.07f, [](float way) {
        return engine::Pose{.scale = {1 + 0.14f * way, 1 - 0.16f * way}, .pivot = {0, -0.5f}};
    });
    // Not awaited: the stretching runs together with the flight, which takes the same 0.2 seconds.
    motion::Act(picture, "leap", 0.2f, [](float way) {
        const float stretch = std::sin(way * engine::kPi);
        return engine::Pose{.scale = {1 - 0.16f * stretch, 1 + 0.24f * stretch}};
    });
    // The target is read anew at each step, so the flight still ends at the place if that moves
    // meanwhile.
    co_await motion::Tween(picture, "flight", {0.2f, engine::Ease::InOut}, [picture, from, this](float way) {
        picture->SetPosition(engine::Lerp(from, GetObject()->Position(), way));
    });
    picture->SetLocalPosition({});
    motion::Squash(picture, 0.16f);
}

// ---- Dropping ----

engine::Routine BucketPlace::Give() {
    constexpr float kGravity = 75;  // tiles per second squared
    falls_ = true;
    const engine::Ref<DropBlock> block = held_;
    const engine::Ref<engine::Object> picture = Picture->GetObject();
    // The pick-up may still be running, and its motions would compete with the fall for the
    // picture.
    motion::Finish(picture);
    block->SetVisible(false);  // until the picture has landed

    const Vec3 from = picture->Position(), to = block->GetObject()->Position();
    // Measured in tiles, so the time does not depend on the board's scale: 4 tiles across take
    // 0.05 + 0.056 = 0.106 seconds.
    const float tile = Tile(), across = std::abs(to.x - from.x) / tile;
    if (across > 0.01f)
        co_await motion::Tween(picture, "flight", {0.05f + 0.014f * across, engine::Ease::InOut},
                               [=](float way) { picture->SetPosition(engine::Lerp(from, Vec3(to.x, from.y), way)); });
    float speed = 0;
    for (float height = (from.y - to.y) / tile; height > 0;) {
        co_await engine::NextFrame();
        const float seconds = engine::Clock::Delta();
        speed += kGravity * seconds;
        // Stopping at 0 puts the last picture exactly on the block's position, however long the
        // frame was.
        height = std::max(height - speed * seconds, 0.0f);
        picture->SetPosition({to.x, to.y + height * tile});
        const float stretch = std::min(speed / 105, 0.18f);
        picture->SetPose(this, {.scale = {1 - stretch, 1 + stretch}});
    }
    Land(speed);
    // Cleared after Land, so the effect counts as active until the real block is visible.
    falls_ = false;
}

void BucketPlace::Land(float speed) {
    engine::Object* picture = Picture->GetObject();
    if (Dust) {
        // Must come before the picture is moved back to its place below.
        Dust->GetObject()->SetPosition(picture->Position() - Vec3(0, 0.45f * Tile()));
        Dust->Play();
    }
    picture->SetPose(this, {});
    picture->SetActive(false);
    picture->SetLocalPosition({});
    if (!held_) return;  // the block was destroyed during the fall
    held_->SetVisible(true);
    // The speed is in tiles per second, as BoardMotion expects.
    if (Motion) Motion->Land(*held_, speed);
    held_ = nullptr;
}

}  // namespace game
