#pragma once
// Adds what the server grants for a victory to the player's records: together with the screen that shows it, or later
// if the player has left that screen before the server replied.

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
void TakeGainsLater(VictoryPlace won);  // when the server's reply arrives

}  // namespace game
