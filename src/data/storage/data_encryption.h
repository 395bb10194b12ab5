#pragma once
// Encrypts and decrypts texts, such as content files, and the server's copies of the player's records.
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
    // Returns nullopt if the input was encrypted with another key, or its end is damaged. In rare cases, this isn't
    // noticed, and the text is wrong. Damage before the last 32 bytes is never noticed.
    std::optional<std::string> Decrypt(engine::ByteView input) const;

    // Replaces the keys of the build with those in the content. If the content has none, the game ends with an error.
    engine::Async<void> LoadFileEncryption();

    DESCRIBE(DataEncryption)

private:
    void Use(const engine::CipherKey& key);
};

}  // namespace game
