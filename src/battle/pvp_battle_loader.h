#pragma once
// Brings the player into a battle of the arena, and out of it: as BattleLoader does in the story, but there is no
// battle to choose, nobody talks, and nobody switches off who plays for him.

#include <memory>
#include <optional>

#include "battle/battle_loader.h"

namespace game {

class PvPBattleLoader final : public ListenerHandlerSingleton<PvPBattleLoader, IStateHandler<State::BattlePvP>,
                                                              IStateDataHandler<State::BattlePvP>> {
public:
    engine::Event<const BattleLoader::BattleLoadedArgs&> BattleStartedEvent;  // the first move is open

    std::optional<FriendlingOptionData> Friendling;
    bool IsPostBattleInitialized = false;  // all is loaded, and the first move is open
    engine::Ref<engine::Scene> CombatScene, CollectionScene;

    engine::Routine UnloadCollectionScene();  // the board goes before the fight does
    static void Leave();                      // back to where he came from

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    int StateListenerPriority(State::BattlePvP) const override { return -1; }  // after those who are in the battle
    void OnEnterState(State::BattlePvP, State::Type previousState) override;
    void OnExitState(State::BattlePvP, State::Type nextState) override;

    DESCRIBE(PvPBattleLoader)

private:
    engine::Routine PostLoadBattle();

    engine::Async<void> unloading_ = engine::Arrived();  // one scene after the other
};

}  // namespace game
