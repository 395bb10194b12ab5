#pragma once
// Keeps the player company while the game loads: creatures on the shore, light-hearted texts that take turns, and
// music. It comes when the name of the game has been read, if the game isn't there by then, and goes by itself when
// everything is loaded. A new player's first steps let it go (see initial_save_handler.h).

#include <deque>

#include "core/base/singleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class LoadingScreen final : public MonoSingleton<LoadingScreen> {
public:
    void Awake() override;
    void EarlyShow();  // the texts, as soon as there are any
    void Show();       // all of it
    engine::Routine ShowHintText();
    void Cleanup();  // ends it

    float GroupFadeTime = 1;     // how much of its fading in happens in a second
    float CuteTextInterval = 2;  // seconds

    DESCRIBE(LoadingScreen, base(engine::Component),
             fields(GroupFadeTime, CuteTextInterval, Group, SkeletalAnims, OverlayCanvas, SafeOverlayCanvas, UserIDText,
                    HintText, CuteText, SpinnerText))

private:
    engine::Routine Appear();
    engine::Routine Leave();
    engine::Routine ShowCompany();
    engine::Routine ShowCoroutine();
    engine::Routine ShowUserIDCoroutine();
    engine::Routine ShowCuteText();
    engine::Routine ShowSpinnerText();
    void PickCuteText();
    void ShowNextCuteText();
    void CheckInitialTutorial();

    engine::Ref<engine::CanvasGroup> Group;
    std::vector<engine::Ref<engine::Object>> SkeletalAnims;  // the creatures
    engine::Ref<engine::Object> OverlayCanvas, SafeOverlayCanvas;
    engine::Ref<engine::Text> UserIDText, HintText, CuteText, SpinnerText;

    std::deque<std::string> CuteTextKeyOrder;  // text ids, the next one first
    TimerManager::TimerHandle CuteTextTimer;
};

}  // namespace game
