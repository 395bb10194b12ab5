#pragma once
// Entertains the player while the game loads: creatures on the shore, light-hearted texts that take turns, and music.
// It appears after the name of the game, unless the first screen is ready by then, and closes when that screen is
// ready. For a new player, InitialSaveHandler closes it when the map is open.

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
    void EarlyShow();  // shows the texts and the loading bar
    void Show();       // shows the whole screen
    engine::Routine ShowHintText();
    void Cleanup();  // closes the screen

    float GroupFadeTime = 1;     // how fast the creatures fade in: alpha per second
    float CuteTextInterval = 2;  // seconds

    DESCRIBE(LoadingScreen, base(engine::Component),
             fields(GroupFadeTime, CuteTextInterval, Group, SkeletalAnims, OverlayCanvas, UserIDText, CuteText,
                    SpinnerText),
             optional(SafeOverlayCanvas, HintText))

private:
    engine::Routine Appear();
    engine::Routine Leave();
    engine::Routine FadeInMonsters();
    engine::Routine ShowCoroutine();
    engine::Routine ShowUserIDCoroutine();
    engine::Routine ShowCuteText();
    engine::Routine ShowSpinnerText();
    void PickCuteText();
    void ShowNextCuteText();
    void CheckInitialTutorial();

    engine::Ref<engine::CanvasGroup> Group;                  // contains the creatures
    std::vector<engine::Ref<engine::Object>> SkeletalAnims;  // the creatures
    engine::Ref<engine::Object> OverlayCanvas, SafeOverlayCanvas;
    engine::Ref<engine::Text> UserIDText, HintText, CuteText, SpinnerText;

    std::deque<std::string> CuteTextKeyOrder;  // text ids, the next one first
    TimerManager::TimerHandle CuteTextTimer;
};

}  // namespace game
