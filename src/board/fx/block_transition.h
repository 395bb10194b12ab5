#pragma once
// Effects that change how a block looks: one picture turns into another, in one or several stages.

#include <array>
#include <vector>

#include "board/fx/collection_vfx_controller.h"
#include "engine/core/event.h"

namespace game {

DESCRIBED_ENUM(PostAnimationAction, HoldBlock, HideAndExitStage)
DESCRIBED_ENUM(ElementalBlockAction, HideDuring, ShowDuring, HideDuringShowAfter, Ignore)
DESCRIBED_ENUM(UnderlyingSpriteAction, Disable, MatchElemental)

// Turns one picture into another, with a white flash in between.
class BlockTransitionMaterialController final : public engine::Component {
public:
    PostAnimationAction PostAnimAction = PostAnimationAction::HideAndExitStage;
    ElementalBlockAction ElementalAction = ElementalBlockAction::HideDuringShowAfter;
    UnderlyingSpriteAction UnderlyingSprite = UnderlyingSpriteAction::Disable;
    engine::Sprite StartSprite, EndSprite, NoiseTexture, GradientMap;
    engine::Ref<engine::SpriteRenderer> MainSpriteRenderer, LocalUnderlyingBlockSpriteRenderer, ElementalSpriteRenderer;
    float TailFade = 0.2f, HeadFade = 0.2f, Glow = 0, BlendFactor = 0;

    void UpdateBlock();  // shows the current BlendFactor

    void OnEnable() override { UpdateBlock(); }

    DESCRIBE(BlockTransitionMaterialController, base(Component),
             fields(PostAnimAction, ElementalAction, UnderlyingSprite, StartSprite, EndSprite, MainSpriteRenderer,
                    TailFade, HeadFade, Glow, BlendFactor),
             optional(LocalUnderlyingBlockSpriteRenderer, ElementalSpriteRenderer))
};

// Hook on a state of an effect's animator. Mode says whether this state plays the effect or resets it.
class BlockAnimationEvents final : public engine::StateHook {
public:
    enum class EventMode { PlayAnim, Reset };
    engine::Ref<BlockTransitionMaterialController> MaterialSettings;
    engine::Ref<AnimationDrivenVFXController> VFXController;
    EventMode Mode = EventMode::PlayAnim;

    void OnStateEnter(engine::Animator& animator) override;
    void OnStateUpdate(engine::Animator& animator) override;
    void OnStateExit(engine::Animator& animator) override;

    DESCRIBE(BlockAnimationEvents, base(engine::StateHook), fields(Mode), optional(MaterialSettings, VFXController))
};
DESCRIBE_ENUM(BlockAnimationEvents::EventMode, PlayAnim, Reset)

// Where a stage takes its pictures from, and what it does to the block.
struct BlockTransitionProperties {
    enum class SpriteSource { Existing, Elemental, Override };
    enum class TextureSource { Existing, Override };

    engine::Ref<engine::Object> VFXRoot;
    engine::Ref<AnimationDrivenVFXController> VFXController;
    engine::Ref<BlockTransitionMaterialController> MaterialController;
    SpriteSource StartSpriteSource = SpriteSource::Existing, EndSpriteSource = SpriteSource::Existing;
    TextureSource NoiseTextureSource = TextureSource::Existing, GradientMapSource = TextureSource::Existing;
    PostAnimationAction PostAnimAction = PostAnimationAction::HideAndExitStage;
    ElementalBlockAction ElementalAction = ElementalBlockAction::HideDuringShowAfter;
    UnderlyingSpriteAction UnderlyingSprite = UnderlyingSpriteAction::Disable;
    engine::Sprite OverrideStartSprite, OverrideEndSprite, OverrideNoiseTexture, OverrideGradientMap;

    DESCRIBE(BlockTransitionProperties,
             fields(VFXController, StartSpriteSource, EndSpriteSource, NoiseTextureSource, GradientMapSource,
                    PostAnimAction, ElementalAction, UnderlyingSprite, OverrideStartSprite, OverrideEndSprite,
                    OverrideNoiseTexture, OverrideGradientMap),
             optional(VFXRoot, MaterialController))
};
DESCRIBE_ENUM(BlockTransitionProperties::SpriteSource, Existing, Elemental, Override)
DESCRIBE_ENUM(BlockTransitionProperties::TextureSource, Existing, Override)

struct StageStartEventArgs {
    int StageIndex = 0;
};

// Plays effects in stages. For the slots of the bucket, stage 0 takes a block, and stage 1 drops it. Rocks and ice can
// have stages, too: stage 0 shows how they appear, and each hit plays the next one.
class MultiStageAnimationVFXController final : public engine::Component {
public:
    engine::Event<MultiStageAnimationVFXController*, const StageStartEventArgs&> StageStartedEvent;
    std::vector<BlockTransitionProperties> StageProperties;
    int DefaultStage = 1, CurrentStage = 1, PreviousStage = 1;
    engine::TaskHandle CurrentStageRoutine;

