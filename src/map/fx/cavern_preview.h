#pragma once
// For chapters that can be seen from afar before they are loaded: a cover that fades away, with or without fog, things
// that only show while the camera is within a range of heights above them, and a sign that the chapter is loading.

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"

namespace game {

class CavernPreviewCapController final : public engine::Component {
public:
    enum class DisplayStatus { Disabled, ShowFogged, ShowUnfogged };

    engine::Ref<engine::Object> FoggedPreviewCap, UnfoggedPreviewCap;
    engine::Ref<engine::Animator> LoadingWidgetAnimatorFogged, LoadingWidgetAnimatorUnfogged;
    DisplayStatus CapStatus = DisplayStatus::Disabled;
    bool IsTransitioning = false;
    float Opacity = 1;
    float Smoothing = 4;  // per second

    void SetDisplayStatus(DisplayStatus status);
    void FadeOutExternal();

    void OnEnable() override;
    void OnDisable() override { IsTransitioning = false; }

    DESCRIBE(CavernPreviewCapController, base(engine::Component),
             fields(FoggedPreviewCap, UnfoggedPreviewCap, LoadingWidgetAnimatorFogged, LoadingWidgetAnimatorUnfogged,
                    Smoothing),
             method(SetDisplayStatus, FadeOutExternal))

private:
    engine::Routine FadeOut(engine::Ref<engine::Object> cap);
    void SetOpacity(const engine::Object* cap, float opacity);

    engine::TaskHandle fading_;
};
DESCRIBE_ENUM(CavernPreviewCapController::DisplayStatus, Disabled, ShowFogged, ShowUnfogged)

class CavernOpaqueVisibilityController final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Object>> VisibilityObjects;
    float DistanceThresholdLower = 27, DistanceThresholdUpper = 27, DistanceOffset = 35;
    bool WithinLowerBounds = false, WithinUpperBounds = false;

    void OnStart() override { camera_ = engine::Object::FindWithTag("map_camera"); }
    void Update() override;

    DESCRIBE(CavernOpaqueVisibilityController, base(engine::Component),
             fields(VisibilityObjects, DistanceThresholdLower, DistanceThresholdUpper, DistanceOffset))

private:
    engine::Ref<engine::Object> camera_;
};

class CavernRoot final : public engine::Component {
public:
    engine::Ref<engine::Object> StreamingIndicator;

    void ShowStreamingIndicator() { Show(true); }
    void HideStreamingIndicator() { Show(false); }

    DESCRIBE(CavernRoot, base(engine::Component), fields(StreamingIndicator),
             method(ShowStreamingIndicator, HideStreamingIndicator))

private:
    void Show(bool show) {
        if (StreamingIndicator) StreamingIndicator->SetActive(show);
    }
};

}  // namespace game
