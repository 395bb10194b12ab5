#pragma once
// Moves an amount from one shown number to another, step by step, while an icon flies between them. Driven by a
// timeline (see engine/actor/director.h); if the player skips it, the final numbers show at once.

#include "engine/actor/director.h"
#include "engine/scene/fields.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

// A number that is also written to Text, unless that is null.
class ShownNumber {
public:
    engine::Ref<engine::Text> Text;
    operator int() const { return value_; }
    void Set(int value);

private:
    int value_ = 0;
};

class SourceDestinationRewardCounter final : public engine::Component, public engine::ITimelineTarget {
public:
    int SourceValue() const { return source_; }
    int DestinationValue() const { return destination_; }

    // During the timeline's clip, the numbers change in `counterIncremenets` steps, and the icon flies `animIncrement`
    // times.
    void SetTimelineDrivenValues(int sourceValue, int destinationValue, int valueFromSourceToDestination,
                                 int counterIncremenets, int animIncrement);
    void AddValueFromTimeline(float timelineTime);
    void CheckForTimelineJump();
    void ForceComplete();

    void DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    DESCRIBE(SourceDestinationRewardCounter, base(engine::Component), stored(source_.Text, "SourceValueText"),
             stored(destination_.Text, "DestinationValueText"),
             fields(SourceTransform, DestinationTransform, AnimTransform, AnimImage, ProgressCurve, XOffsetCurve,
                    YOffsetCurve, AlphaCurve, DestinationScaleCurve))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    void PlaceIcon(float flight);

    ShownNumber source_, destination_;
    engine::Ref<engine::RectTransform> SourceTransform, DestinationTransform, AnimTransform;
    engine::Ref<engine::Image> AnimImage;
    engine::Curve ProgressCurve = engine::Curve::EaseInOut(0, 0, 1, 1), XOffsetCurve, YOffsetCurve,
                  AlphaCurve = engine::Curve::Constant(1), DestinationScaleCurve = engine::Curve::Constant(1);

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipDuration = 0, TimelineClipEndTime = 0;
    int AmountToMove = 0, InitialSourceValue = 0, InitialDestinationValue = 0;
    int CounterIncrements = 1, AnimIncrements = 1;
};

}  // namespace game
