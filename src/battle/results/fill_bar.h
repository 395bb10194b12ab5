#pragma once
// A bar that fills by the amount gained, and starts again from empty for each further level. On the timeline of a
// result screen it follows the timeline; when the whole amount is shown, it skips the rest of its clip, unless other
// clips overlap it. Elsewhere it runs alone:
//
//   bar->Initialise(40, {100, 120}, 90);      from 40 of 100 to 30 of 120 on the next level
//   bar->SetMaxFillTime(1);                   otherwise the whole amount appears at once
//   bar->StartAddValue();

#include <vector>

#include "content/util/scene_helpers.h"
#include "engine/actor/director.h"
#include "engine/data/curve_fields.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class FillBar : public engine::Component, public engine::ITimelineTarget, public IOrvanePlayableBase {
public:
    engine::Ref<engine::Image> FillBarImage;
    // On a timeline, this is the progress through all levels together. Without one, it only changes the speed.
    engine::Curve FillProgressCurve = engine::Curve::EaseInOut(0, 0, 1, 1);

    // maxValues: the maximum of each level that the bar reaches, the current level first.
    virtual void Initialise(float initialValue, std::vector<float> maxValues, float amountToAdd);
    virtual void SetFillFromTimeline(float time);  // time: seconds since the clip began
    virtual void OnBarFull() {}
    virtual void OnValueAdd(float value, float maxValue) {}

    // On a timeline, filling the bar once takes `maxFillTime` seconds, and several levels take no longer than that.
    // Elsewhere, the time also depends on the curve.
    void SetMaxFillTime(float maxFillTime);
    void SetValue(float value, float max) { SetFill(value / max); }
    void Reset();
    void StartAddValue();
    void CheckForTimelineJump();
    void ForceCompleteBar();

    bool WillPlay() const override { return GetObject()->ActiveInHierarchy() && FullFillTime > 0; }
    bool SkippingEnabled() const override { return skipping_enabled_; }
    void SetSkippingEnabled(bool enabled) override { skipping_enabled_ = enabled; }

    void DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) override;
    void OutsideClip(engine::Director& director, const engine::TimelineClip& clip) override;

    // ---- What is to be filled ----
    std::vector<float> MaxValues;
    float InitialValue = 0, InitialNormalizedValue = 0, AmountToAdd = 0;
    float FullFillTime = 0;          // seconds
    float FullFillCount = 0;         // in bar lengths
    float FullFillValueDivider = 0;  // sum of the maxima of all levels that the bar touches

    DESCRIBE(FillBar, base(engine::Component), fields(FillBarImage, FillProgressCurve), method(StartAddValue))

private:
    void Bind(engine::Director& director, const engine::TimelineClip& clip);
    void SetFill(float part);
    void ShowProgress(double gained);  // in bar lengths
    engine::Routine AddValue();

    engine::Ref<engine::Director> OwningDirector;
    float TimelineClipDuration = 0, TimelineClipEndTime = 0;
    double last_seen_ = 0;  // the timeline's position at the last call; a smaller one means that it was restarted
    size_t levels_passed_ = 0;
    bool skipping_enabled_ = true, is_in_clip_ = false;
    engine::TaskHandle filling_;
};

class BattleResultPlayerXPBar final : public FillBar {
public:
    engine::Ref<engine::Object> LevelUpImage, LevelUpText, LevelUpFX;
    engine::Ref<engine::Text> XPText, GainedText, PlayerLevelText;
    int PlayerLevel = 0;

    void Initialise(float initialValue, std::vector<float> maxValues, float amountToAdd) override;
    void OnBarFull() override;

    DESCRIBE(BattleResultPlayerXPBar, base(FillBar),
             fields(LevelUpText, LevelUpFX, XPText, GainedText, PlayerLevelText), optional(LevelUpImage))

private:
    bool BarFilled = false;  // the level-up is celebrated only once, however many levels were gained
};

class BattleResultMonsterXPBar final : public FillBar {
public:
    engine::Ref<engine::Object> LevelUpText;
    engine::Ref<engine::Text> XPText;

    void OnBarFull() override;

    DESCRIBE(BattleResultMonsterXPBar, base(FillBar), fields(LevelUpText, XPText))
};

class BattleResultQuestProgressBar final : public FillBar {
public:
    engine::Ref<engine::Text> QuestText, ValueText;
    engine::Ref<engine::Object> CompleteImage;

    void Initialise(float initialValue, std::vector<float> maxValues, float amountToAdd) override;
    void OnBarFull() override;
    void OnValueAdd(float value, float maxValue) override;

    DESCRIBE(BattleResultQuestProgressBar, base(FillBar), fields(ValueText, CompleteImage), optional(QuestText))
};

}  // namespace game
