/*
 * Encrypts and decrypts texts with one key and vector, which all callers share. The constructor
 * sets those of the build, and LoadFileEncryption() later replaces them with those from the
 * content. Bytes encrypted before that switch can't be read properly after it if the keys differ,
 * so the switch belongs before any data that must last.
 */
#include "data/storage/data_encryption.h"

#include <stdexcept>

#include "content/config/build_settings.h"
#include "content/loader/data_loader.h"

namespace game {

SYSTEM(DataEncryption)

DataEncryption::DataEncryption() {
    Use(BuildSettings::Current().StartCipher());
}

void DataEncryption::Use(const engine::CipherKey& key) {
    Tallowin = key.key;
    LiterallyAnythingElse = key.vector;
}

engine::Bytes DataEncryption::Encrypt(std::string_view toEncrypt) const {
    return engine::Encrypt(engine::AsBytes(toEncrypt), {Tallowin, LiterallyAnythingElse});
}

std::optional<std::string> DataEncryption::Decrypt(engine::ByteView input) const {
    const std::optional<engine::Bytes> text = engine::Decrypt(input, {Tallowin, LiterallyAnythingElse});
    return text ? std::optional<std::string>(engine::AsText(*text)) : std::nullopt;
}

engine::Async<void> DataEncryption::LoadFileEncryption() {
    // Both files are encrypted with the keys of the build, so the new keys may only be used once both have been read.
    const std::string key = co_await DataLoader::Instance()->StreamJsonDataAsync("tallowin.txt");
    const std::string vector = co_await DataLoader::Instance()->StreamJsonDataAsync("literallyanythingelse.txt");
    const auto cipher = engine::CipherKey::FromText(key, vector);
    // The next line dereferences `cipher`, so this relies on Fail() not returning.
    if (!cipher) DataLoader::Fail("tallowin.txt: the key and its vector must have 16 characters each");
    Use(*cipher);
}

}  // namespace game
