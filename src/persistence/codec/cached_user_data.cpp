/*
 * Keeps records encrypted under their key: Store replaces what was there, Load decrypts a record
 * when asked.
 */
#include "persistence/codec/cached_user_data.h"

#include "persistence/codec/data_encryption.h"

namespace game {

void CachedUserData::Store(const std::string& key, const std::string& json) {
    CachedData[key].EncryptedData = DataEncryption::Instance()->Encrypt(json);
}

std::string CachedUserData::Load(const std::string& key) const {
    const DataCache* cache = CachedData.Find(key);
    // An absent record is no error and gives an empty text; one that fails to decrypt throws
    // below.
    if (!cache || cache->EncryptedData.empty()) return "";
    const auto json = DataEncryption::Instance()->Decrypt(cache->EncryptedData);
    if (!json) throw std::runtime_error(key + ": the stored record is damaged");
    return *json;
}

}  // namespace game
