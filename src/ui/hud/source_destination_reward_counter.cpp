/*
 * Computes both shown numbers and the icon's place from the time within a timeline clip.
 * SetTimelineDrivenValues must come first, as it stores the initial values and the amount that the
 * later steps use. Each update starts from these initial values rather than from the numbers
 * shown, so the timeline may jump in either direction without adding up errors. Once the timeline
 * is past the clip, ForceComplete writes the final state.
 */
#include "ui/hud/source_destination_reward_counter.h"

#include "engine/base/number.h"

namespace game {

REGISTER(SourceDestinationRewardCounter)

void ShownNumber::Set(int value) {
    value_ = value;
    if (Text) Text->SetContent(std::to_string(value));
}

void SourceDestinationRewardCounter::SetTimelineDrivenValues(int sourceValue, int destinationValue,
                                                             int valueFromSourceToDestination, int counterIncremenets,
                                                             int animIncrement) {
    source_.Set(InitialSourceValue = sourceValue);
    destination_.Set(InitialDestinationValue = destinationValue);
    AmountToMove = valueFromSourceToDestination;
    // At least one step and one flight, because both counts are used as divisors.
    CounterIncrements = std::max(counterIncremenets, 1);
    AnimIncrements = std::max(animIncrement, 1);
    if (AnimTransform && SourceTransform)
        AnimTransform->GetObject()->SetPosition(SourceTransform->GetObject()->Position());
    // ForceComplete hides the icon, so it must be shown again for the next use.
    if (AnimImage) AnimImage->GetObject()->SetActive(true);
}

// Takes the duration from the first clip only; the director's other clips don't change it.
void SourceDestinationRewardCounter::Bind(engine::Director& director, const engine::TimelineClip& clip) {
    if (OwningDirector == &director) return;
    OwningDirector = &director;
    TimelineClipDuration = float(clip.duration);
    TimelineClipEndTime = float(clip.End());
}

void SourceDestinationRewardCounter::DuringClip(engine::Director& director, const engine::TimelineClip& clip,
                                                float time) {
    Bind(director, clip);
    AddValueFromTimeline(time);
}
void SourceDestinationRewardCounter::OutsideClip(engine::Director& director, const engine::TimelineClip& clip) {
    Bind(director, clip);
    CheckForTimelineJump();
}

// The source drops at the beginning of each step; the destination rises at its end.
void SourceDestinationRewardCounter::AddValueFromTimeline(float timelineTime) {
    // If the object is hidden or there is nothing to move, the timeline goes straight to the end
    // of the clip.
    if (!GetObject()->ActiveInHierarchy() || AmountToMove == 0) {
        if (OwningDirector) OwningDirector->SetTime(TimelineClipEndTime);
        return;
    }
    if (TimelineClipDuration <= 0) return;
    const float steps = float(CounterIncrements), amount = float(AmountToMove);
    // Moving 100 in 4 steps during 2 seconds, 0.6 seconds give 1.2 steps. The source has then lost
    // 2 steps, or 50, and the destination has gained 1 step, or 25.
    const float step = timelineTime / (TimelineClipDuration / steps);
    source_.Set(InitialSourceValue - engine::RoundToInt(std::ceil(step) / steps * amount));
    destination_.Set(InitialDestinationValue + engine::RoundToInt(std::floor(step) / steps * amount));

    const float flights = timelineTime / (TimelineClipDuration / float(AnimIncrements));
    // Only the fraction counts, so each flight runs from 0 towards 1: 1.5 flights put the icon
    // halfway through its second one.
    PlaceIcon(flights - std::trunc(flights));
}

void SourceDestinationRewardCounter::PlaceIcon(float flight) {
    if (AnimTransform && SourceTransform && DestinationTransform) {
        const engine::Vec3 from = SourceTransform->GetObject()->Position(),
                           to = DestinationTransform->GetObject()->Position();
        // The offset curves are added to the straight line between the two places, which bends the
        // path.
        AnimTransform->GetObject()->SetPosition(engine::Lerp(from, to, ProgressCurve.At(flight)) +
                                                engine::Vec3(XOffsetCurve.At(flight), YOffsetCurve.At(flight)));
    }
    if (DestinationTransform) {
        const float scale = DestinationScaleCurve.At(flight);
        // Only width and height follow the curve; the depth scale is kept.
        const float depth = DestinationTransform->GetObject()->LocalScale().z;
        DestinationTransform->GetObject()->SetLocalScale({scale, scale, depth});
    }
    if (AnimImage) AnimImage->SetColor(AnimImage->Color().WithAlpha(AlphaCurve.At(flight)));
}

void SourceDestinationRewardCounter::CheckForTimelineJump() {
    // Outside the clip also means before it, when nothing may be completed yet.
    if (GetObject()->ActiveInHierarchy() && OwningDirector && OwningDirector->Time() > TimelineClipEndTime)
        ForceComplete();
}

void SourceDestinationRewardCounter::ForceComplete() {
    // Repeated calls give the same result, since the initial values don't change here.
    source_.Set(InitialSourceValue - AmountToMove);
    destination_.Set(InitialDestinationValue + AmountToMove);
    if (AnimTransform && DestinationTransform)
        AnimTransform->GetObject()->SetPosition(DestinationTransform->GetObject()->Position());
    if (AnimImage) AnimImage->GetObject()->SetActive(false);
}

}  // namespace game
