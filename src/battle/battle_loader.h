#pragma once
// Brings the player into a battle of the story, and out of it.

#include <memory>

#include "battle/battle_links.h"
#include "core/base/singleton.h"
#include "data/vocabulary.h"

namespace game {

struct BattleTableEntry;

class BattleLoader final : public MonoSingleton<BattleLoader> {
public:
    std::shared_ptr<BattleTableEntry> BattleEntry;  // that is loaded or fought; null before the first one
    int SubChapterID = 0;                           // the part of the chapter where it is fought; they count from 1
    BattleTier DifficultyTier = BattleTier::Normal;
    bool Key = false;                       // the player has one for the chest of this battle
    std::vector<unsigned> AppliedBoosters;  // by id
    bool IsPostBattleInitialized = false;   // all is loaded, and the first move is open

    DESCRIBE(BattleLoader)
};

}  // namespace game
