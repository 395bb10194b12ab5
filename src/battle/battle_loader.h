#pragma once
// Brings the player into a battle of the story, and out of it. Whoever lets him choose one says which, and changes to
// the state Battle:
//
//   BattleLoader::Instance()->SetBattleParameters(BattleTier::Normal, part, battle, {}, rating, has_key);
//   StateManager::ChangeState<State::Battle>();
//
// The fight and the board are two scenes, which know each other by events alone (battle_links.h).

#include <memory>
#include <optional>

#include "battle/battle_links.h"
#include "combat/team/friendling_option_data.h"
#include "core/base/listeners.h"
#include "core/state/state_handlers.h"
#include "data/vocabulary.h"
#include "engine/core/event.h"
#include "engine/core/scene.h"

namespace game {

struct BattleTableEntry;

class BattleLoader final
    : public ListenerHandlerSingleton<BattleLoader, IStateHandler<State::Battle>, IStateDataHandler<State::Battle>> {
public:
    struct BattleLoadedArgs {
        int BattlePID = 0;
    };
    engine::Event<const BattleLoadedArgs&> BattleLoadedEvent;   // the player sees it
    engine::Event<const BattleLoadedArgs&> BattleStartedEvent;  // all has been said

    // ---- Which battle ----
    void SetBattleParameters(BattleTier difficultyTier, int subchapterID, std::shared_ptr<BattleTableEntry> entry,
                             std::optional<FriendlingOptionData> friendling, int displayedRating, bool hasKey);
    std::shared_ptr<BattleTableEntry> BattleEntry;  // that is loaded or fought; null before the first one
    int SubChapterID = 0;                           // the part of the chapter where it is fought; they count from 1
    BattleTier DifficultyTier = BattleTier::Normal;
    int DisplayedRating = 0;                // of the team, as the player saw it
    bool Key = false;                       // the player has one for the chest of this battle
    std::vector<unsigned> AppliedBoosters;  // by id
    std::optional<FriendlingOptionData> Friendling;

    // ---- How it stands ----
    bool IsPostBattleInitialized = false;  // all is loaded, and the first move is open
    engine::Ref<engine::Scene> CombatScene, CollectionScene;

    engine::Routine UnloadCollectionScene();  // the board goes before the fight does

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    int StateListenerPriority(State::Battle) const override { return -1; }  // after those who are in the battle
    void OnEnterState(State::Battle, State::Type previousState) override;
    void OnExitState(State::Battle, State::Type nextState) override;

    DESCRIBE(BattleLoader)

private:
    engine::Routine PostLoadBattle();
    engine::Routine PlayOpeningDialogue();
    void Unlink();

    engine::Async<void> unloading_ = engine::Arrived();  // one scene after the other
};

}  // namespace game
