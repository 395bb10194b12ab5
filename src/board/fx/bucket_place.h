#pragma once
// The tray above the board, which shows the picked-up blocks. It stays in place while the bucket moves from column to
// column. Blocks fly up to the tray, and fall from it into a column.

#include "board/fx/collection_vfx_controller.h"

namespace game {

class BoardMotion;
class DropBlock;
class DropBlockBucket;

// Keeps the tray in place, although it is a child of the bucket.
class BucketTray final : public engine::Component {
public:
    void Awake() override;
    void LateUpdate() override { StayInPlace(); }
    void StayInPlace();

private:
    engine::Vec3 place_;

    DESCRIBE(BucketTray, base(Component))
};

// One of the tray's two places. Plays the effects of one bucket slot: a block jumps up to the place, and later falls
// from it into a column.
class BucketPlace final : public AnimationDrivenVFXController {
public:
    engine::Ref<DropBlockBucket> Bucket;
    engine::Ref<engine::SpriteRenderer> Picture;  // of the held block
    engine::Ref<engine::Particles> Dust;          // where the block lands
    engine::Ref<BoardMotion> Motion;

    const DropBlock* Held() const { return held_; }
    void PlayCollectionVFX() override;
    bool IsCollectionVFXActive() const override { return falls_; }
    void SetVisible(bool) override {}

    DESCRIBE(BucketPlace, base(AnimationDrivenVFXController), fields(Picture, Dust),
             optional(Bucket, Motion, MaterialController))

private:
    DropBlock* Newcomer() const;
    engine::Routine Take();
    engine::Routine Give();
    void Land(float speed);
    float Tile() const;  // the size of a tile in world units

    engine::Ref<DropBlock> held_;
    bool falls_ = false;
};

}  // namespace game
