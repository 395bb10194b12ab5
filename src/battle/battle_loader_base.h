#pragma once
// What brings the player into a battle and out of it, in the story and in the arena alike. The fight and the board are
// two scenes beside each other, which know each other by events alone (battle_links.h).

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
    bool IsPostBattleInitialized = false;  // all is loaded, and the first move is open
    engine::Ref<engine::Scene> CombatScene, CollectionScene;

    engine::Routine UnloadCollectionScene();  // the board goes before the fight does

protected:
    ~BattleScenes() = default;

    engine::Routine LoadScenes(std::string fight);
    bool AreScenesLoaded() const;  // with a fight and a board in them
    engine::Routine LinkBoard(int config, std::string spawnTableOverride);  // with the fight, once both are ready
    engine::Routine UnloadScenes(engine::Ref<engine::Scene> first, engine::Ref<engine::Scene> then);
    virtual void Unlink();

    virtual engine::Routine PostLoadBattle() = 0;  // the curtain opens
    static bool CanBegin();                        // else the log says why
    static void GiveFirstMove();                   // to the player, or to the computer if he has left it to that
    void TakeDown(engine::Component& loader);

private:
    engine::Async<void> unloading_ = engine::Arrived();  // one scene after the other
};

template <class T, class S>
class BattleLoaderBase : public ListenerHandlerSingleton<T, IStateHandler<S>, IStateDataHandler<S>>,
                         public BattleScenes {
public:
    int StateListenerPriority(S) const override { return -1; }  // after those who are in the battle
    void OnEnterState(S, State::Type) override { this->Start(PostLoadBattle()); }
    void OnExitState(S, State::Type) override {
        this->StopAllTasks();
        TakeDown(*this);
    }
};

}  // namespace game
