#pragma once
// Tool tips: short explanations that open beside the thing they explain, one at a time. The next tap only closes them.
//
//   ToolTipManager::Instance()->Show("TOOLTIP_REWARD_KEY", icon);             an element of a screen
//   ToolTipManager::Instance()->ShowFromWorldObject("TOOLTIP_KEYS", chest, 80, camera);
//   "ToolTipComponent": "TOOLTIP_REWARD_KEY"                                  on a button, without any code

#include "core/base/listeners.h"
#include "engine/ui/button.h"
#include "engine/ui/gesture.h"
#include "navigation/state_handlers.h"
#include "ui/popups/tool_tip.h"

namespace game {

class ToolTipManager final : public ListenerHandlerSingleton<ToolTipManager, IStateHandler<State::All>> {
public:
    // Pass `canvasOfTarget` if that canvas has its own camera. With `ignoreMaxWidth`, the bubble may be as wide as the
    // screen.
    void Show(const std::string& message, const engine::Component* target, engine::Color color = {},
              bool requireLocalisation = true, const engine::Canvas* canvasOfTarget = nullptr,
              bool ignoreMaxWidth = false);
    // Shows a tool tip at an object in the world. `yOffset` moves it up, in units of the interface, not of the world.
    void ShowFromWorldObject(const std::string& message, const engine::Object* target, float yOffset,
                             const engine::Camera* cameraToUse, engine::Color color = {},
                             bool requireLocalisation = true, bool ignoreMaxWidth = false);

    void CloseIfShowing();
    void Close();
    bool IsShowing = false;  // from the end of the opening animation to the end of the closing one
    bool IsTransitioning() const { return ShowHandle || CloseHandle; }

    // For the input gate. Returns false if the tap must be ignored: while a tool tip opens or closes, and if one is
    // open, which this tap closes.
    static bool PermitInput();

    void InitialiseToolTip();
    engine::Ref<engine::Canvas> Canvas;
    engine::Ref<ToolTip> CurrentToolTip;
    // Draws tool tips with another camera, until ResetCamera().
    void SetCamera(engine::Ref<engine::Camera> newCam);
    void ResetCamera() { SetCamera(DefaultCamera); }

    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(ToolTipManager, base(engine::Component), fields(Canvas, ScreenBounds, ToolTipPrefab))

private:
    void OnAwake() override;
    void Open(std::string message, ScreenCorners target, engine::Color color, bool localise, bool ignoreMaxWidth);
    engine::Routine ShowRoutine(std::string message, ScreenCorners target, engine::Color color, bool ignoreMaxWidth);
    engine::Routine CloseRoutine();

    engine::Ref<engine::RectTransform> ScreenBounds;
    engine::Ref<ToolTip> ToolTipPrefab;
    engine::Ref<engine::Camera> DefaultCamera;
    engine::TaskHandle ShowHandle, CloseHandle;
    engine::TapGesture beside_;
};

// Opens a tool tip when the button on the same object is tapped.
class ToolTipComponent final : public engine::Component {
public:
    std::string MessageKey;
    engine::Color TextColor;
    engine::Ref<engine::Canvas> CanvasOfTarget;

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(ToolTipComponent, base(engine::Component), fields(MessageKey, TextColor), optional(CanvasOfTarget))

private:
    void HandleClick();

    engine::Ref<engine::Button> Button;
};

}  // namespace game
