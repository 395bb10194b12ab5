/*
 * Keeps a target and a displayed value: SetProgress() moves the target, and Update() lets the
 * displayed value follow and copies it to the text, the slider and the icon.
 */
#include "start/loading_bar.h"

#include "engine/base/number.h"

namespace game {

SYSTEM(LoadingBar)

void LoadingBar::OnStart() {
    Show(true);
    TargetPercentage = 0;
}

void LoadingBar::SetProgress(float progress, bool force) {
    Show(true);
    TargetPercentage = progress;
    // Only this makes the bar fall, for example from 0.8 to 0.2, since Update() just climbs.
    if (force) CurrentPercentage = progress;
}

void LoadingBar::Show(bool show) {
    if (ProgressText) ProgressText->GetObject()->SetActive(show);
    if (ProgressBarRoot) ProgressBarRoot->SetActive(show);
}

void LoadingBar::Update() {
    // A fixed step instead of the frame's duration: the bar climbs just as smoothly while the machine is busy.
    if (CurrentPercentage < TargetPercentage)
        CurrentPercentage = std::min(CurrentPercentage + engine::Clock::PhysicsStep() * Speed, TargetPercentage);
    if (ProgressText) ProgressText->SetContent(std::to_string(engine::ToInt(CurrentPercentage * 100)) + "%");
    if (ProgressBar) ProgressBar->SetValue(CurrentPercentage);
    if (StartPoint && EndPoint && ProgressIcon) {
        // Linear between the points: from x = 100 to 300, a value of 0.25 gives 150.
        const float start = StartPoint->Position().x, end = EndPoint->Position().x;
        ProgressIcon->SetPosition({start + (end - start) * CurrentPercentage, ProgressIcon->Position().y});
    }
}

}  // namespace game
