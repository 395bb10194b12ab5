#pragma once
// Brings the player into a battle of the story, and out of it.

#include <memory>

#include "core/base/singleton.h"

namespace game {

struct BattleTableEntry;

class BattleLoader final : public MonoSingleton<BattleLoader> {
public:
    std::shared_ptr<BattleTableEntry> BattleEntry;  // that is loaded or fought; null before the first one
    int SubChapterID = 0;                           // the part of the chapter where it is fought; they count from 1

    DESCRIBE(BattleLoader)
};

}  // namespace game
