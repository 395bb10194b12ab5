#pragma once
// What the player has picked up lies in a tray above the board, always in the same place; the bucket itself goes from
// column to column. Blocks fly up to the tray, and fall from it into the column that he chooses.

#include "board/fx/collection_vfx_controller.h"

namespace game {

class BoardMotion;
class DropBlock;
class DropBlockBucket;

// On the tray, a child of the bucket.
class BucketTray final : public engine::Component {
public:
    void Awake() override;
    void LateUpdate() override { StayInPlace(); }
    void StayInPlace();

private:
    engine::Vec3 place_;

    DESCRIBE(BucketTray, base(Component))
};

// One of its two places. Both stages of the bucket's slot play this: the first takes a block in, the next lets it go.
class BucketPlace final : public AnimationDrivenVFXController {
public:
    engine::Ref<DropBlockBucket> Bucket;
    engine::Ref<engine::SpriteRenderer> Picture;  // of the held block; at rest it lies on its place
    engine::Ref<engine::Particles> Dust;          // where it lands
    engine::Ref<BoardMotion> Motion;

    const DropBlock* Held() const { return held_; }
    void PlayCollectionVFX() override;
    bool IsCollectionVFXActive() const override { return falls_; }
    void SetVisible(bool) override {}

    DESCRIBE(BucketPlace, base(AnimationDrivenVFXController), fields(Bucket, Picture, Dust, Motion))

private:
    DropBlock* Newcomer() const;
    engine::Routine Take();
    engine::Routine Give();
    void Land(float speed);
    float Tile() const;  // its length in the world

    engine::Ref<DropBlock> held_;
    bool falls_ = false;
};

}  // namespace game
