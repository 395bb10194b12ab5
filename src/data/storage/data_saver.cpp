/*
 * Sends records to the remote saver, and keeps files in the player's local folder. Remote writes
 * are handed to ExponentialFallOff as functions, not as started requests, so that it can make a
 * request again. Local files are named by the MD5 sum of their path, so saving, loading and
 * deleting must use exactly the same path text.
 */
#include "data/storage/data_saver.h"

#include <nlohmann/json.hpp>

#include "content/util/helpers.h"
#include "data/storage/data_encryption.h"
#include "data/storage/remote_data_saver.h"
#include "online/exponential_fall_off.h"

namespace game {

SYSTEM(DataSaver)

engine::Async<void> DataSaver::Write(const std::string& type, const std::string& data) {
    // The lambda copies both texts, because the caller's references may no longer be valid by the
    // time of a later attempt.
    return ExponentialFallOff(
        [=] { return RemoteDataSaver::Instance()->SaveData(type, data); },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "WriteToSave"});
}
engine::Async<void> DataSaver::WriteUpdates(const std::string& type, const engine::Json& children) {
    return ExponentialFallOff(
        [=] { return RemoteDataSaver::Instance()->SaveListChanges(type, children); },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "WriteUpdatesToSave"});
}
engine::Async<void> DataSaver::WriteChangesToSave(engine::Json changesByPath) {
    // The changes are moved into the lambda and stay there, so a repeated attempt sends the same
    // ones.
    return ExponentialFallOff(
        [changes = std::move(changesByPath)] { return RemoteDataSaver::Instance()->SaveChanges(changes); },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "WriteChangesToSave"});
}

engine::FileStatus DataSaver::SaveJsonData(const std::string& filepath, std::string_view data, bool encrypted) {
    const std::string file = UtilityMethods::Md5Sum(filepath);
    if (!encrypted) return engine::PlayerData().Write(file, data);
    return engine::PlayerData().Write(file, engine::AsText(DataEncryption::Instance()->Encrypt(data)));
}

std::string DataSaver::LoadJsonData(const std::string& filepath, bool encrypted) {
    const engine::FileContent file = engine::PlayerData().Read(UtilityMethods::Md5Sum(filepath));
    // The file doesn't record whether it is encrypted, so `encrypted` must be the same as when it
    // was saved.
    if (!file || !encrypted) return file.bytes;
    // A failed decryption gives an empty text, which the caller can't tell from a stored empty
    // one.
    return DataEncryption::Instance()->Decrypt(engine::AsBytes(file.bytes)).value_or("");
}

engine::FileStatus DataSaver::DeleteData(const std::string& filepath) {
    return engine::PlayerData().Delete(UtilityMethods::Md5Sum(filepath));
}

}  // namespace game
