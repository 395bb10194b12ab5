#pragma once
// Sends the player the letters that are due: see content/catalogue/letters.h.

#include "content/catalogue/letters.h"
#include "server/core/player_records.h"

namespace game {

class MonsterInitData;
class UserData;

// Puts all due letters into the player's inbox and their presents into the stash, and tells the client. A letter isn't
// sent again if the player deletes it; only those from creatures that have left can come again, after half a year. The
// changes are part of the caller's transaction.
engine::Async<void> WriteDueLetters(PlayerRecords player);

// Call this when creatures leave the player for good. They may write a letter from their new home later.
void SayGoodbye(const PlayerRecords& player, UserData& user,
                const std::vector<std::shared_ptr<MonsterInitData>>& leaving, NewHome home);

}  // namespace game
