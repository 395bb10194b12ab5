#pragma once
// Loads a story battle and unloads it afterwards. To start one, set its parameters and change to the state Battle:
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
    engine::Event<const BattleLoadedArgs&> BattleLoadedEvent;   // before the opening conversation
    engine::Event<const BattleLoadedArgs&> BattleStartedEvent;  // after the opening conversation

    // ---- Which battle ----
    void SetBattleParameters(BattleTier difficultyTier, int subchapterID, std::shared_ptr<BattleTableEntry> entry,
                             std::optional<FriendlingOptionData> friendling, int displayedRating, bool hasKey);
    std::shared_ptr<BattleTableEntry> BattleEntry;  // the current or the last battle; null before the first
    int SubChapterID = 0;                           // part of the chapter, from 1
    BattleTier DifficultyTier = BattleTier::Normal;
    int DisplayedRating = 0;                // the battle's rating, on which loot depends
    bool Key = false;                       // the battle's chest opens after a victory
    std::vector<unsigned> AppliedBoosters;  // ids

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override { return UnloadScenes(CollectionScene, CombatScene); }

    DESCRIBE(BattleLoader)

private:
    engine::Routine PostLoadBattle() override;
    engine::Routine PlayOpeningDialogue();
    void Unlink() override;
};

}  // namespace game
