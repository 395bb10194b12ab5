/*
 * Builds the first replies that need more than the template's empty record: a user at level 1 and
 * the base number of keys.
 */
#include "server/new_player_server.h"

#include "content/global.h"
#include "data/records/user_data.h"
#include "engine/base/date.h"
#include "engine/base/not_built.h"

namespace game {

SYSTEM(NewPlayerServer)

template <>
MUserData::SMsg FirstReply<MUserData>() {
    NOT_BUILT("everybody is a new player");
    UserData user;
    user.lvl = 1;
    // Seconds since the Unix epoch, times 1000 for milliseconds.
    user.SaveCreationTime = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() * 1000;
    return {.Data = engine::ToJson(user)};
}

template <>
MKeyData::SMsg FirstReply<MKeyData>() {
    return {.KeyCount = Global::GConfig->KeyCapacity.Base};
}

}  // namespace game
