#pragma once
// Brings the player into a battle of the story, and out of it. Whoever lets him choose one says which, and changes to
// the state Battle:
//
//   BattleLoader::Instance()->SetBattleParameters(BattleTier::Normal, part, battle, {}, rating, has_key);
//   StateManager::ChangeState<State::Battle>();

#include <memory>

#include "battle/battle_links.h"
#include "battle/battle_loader_base.h"
#include "content/types/vocabulary.h"
#include "engine/core/event.h"

namespace game {

struct BattleTableEntry;

class BattleLoader final : public BattleLoaderBase<BattleLoader, State::Battle> {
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

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override { return UnloadScenes(CollectionScene, CombatScene); }

    DESCRIBE(BattleLoader)

private:
    engine::Routine PostLoadBattle() override;
    engine::Routine PlayOpeningDialogue();
    void Unlink() override;
};

}  // namespace game
