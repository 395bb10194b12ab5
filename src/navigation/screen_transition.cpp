/*
 * Starts the mask's transition when the curtain closes and again when it opens, and can hand the
 * curtain's canvas to another camera. Awake notes the canvas's own camera and distance, which
 * ResetCamera later puts back.
 */
#include "navigation/screen_transition.h"

#include "data/layer/data_layer.h"

namespace game {

using engine::Ref;

SYSTEM(ScreenTransition)
REGISTER(TransitionButton)

void ScreenTransition::Awake() {
    ForceInitSingleton();
    if (!BaseCanvas) return;
    DefaultCamera = BaseCanvas->WorldCamera();
    DefaultPlaneDistance = BaseCanvas->PlaneDistance();
}

void ScreenTransition::OnSingletonDestroy() {
    Curtain::Destroyed();
    MonoSingleton::OnSingletonDestroy();
}

void ScreenTransition::OnIntro() {
    if (MaskController) MaskController->StartTransition(true);
}
void ScreenTransition::OnOutro() {
    if (MaskController) MaskController->StartTransition(false);
}

void ScreenTransition::SetCamera(Ref<engine::Camera> camera, float planeDistance) {
    if (!BaseCanvas) return;
    BaseCanvas->SetWorldCamera(camera);
    BaseCanvas->SetPlaneDistance(planeDistance);
}
void ScreenTransition::ResetCamera() {
    SetCamera(DefaultCamera, DefaultPlaneDistance);
}

void ScreenTransition::ShowPictures() {
    // Until the user data is there, the pictures stay as they are.
    if (DataLayer::IsNull() || !DataLayer::UserDataInitialised) return;
    // A negative starter_pid means that no creature has been chosen yet; 0 already counts as
    // chosen.
    const bool chosen = DataLayer::Instance()->UserGameData->starter_pid >= 0;
    for (const Ref<engine::Object>& picture : AfterStarterMonster)
        if (picture) picture->SetActive(chosen);
    for (const Ref<engine::Object>& picture : BeforeStarterMonster)
        if (picture) picture->SetActive(!chosen);
}

}  // namespace game
