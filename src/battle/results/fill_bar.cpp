/*
 * Turns a gain that may run over several levels into positions of a bar, and reports them to the
 * subclasses through OnValueAdd and OnBarFull. Initialise has to come first, because
 * SetMaxFillTime derives seconds and bar lengths from its values. On a timeline, Bind does this
 * when a run begins, and ShowProgress works out level and part anew from each position. Without
 * one, the AddValue routine walks through the levels frame by frame.
 */
#include "battle/results/fill_bar.h"

#include <algorithm>
#include <cmath>

#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Clamp01;

REGISTER(BattleResultPlayerXPBar)
REGISTER(BattleResultMonsterXPBar)
REGISTER(BattleResultQuestProgressBar)

namespace {

constexpr double kRoundingTolerance = 1e-5;  // in bar lengths, for sums of fractions of levels

}  // namespace

void FillBar::SetFill(float part) {
    if (FillBarImage) FillBarImage->SetFillAmount(part);
}

void FillBar::Initialise(float initialValue, std::vector<float> maxValues, float amountToAdd) {
    // An empty list changes nothing: values of an earlier call stay in force.
    if (maxValues.empty()) return;
    InitialValue = initialValue;
    MaxValues = std::move(maxValues);
    AmountToAdd = amountToAdd;
    InitialNormalizedValue = InitialValue / MaxValues[0];
    SetFill(InitialNormalizedValue);
    levels_passed_ = 0;
}

void FillBar::Reset() {
    levels_passed_ = 0;
    if (!MaxValues.empty()) SetValue(InitialValue, MaxValues[0]);
}

// With 40 of {100, 120}, a gain of 90 and a maxFillTime of 1, the first level takes 60 of 100,
// which is 0.6, and the second the other 30 of 120, which is 0.25. FullFillTime and FullFillCount
// become 0.85, and FullFillValueDivider 220. Whatever exceeds the last maximum is dropped.
void FillBar::SetMaxFillTime(float maxFillTime) {
    FullFillTime = FullFillValueDivider = FullFillCount = 0;
    if (MaxValues.empty()) return;
    const auto add = [&](float amount, float max) {
        const float part = Clamp01(amount / max);
        FullFillTime += part * maxFillTime;
        FullFillCount += part;
        FullFillValueDivider += max;
    };
    add(std::min(AmountToAdd, MaxValues[0] - InitialValue), MaxValues[0]);
    float remaining = MaxValues[0] - (InitialValue + AmountToAdd);  // if negative, this much is left for further levels
    for (size_t i = 1; remaining < 0 && i < MaxValues.size(); ++i) {
        const float amount = std::min(-remaining, MaxValues[i]);
        add(amount, MaxValues[i]);
        remaining += amount;
    }
    // Only the time is capped. Parts of 0.6 and 1 keep a FullFillCount of 1.6, so the bar moves
    // faster instead.
    FullFillTime = std::min(FullFillTime, maxFillTime);
}

// ---- On a timeline ----

void FillBar::Bind(engine::Director& director, const engine::TimelineClip& clip) {
    // Another director or a time that went back starts a new run. Within a run the times stay as
    // they are, so a later Initialise would not change them before the next one.
    const bool begins = OwningDirector != &director || director.Time() < last_seen_;
    last_seen_ = director.Time();
    if (!begins) return;
    OwningDirector = &director;
    TimelineClipDuration = float(clip.duration);
    TimelineClipEndTime = float(clip.End());
    is_in_clip_ = false;
    Reset();
    SetMaxFillTime(TimelineClipDuration);
}

void FillBar::DuringClip(engine::Director& director, const engine::TimelineClip& clip, float time) {
    Bind(director, clip);
    if (!std::exchange(is_in_clip_, true))
        SetSkippingEnabled(!UtilityMethods::CheckForOverlappingTracks(clip, director.timeline));
    SetFillFromTimeline(time);
}

void FillBar::OutsideClip(engine::Director& director, const engine::TimelineClip& clip) {
    Bind(director, clip);
    CheckForTimelineJump();
}

void FillBar::SetFillFromTimeline(float time) {
    // With nothing to gain, FullFillTime is 0. Returning here also keeps it from being a divisor
    // below.
    if (!WillPlay()) {
        if (skipping_enabled_ && OwningDirector) OwningDirector->SetTime(TimelineClipEndTime);
        return;
    }
    ShowProgress(double(FillProgressCurve.At(Clamp01(time / FullFillTime)) * FullFillCount));
    if (time > FullFillTime && FullFillTime < TimelineClipDuration && skipping_enabled_ && OwningDirector)
        OwningDirector->SetTime(TimelineClipEndTime);
}

void FillBar::CheckForTimelineJump() {
    // Before its clip the bar must keep the initial value, so only a time past the end completes
    // it. Repeated calls do not raise OnBarFull again, as levels_passed_ already holds the final
    // count.
    if (GetObject()->ActiveInHierarchy() && OwningDirector && OwningDirector->Time() > TimelineClipEndTime)
        ForceCompleteBar();
}

void FillBar::ForceCompleteBar() {
    ShowProgress(double(FullFillCount));
}

