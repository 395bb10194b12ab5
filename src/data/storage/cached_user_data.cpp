/*
 * Encrypts JSON texts on their way into the map and decrypts them on their way out, so the key
 * must stay the same in between.
 */
#include "data/storage/cached_user_data.h"

#include "data/storage/data_encryption.h"

namespace game {

void CachedUserData::StoreText(std::string_view type, const std::string& json) {
    // Only the text is replaced; an existing entry keeps its lists of keys.
    CachedData[std::string(type)].EncryptedData = DataEncryption::Instance()->Encrypt(json);
}

std::string CachedUserData::LoadText(std::string_view type) const {
    const DataCache* cache = CachedData.Find(std::string(type));
    // No entry and an entry without bytes both read as an empty text.
    if (!cache || cache->EncryptedData.empty()) return "";
    const auto json = DataEncryption::Instance()->Decrypt(cache->EncryptedData);
    if (!json) throw std::runtime_error(std::string(type) + ": the stored record is damaged");
    return *json;
}

}  // namespace game
