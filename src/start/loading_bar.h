#pragma once
// Climbs smoothly towards the reported progress. Unless it is forced, the bar never falls or jumps, but lags behind.

#include "core/base/singleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace game {

class LoadingBar final : public MonoSingleton<LoadingBar> {
public:
    void SetProgress(float progress, bool force);  // from 0 to 1; `force`: jumps there at once
    void Show(bool show);

    float TargetPercentage = 0, CurrentPercentage = 0;  // from 0 to 1
    float Speed = 0.9f;                                 // per second, if each frame lasts a physics step

    void OnStart() override;
    void Update() override;

    DESCRIBE(LoadingBar, base(engine::Component),
             fields(ProgressText, ProgressBar, ProgressBarRoot, StartPoint, EndPoint, ProgressIcon, Speed))

private:
    engine::Ref<engine::Text> ProgressText;
    engine::Ref<engine::Slider> ProgressBar;
    engine::Ref<engine::Object> ProgressBarRoot;
    engine::Ref<engine::Object> StartPoint, EndPoint, ProgressIcon;  // the icon moves from start to end
};

}  // namespace game
