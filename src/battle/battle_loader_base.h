#pragma once
// Base of the loaders for story and arena battles. Combat and board are two scenes that are loaded side by side;
// battle_links.h connects them.

#include <optional>
#include <string>

#include "combat/team/friendling_option_data.h"
#include "core/base/listeners.h"
#include "engine/core/scene.h"
#include "navigation/state_handlers.h"

namespace game {

class BattleScenes {
public:
    std::optional<FriendlingOptionData> Friendling;
    bool IsPostBattleInitialized = false;  // the opening is over; stays set until the next battle
    engine::Ref<engine::Scene> CombatScene, CollectionScene;

    engine::Routine UnloadCollectionScene();  // unloads the board while the combat scene stays

protected:
    ~BattleScenes() = default;

    engine::Routine LoadScenes(std::string fight);
    bool AreScenesLoaded() const;  // both scenes, with a combat system and a board
    engine::Routine LinkBoard(int config, std::string spawnTableOverride);  // initialises the board, then links events
    engine::Routine UnloadScenes(engine::Ref<engine::Scene> first, engine::Ref<engine::Scene> then);
    virtual void Unlink();

    virtual engine::Routine PostLoadBattle() = 0;  // plays the opening, up to the first move
    static bool CanBegin();                        // false if loading has failed; the log says why
    static void GiveFirstMove();                   // to the player, or to auto play if it is on
    void TakeDown(engine::Component& loader);

private:
    engine::Async<void> unloading_ = engine::CompletedAsync();  // the latest unloading; the next one waits for it
};

template <class T, class S>
class BattleLoaderBase : public ListenerHandlerSingleton<T, IStateHandler<S>, IStateDataHandler<S>>,
                         public BattleScenes {
public:
    int StateListenerPriority(S) const override { return -1; }  // called after the listeners inside the battle
    void OnEnterState(S, State::Type) override { this->Start(PostLoadBattle()); }
    void OnExitState(S, State::Type) override {
        this->StopAllTasks();
        TakeDown(*this);
    }
};

}  // namespace game
