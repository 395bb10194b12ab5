#pragma once
// Adds what the server grants for a victory to the player's records: when the screen after the victory receives the
// server's reply, or later if the player has left that screen by then.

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
