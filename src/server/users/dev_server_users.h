#pragma once
// The server's answers about the player himself: who he is, and his records as he sees them at login.

#include "data/messages/records.h"
#include "data/messages/session.h"
#include "persistence/codec/cached_user_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerUsers final : public ServerClass<DevServerUsers, MUserLogin, MUserMigrateUserId, MUserReconnection> {
public:
    // The records of everybody who has logged in, as the server works with them: see PlayerRecords.
    std::shared_ptr<CachedUserData> FindCache(const std::string& userID) const;
    void ClearCacheForUser(const std::string& userID);           // they come from the cloud again
    engine::Signal Turn{engine::Signal::Mode::Automatic, true};  // lets through who may work with them next

    DESCRIBE(DevServerUsers)

private:
    Reply<MUserLogin> Serve(MUserLogin::CMsg request, PlayerRecords player) override;
    Reply<MUserMigrateUserId> Serve(MUserMigrateUserId::CMsg request, PlayerRecords player) override;
    Reply<MUserReconnection> Serve(MUserReconnection::CMsg request, PlayerRecords player) override;

    engine::OrderedMap<std::string, std::shared_ptr<CachedUserData>> UserCache;  // by the user's id
};

}  // namespace game
