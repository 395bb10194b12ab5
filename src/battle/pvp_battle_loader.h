#pragma once
// Brings the player into a battle of the arena, and out of it: as BattleLoader does in the story, but there is no
// battle to choose, nobody talks, and the game may play for him from the first move on.

#include "battle/battle_loader.h"

namespace game {

class PvPBattleLoader final : public BattleLoaderBase<PvPBattleLoader, State::BattlePvP> {
public:
    engine::Event<const BattleLoader::BattleLoadedArgs&> BattleStartedEvent;  // the first move is open

    static void Leave();  // back to where the player came from

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override { return UnloadScenes(CombatScene, CollectionScene); }
    void OnExitState(State::BattlePvP, State::Type nextState) override;

    DESCRIBE(PvPBattleLoader)

private:
    engine::Routine PostLoadBattle() override;
};

}  // namespace game
