#pragma once
// The curtain that falls before and after a fight in the arena: it shows who meets whom.

#include "arena/battle_player.h"
#include "core/base/singleton.h"
#include "engine/core/event.h"

namespace game {

class ArenaScreenTransition final : public MonoSingleton<ArenaScreenTransition> {
public:
    engine::Routine StartIntro();  // over at once while it is down
    engine::Routine StartOutro();
    bool IsTransitionActive() const { return is_active_; }  // from the begin of the intro to the end of the outro
    bool Intro() const { return intro_; }
    bool Outro() const { return outro_; }

    engine::Event<> ScreenIntroBeginEvent, ScreenIntroCompleteEvent, ScreenOutroCompleteEvent;

    void SetPlayer();
    void SetOpponent();
    void ClearImages();

    // ---- Called by the animation ----
    void ScreenIntroComplete();
    void ScreenOutroComplete();

private:
    void OnSingletonDestroy() override;

    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<BattlePlayer> Player, Opponent;
    bool is_active_ = false, intro_ = false, outro_ = false;

    DESCRIBE(ArenaScreenTransition, base(engine::Component), fields(AnimatorComponent, Player, Opponent),
             method(ScreenIntroComplete, ScreenOutroComplete))
};

}  // namespace game
