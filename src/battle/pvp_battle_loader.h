#pragma once
// Loads an arena battle and unloads it afterwards. Unlike in BattleLoader there is no battle to choose and no
// conversation.

#include "battle/battle_loader.h"

namespace game {

class PvPBattleLoader final : public BattleLoaderBase<PvPBattleLoader, State::BattlePvP> {
public:
    engine::Event<const BattleLoader::BattleLoadedArgs&> BattleStartedEvent;  // the opening is over

    static void Leave();  // opens the arena's screen

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override { return UnloadScenes(CombatScene, CollectionScene); }
    void OnExitState(State::BattlePvP, State::Type nextState) override;

    DESCRIBE(PvPBattleLoader)

private:
    engine::Routine PostLoadBattle() override;
};

}  // namespace game
