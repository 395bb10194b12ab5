/*
 * Covers the screen, locks input, and later undoes both. StartIntro and StartOutro each start an
 * animation and the mask, then wait on a flag that the animation clears through
 * ScreenIntroComplete or ScreenOutroComplete, so the mask's own duration ends neither. Input stays
 * locked from the intro to the end of the outro that follows it.
 */
#include "core/state/screen_transition.h"

#include "core/input_gate.h"
#include "core/state/transition_mask_controller.h"
#include "data/layer/data_layer.h"
#include "engine/core/scene.h"
#include "engine/draw/workshop.h"

namespace game {

using engine::Ref;
using engine::Routine;
using engine::Until;

SYSTEM(ScreenTransition)
REGISTER(TransitionButton)

namespace {

// What the curtain goes on by. Where its animation is missing, a stand-in reports in its place.
const engine::Expects<ScreenTransition> expects{{"start", {"ScreenIntroComplete"}},
                                                {"complete", {"ScreenOutroComplete"}}};

void PermitInput(bool permit) {
    EventSystemSingleton* gate = EventSystemSingleton::Instance();
    if (gate && gate->GlobalEventSystem) gate->GlobalEventSystem->SetEnabled(permit);
}

}  // namespace

void ScreenTransition::Awake() {
    ForceInitSingleton();
    if (!BaseCanvas) return;
    DefaultCamera = BaseCanvas->WorldCamera();
    DefaultPlaneDistance = BaseCanvas->PlaneDistance();
}

void ScreenTransition::OnSingletonDestroy() {
    if (is_active_ && !EventSystemSingleton::IsNull()) PermitInput(true);  // nobody else would
    ScreenIntroBeginEvent.Clear();
    ScreenIntroCompleteEvent.Clear();
    ScreenOutroCompleteEvent.Clear();
    MonoSingleton::OnSingletonDestroy();
}

// Whoever waits for the curtain runs these two: they may outlive it.

Routine ScreenTransition::StartIntro() {
    const Ref<ScreenTransition> self = this;
    if (is_active_) co_return;
    ShowStarterPictures();
    ScreenIntroBeginEvent.Raise();
    PermitInput(false);
    // Set before Play, so that a report arriving during that call would clear intro_ and not be
    // overwritten, which would leave the wait below without an end.
    is_active_ = intro_ = true;
    engine::Play(AnimatorComponent, "start", this);
    if (MaskController) MaskController->StartTransition(true);
    co_await Until([self] { return !self || !self->intro_; });
}

Routine ScreenTransition::StartOutro() {
    const Ref<ScreenTransition> self = this;
    outro_ = true;
    co_await Until([self] { return !self || !self->intro_; });  // whoever waits for the intro must get its end
    co_await Until([self] { return !self || engine::Workshop::Unfinished() == 0; });  // its pictures are being painted
    // The waits also end when the curtain is destroyed, so members may be touched only after this
    // check.
    if (!self) co_return;
    engine::Play(AnimatorComponent, "complete", this);
    if (MaskController) MaskController->StartTransition(false);
    // The animation may report while this runs; outro_ is then already false, and the next wait
    // has nothing left to wait for.
    co_await engine::Scene::FreeUnusedAssets();
    co_await Until([self] { return !self || !self->outro_; });
    if (!self) co_return;
    is_active_ = false;
    PermitInput(true);
}

void ScreenTransition::ScreenIntroComplete() {
    // Subscribers run before the flag falls, so they still see Intro() as true, and StartIntro's
    // caller goes on only after them.
    ScreenIntroCompleteEvent.Raise();
    intro_ = false;
}
void ScreenTransition::ScreenOutroComplete() {
    ScreenOutroCompleteEvent.Raise();
    outro_ = false;
}

void ScreenTransition::SetCamera(Ref<engine::Camera> camera, float planeDistance) {
    if (!BaseCanvas) return;
    BaseCanvas->SetWorldCamera(camera);
    BaseCanvas->SetPlaneDistance(planeDistance);
}
void ScreenTransition::ResetCamera() {
    SetCamera(DefaultCamera, DefaultPlaneDistance);
}

void ScreenTransition::ShowStarterPictures() {
    if (DataLayer::IsNull() || !DataLayer::UserDataInitialised) return;
    // Zero counts as chosen: 0 shows the After pictures and hides the Before ones, -1 does the
    // reverse.
    const bool chosen = DataLayer::Instance()->UserGameData->starter_pid >= 0;
    for (const Ref<engine::Object>& picture : AfterStarterMonster)
        if (picture) picture->SetActive(chosen);
    for (const Ref<engine::Object>& picture : BeforeStarterMonster)
        if (picture) picture->SetActive(!chosen);
}

}  // namespace game
