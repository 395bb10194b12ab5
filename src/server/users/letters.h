#pragma once
// Brings the player the letters whose moment has come: see content/catalogue/letters.h.

#include "content/catalogue/letters.h"
#include "server/core/player_records.h"

namespace game {

class MonsterInitData;
class UserData;

// Puts them into his inbox, and their presents into his stash, and tells the client. Each comes once, also when he
// throws it away. Takes part in the work of whoever calls.
engine::Async<void> WriteDueLetters(PlayerRecords player);

// These creatures have left the player for good. Some day each of them writes to him.
void SayGoodbye(const PlayerRecords& player, UserData& user,
                const std::vector<std::shared_ptr<MonsterInitData>>& leaving, NewHome home);

}  // namespace game
