#pragma once
// What the server grants for a victory enters the player's records: with the screen that shows it, or later, when he
// has left that before the server had answered.

#include <memory>

#include "content/types/vocabulary.h"
#include "data/messages/battles.h"

namespace game {

struct BattleTableEntry;

struct VictoryPlace {
    std::shared_ptr<BattleTableEntry> battle;
    BattleTier tier{};
};

void TakeGains(const MBattleResult::SMsg& reply, const VictoryPlace& won);
void TakeGainsLater(VictoryPlace won);  // once the answer comes

}  // namespace game
