#pragma once
// Short explanations that open beside what was pressed, one at a time. The next tap, wherever it goes, closes it.
//
//   ToolTipManager::Instance()->Show("TOOLTIP_REWARD_KEY", icon);             an element of a screen
//   ToolTipManager::Instance()->ShowFromWorldObject("TOOLTIP_KEYS", chest, 80, camera);
//   "ToolTipComponent": "TOOLTIP_REWARD_KEY"                                  a button that has one, without any code

#include "core/base/listeners.h"
#include "engine/ui/button.h"
#include "engine/ui/gesture.h"
#include "navigation/state_handlers.h"
#include "ui/popups/tool_tip.h"

namespace game {

class ToolTipManager final : public ListenerHandlerSingleton<ToolTipManager, IStateHandler<State::All>> {
public:
    // The target's canvas counts where it has a camera of its own. Words are limited in width, unless told otherwise.
    void Show(const std::string& message, const engine::Component* target, engine::Color color = {},
              bool requireLocalisation = true, const engine::Canvas* canvasOfTarget = nullptr,
              bool ignoreMaxWidth = false);
    // Above something in the world, by so many units.
    void ShowFromWorldObject(const std::string& message, const engine::Object* target, float yOffset,
                             const engine::Camera* cameraToUse, engine::Color color = {},
                             bool requireLocalisation = true, bool ignoreMaxWidth = false);
    // Below an element, and gone by itself after some seconds: where a fight goes on above it meanwhile.
    void ShowInPassing(const std::string& message, const engine::Component* target);

    void CloseIfShowing();
    void Close();
    bool IsShowing = false;  // a tip has opened
    bool IsTransitioning() const { return ShowHandle || CloseHandle; }

    // For the gate: a tap closes what is shown, and presses what it hits. While one is opening, nothing can be pressed.
    static bool PermitInput();

    void InitialiseToolTip();
    engine::Ref<engine::Canvas> Canvas;
    engine::Ref<ToolTip> CurrentToolTip;
    // Draws it with another camera for a while.
    void SetCamera(engine::Ref<engine::Camera> newCam);
    void ResetCamera() { SetCamera(DefaultCamera); }

    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(ToolTipManager, base(engine::Component), fields(Canvas, ScreenBounds, ToolTipPrefab))

private:
    void OnAwake() override;
    void Open(std::string message, ScreenCorners target, engine::Color color, bool localise, bool ignoreMaxWidth);
    engine::Routine ShowRoutine(std::string message, ScreenCorners target, engine::Color color, bool ignoreMaxWidth);
    engine::Routine CloseRoutine();
    engine::Routine CloseLater();
    void CloseForTap();
    bool WasJustClosed(const engine::Object* target);

    engine::Ref<engine::RectTransform> ScreenBounds;
    engine::Ref<ToolTip> ToolTipPrefab;
    engine::Ref<engine::Camera> DefaultCamera;
    engine::TaskHandle ShowHandle, CloseHandle, passing_;
    engine::TapGesture beside_;
    engine::Ref<const engine::Object> target_;  // of the last one
    double closed_by_tap_ = -1;
};

// Lets the button beside it open a tool tip.
class ToolTipComponent final : public engine::Component {
public:
    std::string MessageKey;
    engine::Color TextColor;
    engine::Ref<engine::Canvas> CanvasOfTarget;

    void Awake() override;
    void OnDestroy() override;

    DESCRIBE(ToolTipComponent, base(engine::Component), fields(MessageKey, TextColor, CanvasOfTarget))

private:
    void HandleClick();

    engine::Ref<engine::Button> Button;
};

}  // namespace game
