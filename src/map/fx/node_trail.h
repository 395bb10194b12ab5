#pragma once
// A glowing line on the ground between two places. It can be hidden, or a faint hint. When it is completed, a fuse
// burns along the line, which then settles into its final look.
//
//   "NodeTrail": {}, "children": [ { "name": "Points", "children": [...] }, { "name": "FX", "children": [...] } ]
//   "NodeTrail": {}, "children": [{ "name": "FX" }]                  below a path point: from there to the next one

#include "engine/anim/particles.h"
#include "engine/view/renderer.h"
#include "map/path/spline.h"

namespace game {

class NodeTrail final : public engine::Renderer {
public:
    enum class PathState { Hidden, Hint, Completed, CompletedFade };
    PathState State = PathState::Hint;
    float FadeInSmoothTime = 0.5f, TransitionSmoothTime = 0.5f, FadeOutSmoothTime = 0.3f;  // seconds
    float width = 26;                                                                      // land units
    engine::Sprite sprite = engine::Sprite::Parse("painted:tail");

    engine::Event<> TrailCompletedEvent, TrailCompletedFadeEvent;

    void SetStateInstantly(PathState state);
    void ChangeState(PathState state) { State = state; }  // takes effect when this is enabled next
    void ToggleState();
    engine::Routine StartFadeIn();
    void StartCompletionTransitionExternal();
    void EndCompletionTransitionExternal();
    void UpdateFXPosition();
    bool FadingIn() const { return fading_in_; }

    // ---- The course of the line, and its particles ----
    void UpdateReferences();
    void PreProcessLineData();
    bool IsDataPreProcessed() const { return !CumulativeLengths.empty(); }
    bool AreReferencesValid() const { return (PointsRootObject || PathStart()) && FXRootObject; }
    engine::Vec3 GetPointOnPath(float ratio) const;  // in this object's space

    void Awake() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void Draw(engine::Painter& painter, const DrawContext& context) const override;

    DESCRIBE(NodeTrail, base(Renderer),
             fields(State, FadeInSmoothTime, TransitionSmoothTime, FadeOutSmoothTime, width, sprite),
             method(SetStateInstantly, ToggleState, StartCompletionTransitionExternal, EndCompletionTransitionExternal))

private:
    const SplinePoint* PathStart() const;  // the path point at which a line without own points starts; null: none
    enum class Transition { None, FadingIn, Burning, CompletedFade };
    void Set(float completion, float fade, float base);
    void Write();
    engine::Routine FadeIn();
    engine::Routine Burn();
    engine::Routine Settle();
    // Moves the value towards 1. Stops early if transition_ changes.
    engine::Routine Approach(float& value, float seconds, float near, Transition own);
    void StopFuse();

    std::vector<engine::Vec3> points_;
    std::vector<float> CumulativeLengths, CumulativeRatios;
    float PathLength = 0;
    engine::Ref<engine::Object> PointsRootObject, FXRootObject;
    std::vector<engine::Ref<engine::Particles>> FuseFXs, StartFXs, EndFXs;
    float CompletionRatio = 0.5f, CompletionFade = 0, BaseFade = 0;
    Transition transition_ = Transition::None;
    bool fading_in_ = false;
};
DESCRIBE_ENUM(NodeTrail::PathState, Hidden, Hint, Completed, CompletedFade)

// A plain line through some objects.
class NodeUnlockTrail final : public engine::Renderer {
public:
    std::vector<engine::Ref<engine::Object>> TrailWorldPoints;
    float width = 12;  // land units
    engine::Sprite sprite = engine::Sprite::Parse("painted:tail");

    void Awake() override;
    void Draw(engine::Painter& painter, const DrawContext& context) const override;

    DESCRIBE(NodeUnlockTrail, base(Renderer), fields(TrailWorldPoints, width, sprite))

private:
    std::vector<engine::Vec3> points_;
};

}  // namespace game
