// Signing in: finds out who the player is, and prepares the server's copy of their records.

#include "data/storage/data_encryption.h"
#include "engine/platform/device.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "server/core/dev_server.h"
#include "server/users/dev_server_users.h"

namespace game {

// Signing in runs through here before the other requests: the encrypted account is turned into the
// plain user id, which becomes the dev server's current ClientUserId, and the player gets a
// CachedUserData entry in UserCache. Migration reuses an existing entry under the new id.
// Reconnection looks nothing up, and feedback is passed on to DevServer as a single text.
SERVER_CLASS(DevServerUsers)

namespace {

std::string Decrypt(const std::vector<uint8_t>& id) {
    if (auto text = DataEncryption::Instance()->Decrypt(id)) return *text;
    throw std::runtime_error("The user's id can't be decrypted");
}

}  // namespace

// Returns null for a user without an entry, so callers test the result before using it.
std::shared_ptr<CachedUserData> DevServerUsers::FindCache(const std::string& userID) const {
    const auto* cache = UserCache.Find(userID);
    return cache ? *cache : nullptr;
}

void DevServerUsers::ClearCacheForUser(const std::string& userID) {
    if (const auto cache = FindCache(userID)) cache->CachedData.Clear();
}

Reply<MUserLogin> DevServerUsers::Serve(MUserLogin::CMsg request, PlayerRecords) {
    const std::string id = Decrypt(request.Account);
    DevServer::Instance()->ClientUserId = id;
    ClearCacheForUser(id);
    UserCache.TryAdd(id, std::make_shared<CachedUserData>());
    co_return MUserLogin::SMsg{.UserId = id};
}

Reply<MUserMigrateUserId> DevServerUsers::Serve(MUserMigrateUserId::CMsg request, PlayerRecords) {
    // Both ids are decrypted before anything changes: if either fails, the exception leaves
    // ClientUserId and the cache as they were.
    const std::string id = Decrypt(request.UserId), previous = Decrypt(request.PreviousUserId);
    DevServer::Instance()->ClientUserId = id;
    // Both ids now share one CachedUserData object, so clearing it through either id clears it for
    // both.
    if (const auto cache = FindCache(previous)) UserCache[id] = cache;
    co_return MUserMigrateUserId::SMsg();
}

Reply<MUserReconnection> DevServerUsers::Serve(MUserReconnection::CMsg, PlayerRecords) {
    co_return MUserReconnection::SMsg{.Success = true};
}

Reply<MUserFeedback> DevServerUsers::Serve(MUserFeedback::CMsg request, PlayerRecords) {
    const std::string message = "UserFeedback:\n" + request.FeedbackMessage + "\n\nUserID: " + request.UserID +
                                "\nSource: " + request.Source +
                                "\nEnv: " + std::string(engine::EnumName(ServerConnector::Env())) +
                                "\nVer: " + engine::Device().app_version + "\nDevice: " + engine::Device().model;
    co_await engine::Until([] { return !OrvaneAccounts::IsNull(); });
    co_await DevServer::SendUserFeedback(request.UserID, message);
    co_return MUserFeedback::SMsg();
}

}  // namespace game
