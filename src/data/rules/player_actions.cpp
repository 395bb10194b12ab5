/*
 * Sends the key and value with the account's user ID as a message; it keeps no local copy itself.
 */
#include "data/rules/player_actions.h"

#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "online/orvane_accounts.h"

namespace game {

REGISTER(WriteGenericUserDataValue)

void WriteGenericUserDataValue::InternalExecute() const {
    Dispatcher::Send(MWriteGenericUserData::CMsg{.UserID = OrvaneAccounts::UserID(), .Key = Key, .Value = Value});
}

}  // namespace game
