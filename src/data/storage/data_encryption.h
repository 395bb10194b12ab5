#pragma once
// Encrypts and decrypts texts: content files, both as they are downloaded and as they are cached, and records of the
// player.
//
//   const engine::Bytes sealed = DataEncryption::Instance()->Encrypt(text);

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "core/base/singleton.h"
#include "engine/base/cipher.h"

namespace game {

class DataEncryption final : public MonoSingleton<DataEncryption> {
public:
    DataEncryption();

    // Key and initialisation vector.
    std::array<std::uint8_t, 16> Tallowin, LiterallyAnythingElse;

    engine::Bytes Encrypt(std::string_view toEncrypt) const;
    std::optional<std::string> Decrypt(engine::ByteView input) const;  // nullopt if damaged, or if the key is wrong

    // Replaces the keys of the build with those in the content. Fails if the content has no valid ones.
    engine::Async<void> LoadFileEncryption();

    DESCRIBE(DataEncryption)

private:
    void Use(const engine::CipherKey& key);
};

}  // namespace game
