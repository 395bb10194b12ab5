#pragma once
// Blocks change their look in stages: a rock cracks, ice breaks, a picked-up block turns to light and back.

#include <array>
#include <vector>

#include "board/fx/collection_vfx_controller.h"
#include "engine/core/event.h"

namespace game {

DESCRIBED_ENUM(PostAnimationAction, HoldBlock, HideAndExitStage)
DESCRIBED_ENUM(ElementalBlockAction, HideDuring, ShowDuring, HideDuringShowAfter, Ignore)
DESCRIBED_ENUM(UnderlyingSpriteAction, Disable, MatchElemental)

// From one picture to another.
class BlockTransitionMaterialController final : public engine::Component {
public:
    PostAnimationAction PostAnimAction = PostAnimationAction::HideAndExitStage;
    ElementalBlockAction ElementalAction = ElementalBlockAction::HideDuringShowAfter;
    UnderlyingSpriteAction UnderlyingSprite = UnderlyingSpriteAction::Disable;
    engine::Sprite StartSprite, EndSprite;
    engine::Ref<engine::SpriteRenderer> MainSpriteRenderer, LocalUnderlyingBlockSpriteRenderer, ElementalSpriteRenderer;
    float TailFade = 0.2f, HeadFade = 0.2f, Glow = 0, BlendFactor = 0;

    void UpdateBlock();

    DESCRIBE(BlockTransitionMaterialController, base(Component),
             fields(PostAnimAction, ElementalAction, UnderlyingSprite, StartSprite, EndSprite, MainSpriteRenderer,
                    LocalUnderlyingBlockSpriteRenderer, ElementalSpriteRenderer, TailFade, HeadFade, Glow, BlendFactor))
};

struct StageStartEventArgs {
    int StageIndex = 0;
};

// Stage 0 is how the block comes to be; each later one is played when the block is hit.
class MultiStageAnimationVFXController final : public engine::Component {
public:
    engine::Event<MultiStageAnimationVFXController*, const StageStartEventArgs&> StageStartedEvent;
    int DefaultStage = 1, CurrentStage = 1, PreviousStage = 1;

    int StageCount() const;
    AnimationDrivenVFXController* CurrentStageController() const;
    void ResetStages() { CurrentStage = PreviousStage = DefaultStage; }
    void SetVisible(bool visible);
    bool LastStagePlayed() const;
    void PlayStageByIndex(int index, float delay);
    void PlayNextStage(float delay);
    engine::Routine PlayNextStageAndWaitForCompletion(float delay, bool waitForPreviousState);
    engine::Routine PlayStage(int index, float delay, bool waitForPreviousState);
    void SetStage(int index);
    void SetElementalSpriteOnAllStages(engine::Ref<engine::SpriteRenderer> elementalRenderer);

    DESCRIBE(MultiStageAnimationVFXController, base(Component), fields(DefaultStage))
};

// What shines around a block that moves: pulled out of its column, pushed into another.
class BlockVFXController : public engine::Component {
public:
    engine::Ref<BlockTransitionMaterialController> PullMaterialController, PushMaterialController;
    engine::Ref<engine::Particles> PullInitialSpike, PullBlockCharged, PullInfusion, PullBeamStart, PullBuildUp,
        PullShockWave, PushBeamStart, PushShockWave, PushImpactForce, PushSparksLeft, PushSparksRight, PushBam,
        PushShockwave;

    DESCRIBE(BlockVFXController, base(Component),
             fields(PullMaterialController, PushMaterialController, PullInitialSpike, PullBlockCharged, PullInfusion,
                    PullBeamStart, PullBuildUp, PullShockWave, PushBeamStart, PushShockWave, PushImpactForce,
                    PushSparksLeft, PushSparksRight, PushBam, PushShockwave))
};

class BoardBlockVFXController final : public BlockVFXController {
    DESCRIBE(BoardBlockVFXController, base(BlockVFXController))
};

// The same for one of the two places of the bucket.
class BlockBucketVFXData final : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> ProxySprite;
    engine::Ref<engine::Object> ColourChangerEffects;
    engine::Ref<engine::Particles> ColourChangerEdgeGlow, ColourChangerCharged;
    engine::Ref<BlockTransitionMaterialController> PullMaterialController, PushMaterialController;
    engine::Ref<engine::Particles> PullBeamStart, PullElectricShockwave, PullInfusion, PullChargeWipe, PullEdgeGlow,
        PullCharged, PushInfusion, PushTurbulence, PushCharged, PushBeam, PushBuildUp, PushElectricShockwave;

    DESCRIBE(BlockBucketVFXData, base(Component),
             fields(ProxySprite, ColourChangerEffects, ColourChangerEdgeGlow, ColourChangerCharged,
                    PullMaterialController, PushMaterialController, PullBeamStart, PullElectricShockwave, PullInfusion,
                    PullChargeWipe, PullEdgeGlow, PullCharged, PushInfusion, PushTurbulence, PushCharged, PushBeam,
                    PushBuildUp, PushElectricShockwave))
};

}  // namespace game