    int StageCount() const { return int(StageProperties.size()); }
    AnimationDrivenVFXController* CurrentStageController() const;
    void ResetStages() { CurrentStage = PreviousStage = DefaultStage; }
    void SetVisible(bool visible);
    bool LastStagePlayed() const;
    void PlayStageByIndex(int index, float delay);
    void PlayNextStage(float delay);
    engine::Routine PlayNextStageAndWaitForCompletion(float delay, bool waitForPreviousState);
    engine::Routine PlayStage(int index, float delay, bool waitForPreviousState);
    void SetStage(int index);
    void SetMaterialProperties(BlockTransitionMaterialController* materialController,
                               const BlockTransitionProperties& properties);
    void SetElementalSpriteOnAllStages(engine::Ref<engine::SpriteRenderer> elementalRenderer);

    void Awake() override { ResetStages(); }  // a stage may be played before OnStart

    DESCRIBE(MultiStageAnimationVFXController, base(Component), fields(StageProperties, DefaultStage))

private:
    engine::Routine PlayStageInternal(int index, float delay, bool waitForPreviousState);
    BlockTransitionProperties* Stage(int index);  // null if there is no such stage
};

// The glow and the particles of a block that is pulled out of its column or pushed into another.
class BlockVFXController : public engine::Component {
public:
    float GlowCurrent = 0, GlowTarget = 0;
    bool IsBlendingGlow = false;
    engine::Ref<BlockTransitionMaterialController> PullMaterialController, PushMaterialController;
    engine::Ref<engine::Particles> PullInitialSpike, PullBlockCharged, PullInfusion, PullBeamStart, PullBuildUp,
        PullShockWave, PushBeamStart, PushShockWave, PushImpactForce, PushSparksLeft, PushSparksRight, PushBam,
        PushShockwave;

    DESCRIBE(BlockVFXController, base(Component), fields(PullMaterialController),
             optional(PushMaterialController, PullInitialSpike, PullBlockCharged, PullInfusion, PullBeamStart,
                      PullBuildUp, PullShockWave, PushBeamStart, PushShockWave, PushImpactForce, PushSparksLeft,
                      PushSparksRight, PushBam, PushShockwave))
};

class BoardBlockVFXController : public BlockVFXController {
public:
    virtual void BeginMoveToHover() { StartGlowBlend(1); }
    virtual void BeginHover() {}
    virtual void BeginDestinationMove() {}
    virtual void EndDestinationMove(int stackIndex);  // 0: the lowest of the landing blocks
    virtual void DestinationArrivalWithoutMatch() {}
    virtual void DestinationArrivalWithMatch() {}
    virtual void BeginProxyMode() {}
    virtual void EndProxyMode() {}
    virtual void PlayImpactParticles() {}
    void Freeze() {}
    void FreezeDamage(int hits) {}
    void Unfreeze() {}

    void StartGlowBlend(float target);
    engine::Routine BlendGlowToTarget();

    void OnDisable() override { IsBlendingGlow = false; }

    DESCRIBE(BoardBlockVFXController, base(BlockVFXController))

private:
    void SetGlow(float glow);  // also updates the picture
};

// The picture and the effects of one of the bucket's two slots.
class BlockBucketVFXData final : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> ProxySprite;
    engine::Ref<engine::Object> ColourChangerEffects;
    engine::Ref<engine::Particles> ColourChangerEdgeGlow, ColourChangerCharged;
    engine::Ref<BlockTransitionMaterialController> PullMaterialController, PushMaterialController;
    engine::Ref<engine::Particles> PullBeamStart, PullElectricShockwave, PullInfusion, PullChargeWipe, PullEdgeGlow,
        PullCharged, PushInfusion, PushTurbulence, PushCharged, PushBeam, PushBuildUp, PushElectricShockwave;

    DESCRIBE(BlockBucketVFXData, base(Component),
             fields(ProxySprite, ColourChangerEffects, ColourChangerCharged, PullElectricShockwave),
             optional(ColourChangerEdgeGlow, PullMaterialController, PushMaterialController, PullBeamStart,
                      PullInfusion, PullChargeWipe, PullEdgeGlow, PullCharged, PushInfusion, PushTurbulence,
                      PushCharged, PushBeam, PushBuildUp, PushElectricShockwave))
};

}  // namespace game
