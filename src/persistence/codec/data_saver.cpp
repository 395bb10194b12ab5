/*
 * Writes and deletes player files whose names are the MD5 digests of their paths, with encryption
 * as the caller's choice.
 */
#include "persistence/codec/data_saver.h"

#include "data/util/helpers.h"
#include "persistence/codec/data_encryption.h"

namespace game {

engine::FileStatus DataSaver::SaveJsonData(const std::string& filepath, std::string_view data, bool encrypted) {
    const std::string file = UtilityMethods::Md5Sum(filepath);
    if (!encrypted) return engine::PlayerData().Write(file, data);
    return engine::PlayerData().Write(file, engine::AsText(DataEncryption::Instance()->Encrypt(data)));
}

engine::FileStatus DataSaver::DeleteData(const std::string& filepath) {
    // The path has to be spelled as it was for SaveJsonData, or the digest names another file.
    return engine::PlayerData().Delete(UtilityMethods::Md5Sum(filepath));
}

}  // namespace game
