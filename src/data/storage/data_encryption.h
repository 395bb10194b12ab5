#pragma once
// The cipher of the game's texts: content files as they travel and as they are kept, and records between the player's
// side and the server.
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

    // Key and vector.
    std::array<std::uint8_t, 16> Tallowin, LiterallyAnythingElse;

    engine::Bytes Encrypt(std::string_view toEncrypt) const;
    std::optional<std::string> Decrypt(engine::ByteView input) const;  // none for damaged bytes, or another key

    // Goes over from the keys of the build to those of the content. Fails when the content has none that fit.
    engine::Async<void> LoadFileEncryption();

    DESCRIBE(DataEncryption)

private:
    void Use(const engine::CipherKey& key);
};

}  // namespace game
