/*
 * Measures a line through given points or along a stretch of the path, and draws it from three
 * values: how far it has burnt, how far it has settled and how visible it is. Changes go through
 * the material overrides, which the drawing reads back. Coroutines ease one value at a time
 * towards 1, and a finished burn leads on to the settling. They share one transition marker, so
 * setting it to something else stops the one that runs. Until the points are measured, nothing is
 * drawn.
 */
#include "map/fx/node_trail.h"

#include <algorithm>

#include "engine/anim/endless.h"
#include "engine/core/clock.h"
#include "engine/scene/reference.h"
#include "map/land/ground_painter.h"

namespace game {

using engine::Vec3;

REGISTER(NodeTrail, NodeUnlockTrail)

namespace {

constexpr int kSegments = 12;  // of a line that follows a path

// Returns the particles of an object and of its children.
std::vector<engine::Ref<engine::Particles>> ParticlesOf(const engine::Object* object) {
    std::vector<engine::Ref<engine::Particles>> found;
    const auto add = [&](const engine::Object* source) {
        if (auto* particles = source->Get<engine::Particles>()) found.emplace_back(particles);
    };
    if (!object) return found;
    add(object);
    for (const engine::Object* child : object->Children()) add(child);
    return found;
}

void DrawLine(engine::Painter& painter, const engine::Sprite& sprite, std::span<const GroundPainter::Step> steps) {
    const GroundPainter ground(painter);
    if (ground && steps.size() > 1) ground.Band(sprite, steps, true);
}

}  // namespace

// ---- The course of the line, and its particles ----

void NodeTrail::Awake() {
    UpdateReferences();
    if (PointsRootObject && FXRootObject) PreProcessLineData();
}

// In Awake, the path that the line follows may not be complete yet.
void NodeTrail::OnStart() {
    if (!PointsRootObject && AreReferencesValid()) PreProcessLineData();
}

const SplinePoint* NodeTrail::PathStart() const {
    const auto* point = GetObject()->GetInParents<SplinePoint>();
    return point && point->Owner() && point->Next() ? point : nullptr;
}

void NodeTrail::UpdateReferences() {
    PointsRootObject = GetObject()->Child("Points");
    FXRootObject = GetObject()->Child("FX");
    if (!FXRootObject) return;
    FuseFXs = ParticlesOf(FXRootObject->Child("Fuse"));
    StartFXs = ParticlesOf(FXRootObject->Child("Start"));
    EndFXs = ParticlesOf(FXRootObject->Child("End"));
}

// Callers must make sure that there is a Points child or a path start, since one of them is used
// here without a test.
void NodeTrail::PreProcessLineData() {
    points_.clear();
    CumulativeLengths.clear();
    CumulativeRatios.clear();
    if (PointsRootObject) {
        for (const engine::Object* point : PointsRootObject->Children()) points_.push_back(point->LocalPosition());
    } else {
        const SplinePoint& from = *PathStart();
        // A stretch from 100 to 160 gives 13 points, 5 apart. They are turned into this object's
        // space, where GetPointOnPath() works.
        const float length = from.Next()->Distance - from.Distance;
        for (int i = 0; i <= kSegments; ++i)
            points_.push_back(GetObject()->WorldMatrix().Inverse() *
                              from.Owner()->At(from.Distance + length * float(i) / kSegments));
    }
    PathLength = 0;
    for (size_t i = 0; i < points_.size(); ++i) {
        if (i > 0) PathLength += Distance(points_[i], points_[i - 1]);
        CumulativeLengths.push_back(PathLength);
    }
    // Points at 0, 3 and 10 along a straight line give the lengths 0, 3 and 10 and the ratios 0,
    // 0.3 and 1. A line without length gets zeros instead of a division by zero.
    for (const float length : CumulativeLengths) CumulativeRatios.push_back(PathLength > 0 ? length / PathLength : 0);
    UpdateFXPosition();
}

Vec3 NodeTrail::GetPointOnPath(float ratio) const {
    if (points_.size() < 2) return points_.empty() ? Vec3() : points_.front();
    // Finds the segment that contains the ratio. With the ratios 0, 0.3 and 1, 0.65 falls in the
    // second one, halfway along. The last segment also takes anything beyond its end.
    size_t i = 1;
    while (i + 1 < points_.size() && CumulativeRatios[i] < ratio) ++i;
    return engine::Lerp(points_[i - 1], points_[i],
                        engine::InverseLerp(CumulativeRatios[i - 1], CumulativeRatios[i], ratio));
}

// ---- Look ----

void NodeTrail::Write() {
    engine::MaterialValues values = Overrides();
    values.SetFloat("_CompletionFactor", CompletionRatio);
    values.SetFloat("_CompletionFade", CompletionFade);
    values.SetFloat("_BaseFade", BaseFade);
    SetOverrides(values);
}

void NodeTrail::UpdateFXPosition() {
    CompletionRatio = engine::Clamp01(CompletionRatio);
    CompletionFade = engine::Clamp01(CompletionFade);
    if (FXRootObject) FXRootObject->SetLocalPosition(GetPointOnPath(CompletionRatio));
    Write();
}

void NodeTrail::Set(float completion, float fade, float base) {
    CompletionRatio = completion;
    CompletionFade = fade;
    BaseFade = base;
    UpdateFXPosition();
}

void NodeTrail::StopFuse() {
    for (const auto& fuse : FuseFXs)
        if (fuse) fuse->Stop();
}

void NodeTrail::SetStateInstantly(PathState state) {
    State = state;
    // Ends a running transition: its Approach() loop stops, and its routine returns without
    // setting its own final state.
    transition_ = Transition::None;
    // Relies on the order of the enum: completion is 1 from Completed on. Hint gives 0, 0, 1 and
    // CompletedFade gives 1, 1, 1.
    Set(state >= PathState::Completed ? 1 : 0, state == PathState::CompletedFade ? 1 : 0,
        state == PathState::Hidden ? 0 : 1);
    StopFuse();
}

void NodeTrail::ToggleState() {
    SetStateInstantly(State == PathState::CompletedFade ? PathState::Hidden : PathState(int(State) + 1));
}

void NodeTrail::OnEnable() {
    Renderer::OnEnable();
    // The fade-in may have been cut off before it could clear this.
    fading_in_ = false;
    if (transition_ == Transition::None) SetStateInstantly(State);
}

// Disabling the object has stopped any transition, so a new one may start.
void NodeTrail::OnDisable() {
    Renderer::OnDisable();
    transition_ = Transition::None;
}

// ---- Transitions ----

engine::Routine NodeTrail::Approach(float& value, float seconds, float near, Transition own) {
    float speed = 0;
    // The damping only creeps up on 1, so the loop ends within a small distance, and the callers
    // set the exact 1. They check the marker afterwards, because the loop also ends when another
    // transition takes over.
    for (transition_ = own; 1 - value > near && transition_ == own; co_await engine::NextFrame()) {
        value = engine::SmoothDamp(value, 1.0f, speed, seconds, engine::Clock::Delta());
        UpdateFXPosition();
    }
}

engine::Routine NodeTrail::StartFadeIn() {
    if (!AreReferencesValid()) co_return;
    fading_in_ = true;
    Set(0, 0, 0);
    StopFuse();
    // If a fade-in already runs, it goes on from the zero just set, and no second one is started.
    if (transition_ != Transition::FadingIn) co_await FadeIn();
    fading_in_ = false;
}

engine::Routine NodeTrail::FadeIn() {
    co_await Approach(BaseFade, FadeInSmoothTime, 0.01f, Transition::FadingIn);
    if (transition_ != Transition::FadingIn) co_return;
    BaseFade = 1;
    Write();
    transition_ = Transition::None;
    State = PathState::Hint;
}

void NodeTrail::StartCompletionTransitionExternal() {
    if (!AreReferencesValid()) return;
    Set(0, 0, 1);
    if (transition_ != Transition::Burning) Start(Burn());
}

engine::Routine NodeTrail::Burn() {
    for (const auto& fuse : FuseFXs)
        if (fuse) fuse->Play();
    co_await Approach(CompletionRatio, TransitionSmoothTime, 0.005f, Transition::Burning);
    if (transition_ != Transition::Burning) co_return;
    CompletionRatio = 1;
    UpdateFXPosition();
    StopFuse();
    transition_ = Transition::None;
    State = PathState::Completed;
    // Listeners run before the settling starts and already see the state Completed.
    TrailCompletedEvent.Raise();
    EndCompletionTransitionExternal();
}

void NodeTrail::EndCompletionTransitionExternal() {
    if (!AreReferencesValid()) return;
    Set(1, 0, 1);
    StopFuse();
    if (transition_ != Transition::CompletedFade) Start(Settle());
}

engine::Routine NodeTrail::Settle() {
    co_await Approach(CompletionFade, FadeOutSmoothTime, 0.005f, Transition::CompletedFade);
    if (transition_ != Transition::CompletedFade) co_return;
    CompletionFade = 1;
    Write();
    State = PathState::CompletedFade;
    TrailCompletedFadeEvent.Raise();
    transition_ = Transition::None;
}

// Small lights move along the line. Where the fuse has burnt, the line is solid.
void NodeTrail::Draw(engine::Painter& painter, const DrawContext& context) const {
    const engine::MaterialValues& look = Overrides();
    const float base = look.GetFloat("_BaseFade"), done = look.GetFloat("_CompletionFactor"),
                settled = look.GetFloat("_CompletionFade");
    if (base <= 0 || PathLength <= 0) return;
    constexpr float kPieceLength = 0.8f;
    // A length of 10 gives 12 pieces and so 13 steps; a very short line still gets 2 pieces.
    const int count = std::max(int(PathLength / kPieceLength), 2);
    const engine::Matrix world = GetObject()->WorldMatrix();
    const engine::Color color = Tint(context);
    std::vector<GroundPainter::Step> steps;
    for (int i = 0; i <= count; ++i) {
        const float ratio = float(i) / float(count);
        // Uses the distance along the line, so the lights are equally far apart on short and long
        // lines; taking away the time moves them towards the end.
        const float wave = 0.5f + 0.5f * std::sin(ratio * PathLength * 1.6f - engine::EndlessTime() * 4);
        // The unburnt part varies from 0.25 to 0.65; the burnt part is at 1 and sinks to 0.55 as
        // it settles.
        const float light = ratio <= done ? 1 - 0.45f * settled : 0.25f + 0.4f * wave;
        steps.push_back({world * GetPointOnPath(ratio), width, 0.7f, color.WithAlpha(color.a * base * light)});
    }
    DrawLine(painter, sprite, steps);
    if (done <= 0 || done >= 1) return;
    static const engine::Sprite glow = engine::Sprite::Parse("painted:glow");  // the fuse
    if (const GroundPainter ground{painter})
        ground.Stand(glow, world * GetPointOnPath(done), width * 5, engine::Paint(color, true), {.up = -width * 2.5f});
}

// Positions are copied once, so the line doesn't follow objects that move later. Draw() uses them
// as they are, without this object's matrix.
void NodeUnlockTrail::Awake() {
    for (const auto& point : TrailWorldPoints)
        if (point) points_.push_back(point->Position());
}

void NodeUnlockTrail::Draw(engine::Painter& painter, const DrawContext& context) const {
    std::vector<GroundPainter::Step> steps;
    for (const Vec3& point : points_) steps.push_back({point, width, 0.7f, Tint(context)});
    DrawLine(painter, sprite, steps);
}

}  // namespace game
