/*
 * Opens and closes one shared ToolTip and decides whether a tap may pass meanwhile. Both ways to
 * show one turn the target into four screen corners and hand them to Open, which starts
 * ShowRoutine. The two task handles stand for a tool tip in motion and IsShowing for one that is
 * fully open; PermitInput reads all three. Leaving a state stops the routines and resets the
 * bubble at once.
 */
#include "ui/popups/tool_tip_manager.h"

#include "content/localisation/localise.h"
#include "core/input_gate.h"
#include "engine/platform/device.h"
#include "engine/scene/template.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;
using engine::Vec3;

namespace game {

SYSTEM(ToolTipManager)
REGISTER(ToolTipComponent)

// Scrolling with the mouse wheel could move the target away from its tool tip.
static bool PermitDrag() {
    if (!ToolTipManager::IsNull()) ToolTipManager::Instance()->CloseIfShowing();
    return true;
}

// Initialising this constant is what registers the two functions with the input gate; its value
// isn't read here.
[[maybe_unused]] static const bool kToolTipFilterIsSet =
    EventSystemSingleton::SetFilter(EventSystemSingleton::InputFilter::ToolTip,
                                    {[](std::string_view) { return ToolTipManager::PermitInput(); }, &PermitDrag});

// ---- Opening ----

void ToolTipManager::OnAwake() {
    // Kept before SetCamera can replace it, so that ResetCamera has something to return to.
    if (Canvas) DefaultCamera = Canvas->WorldCamera();
    // Taps on elements of the interface arrive in PermitInput(). This gesture is for taps beside them.
    beside_.Changed.Add(this, [](const engine::Gesture&) { PermitInput(); });
    engine::Gestures::Add(beside_);
}

void ToolTipManager::InitialiseToolTip() {
    // The copy is made at first use and then kept. The bounds and the canvas below are set again
    // on each call, so a changed safe area takes effect with the next tool tip.
    if (!CurrentToolTip && ToolTipPrefab) CurrentToolTip = engine::Copy(ToolTipPrefab, ScreenBounds->GetObject());
    if (!CurrentToolTip) return;
    const engine::Rect safe = engine::Device().safe_area;
    // The order is that of ScreenCorners; ToolTip reads index 0 as the low corner and index 2 as
    // the high one.
    CurrentToolTip->SetScreenBounds(
        {Vec3(safe.x, safe.y), {safe.x, safe.Top()}, {safe.Right(), safe.Top()}, {safe.Right(), safe.y}});
    CurrentToolTip->SetCanvas(Canvas);
}

void ToolTipManager::Show(const std::string& message, const engine::Component* target, engine::Color color,
                          bool requireLocalisation, const engine::Canvas* canvasOfTarget, bool ignoreMaxWidth) {
    const engine::RectTransform* rect = target ? target->Get<engine::RectTransform>() : nullptr;
    if (!rect || !Canvas) return;
    const engine::Canvas* shown_on = canvasOfTarget ? canvasOfTarget : Canvas.Get();
    ScreenCorners corners = rect->WorldCorners();
    for (Vec3& corner : corners) {
        // Projected with the camera of the canvas the target is on, while the depth comes from the
        // canvas of the tool tips, where the bubble is drawn.
        corner = engine::WorldToScreen(shown_on->WorldCamera(), corner);
        corner.z = Canvas->PlaneDistance();
    }
    Open(message, corners, color, requireLocalisation, ignoreMaxWidth);
}

void ToolTipManager::ShowFromWorldObject(const std::string& message, const engine::Object* target, float yOffset,
                                         const engine::Camera* cameraToUse, engine::Color color,
                                         bool requireLocalisation, bool ignoreMaxWidth) {
    if (!Canvas) return;
    ScreenCorners corners{};
    if (cameraToUse && target) {
        const Vec3 place = cameraToUse->WorldToScreen(target->Position());
        // The target is a single point, so all four corners are equal. An offset of 80 units at a
        // scale of 2 raises it by 160 pixels.
        corners.fill({place.x, place.y + yOffset * Canvas->ScaleFactor(), Canvas->PlaneDistance()});
    }
    Open(message, corners, color, requireLocalisation, ignoreMaxWidth);
}

// Interrupts a tool tip that is still opening or closing.
void ToolTipManager::Open(std::string message, ScreenCorners target, engine::Color color, bool localise,
                          bool ignoreMaxWidth) {
    InitialiseToolTip();
    if (!CurrentToolTip) return;
    ShowHandle.Stop();
    // A closing routine left running would clear IsShowing and work against the bubble that now
    // opens.
    CloseHandle.Stop();
    if (localise) message = LocaliseOr(message, message);
    ShowHandle = Start(ShowRoutine(std::move(message), target, color, ignoreMaxWidth));
}

// Takes its arguments by value because it goes on running after Open has returned, when references
// to Open's locals would dangle.
Routine ToolTipManager::ShowRoutine(std::string message, ScreenCorners target, engine::Color color,
                                    bool ignoreMaxWidth) {
    ZXAudioManager::PlayOneShot(SoundEvent::Tooltip);
    co_await CurrentToolTip->Show(std::move(message), target, color, ignoreMaxWidth);
    IsShowing = true;
}

// ---- Closing ----

bool ToolTipManager::PermitInput() {
    if (IsNull()) return true;
    ToolTipManager& self = *Instance();
    // Must come before the test of IsShowing, which stays true during the closing animation.
    // Otherwise each further tap would start the closing again.
    if (self.IsTransitioning()) return false;
    if (!self.IsShowing) return true;
    self.Close();
    return false;
}

void ToolTipManager::CloseIfShowing() {
    // A tool tip that is still opening counts too. One that is already closing is left alone, or
    // repeated scrolling would restart its animation each time.
    if ((IsShowing || ShowHandle) && !CloseHandle) Close();
}

void ToolTipManager::Close() {
    if (!CurrentToolTip) return;
    ShowHandle.Stop();
    CloseHandle.Stop();
    CloseHandle = Start(CloseRoutine());
}

Routine ToolTipManager::CloseRoutine() {
    co_await CurrentToolTip->Close();
    IsShowing = false;
}

void ToolTipManager::OnExitState(State::All, State::Type nextState) {
    ShowHandle.Stop();
    CloseHandle.Stop();
    // A stopped CloseRoutine doesn't reach the line that clears this, so it is cleared here.
    // Otherwise the next tap would be swallowed for a bubble that is gone.
    IsShowing = false;
    if (CurrentToolTip) CurrentToolTip->ForceReset();
}

void ToolTipManager::SetCamera(engine::Ref<engine::Camera> newCam) {
    if (!Canvas) return;
    Canvas->SetWorldCamera(newCam);
    // Creates the bubble if there is none yet, and hands it the canvas and the safe area again.
    InitialiseToolTip();
}

// ---- ToolTipComponent ----

void ToolTipComponent::Awake() {
    Button = Get<engine::Button>();
    if (Button) Button->Clicked.Add(this, &ToolTipComponent::HandleClick);
}

void ToolTipComponent::OnDestroy() {
    if (Button) Button->Clicked.Remove(this, &ToolTipComponent::HandleClick);
}

void ToolTipComponent::HandleClick() {
    // The component passes itself as the target, so the bubble is placed by the rectangle of the
    // button's own object.
    ToolTipManager::Instance()->Show(MessageKey, this, TextColor, true, CanvasOfTarget);
}

}  // namespace game
