#pragma once
// The transition to a battle in the arena. It covers the screen with the cards of both players.

#include "arena/battle_player.h"
#include "core/base/singleton.h"
#include "core/curtain.h"

namespace game {

class ArenaScreenTransition final : public MonoSingleton<ArenaScreenTransition>, public Curtain {
public:
    void SetPlayer();
    void SetOpponent();
    void ClearImages();

private:
    void ShowPictures() override;
    void OnIntro() override;
    void OnOpen() override { ClearImages(); }
    void OnSingletonDestroy() override;

    engine::Ref<BattlePlayer> Player, Opponent;

    DESCRIBE(ArenaScreenTransition, base(engine::Component), base(Curtain), fields(Player, Opponent))
};

}  // namespace game