// Each full bar length is a level that was passed. After the last level in MaxValues the bar stays full.
void FillBar::ShowProgress(double gained) {
    if (MaxValues.empty()) return;
    // The tolerance lifts a sum that rounding left just below a whole number, so that the level
    // counts as passed; the part is computed without it. For 40 of 100 and a gain of 0.85 lengths,
    // the end is 0.4 + 0.85 = 1.25: one level passed, and 0.25 of the next, which is 30 of 120.
    const double lengths = double(InitialNormalizedValue) + gained + kRoundingTolerance;
    const size_t passed = size_t(std::max(lengths, 0.0)), level = std::min(passed, MaxValues.size() - 1);
    // Runs once whenever the count has risen since the last call, even if a jump passed two levels
    // together.
    if (passed > std::exchange(levels_passed_, passed)) OnBarFull();
    const float part = passed > level ? 1 : Clamp01(float(lengths - double(passed) - kRoundingTolerance));
    SetFill(part);
    OnValueAdd(MaxValues[level] * part, MaxValues[level]);
}

// ---- Without a timeline ----

void FillBar::StartAddValue() {
    if (!filling_ && !MaxValues.empty()) filling_ = Start(AddValue());
}

engine::Routine FillBar::AddValue() {
    static constexpr float kLeastPace = 0.05f;  // otherwise the bar would never begin to fill if the curve starts at 0
    const auto pace = [this](float t) { return std::max(FillProgressCurve.At(t), kLeastPace); };
    const auto seconds = [this](float amount) { return Clamp01(amount / FullFillValueDivider) * FullFillTime; };
    const auto show = [this](float value, float max) {
        SetValue(value, max);
        OnValueAdd(value, max);
    };
    float difference = MaxValues[0] - (InitialValue + AmountToAdd), t = 0;
    float addition = std::min(AmountToAdd, MaxValues[0] - InitialValue), time = seconds(addition);
    while (t <= 1 && time > 0) {
        show(engine::Lerp(InitialValue, InitialValue + addition, t), MaxValues[0]);
        t += pace(t) * engine::Clock::Delta() / time;
        co_await engine::NextFrame();
    }
    // The last step may carry t past 1, and without a time the loop is skipped, so the exact end
    // value is shown here.
    show(InitialValue + addition, MaxValues[0]);
    if (difference <= 0) OnBarFull();
    for (size_t i = 1; difference < 0 && i < MaxValues.size(); ++i) {
        addition = std::min(-difference, MaxValues[i]);
        time = pace(t) * seconds(addition);
        for (t = 0; t <= 1 && time > 0; t += engine::Clock::Delta() / time) {
            show(engine::Lerp(0.0f, addition, t), MaxValues[i]);
            co_await engine::NextFrame();
        }
        show(addition, MaxValues[i]);
        difference += addition;
        if (addition >= MaxValues[i]) OnBarFull();
    }
}

// ---- The player's experience ----

void BattleResultPlayerXPBar::Initialise(float initialValue, std::vector<float> maxValues, float amountToAdd) {
    FillBar::Initialise(initialValue, std::move(maxValues), amountToAdd);
    PlayerLevel = UtilityMethods::User()->lvl;
    if (PlayerLevelText) PlayerLevelText->SetContent(engine::ToText(PlayerLevel));
    BarFilled = false;
}

// Only Initialise clears BarFilled, so a restarted timeline does not celebrate again. The level is
// read from the user's record at this moment, not counted up from PlayerLevel.
void BattleResultPlayerXPBar::OnBarFull() {
    if (std::exchange(BarFilled, true)) return;
    SetShown(LevelUpImage, true);
    SetShown(LevelUpText, true);
    SetShown(XPText, false);
    SetShown(GainedText, false);
    SetShown(LevelUpFX, false);
    SetShown(LevelUpFX, true);
    if (PlayerLevelText) PlayerLevelText->SetContent(engine::ToText(*UtilityMethods::User()->lvl));
    ZXAudioManager::PlayOneShot(SoundEvent::LevelUp);
}

// ---- Experience of a creature, progress of a quest ----

void BattleResultMonsterXPBar::OnBarFull() {
    SetShown(LevelUpText, true);
    SetShown(XPText, false);
    ZXAudioManager::PlayOneShot(SoundEvent::LevelUp);
}

void BattleResultQuestProgressBar::Initialise(float initialValue, std::vector<float> maxValues, float amountToAdd) {
    FillBar::Initialise(initialValue, std::move(maxValues), amountToAdd);
    if (MaxValues.empty()) return;
    OnValueAdd(initialValue, MaxValues[0]);
    // Compares whole numbers, as the text shows them: 5 of 5.8 reads 5/5 and is complete, 4.6 of 5
    // reads 4/5 and is not.
    if (std::floor(initialValue) >= std::floor(MaxValues[0])) OnBarFull();
}

void BattleResultQuestProgressBar::OnBarFull() {
    SetShown(CompleteImage, true);
}

void BattleResultQuestProgressBar::OnValueAdd(float value, float maxValue) {
    if (ValueText)
        ValueText->SetContent(WriteCount(int(std::floor(value))) + "/" + WriteCount(int(std::floor(maxValue))));
}

}  // namespace game
