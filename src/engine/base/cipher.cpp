/*
 * Encrypts and decrypts with AES-128 in CBC mode, computes digests and makes identifiers, using
 * OpenSSL. Encrypt and Decrypt both go through Run, which reports failure as nullopt. Encrypt
 * turns that into an exception, while Decrypt passes it on, because unsuitable input is an
 * ordinary case there. Both forms of NewGuid only differ in where their 16 bytes come from.
 */
#include "engine/base/cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/base/random.h"

namespace engine {
namespace {

constexpr size_t kBlock = 16;

std::string Hex(ByteView bytes) {
    static constexpr char kDigits[] = "0123456789abcdef";
    std::string text;
    for (std::uint8_t byte : bytes) text += {kDigits[byte >> 4], kDigits[byte & 15]};
    return text;
}

std::string Digest(std::string_view bytes, const EVP_MD* kind) {
    std::array<std::uint8_t, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, kind, nullptr))
        throw std::runtime_error("The crypto library can't compute this kind of hash");
    return Hex({digest.data(), size});
}

// Processes the whole input at once; returns nullopt if the library refuses it.
std::optional<Bytes> Run(ByteView input, const CipherKey& key, bool encrypt, bool pkcs7) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    // One block more than the input, because Pkcs7 adds a whole block when the last one is full:
    // 16 bytes become 32.
    Bytes output(input.size() + kBlock);
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, key.key.data(), key.vector.data(), encrypt) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), pkcs7) ||
        !EVP_CipherUpdate(context.get(), output.data(), &size, input.data(), int(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), output.data() + size, &rest))
        return std::nullopt;
    output.resize(size_t(size + rest));
    return output;
}

std::string ToGuid(std::array<std::uint8_t, 16> bytes) {
    bytes[6] = (bytes[6] & 0x0f) | 0x40;  // version 4: random
    // The two highest bits become 10, so the fourth group begins with 8, 9, a or b.
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text = Hex(bytes);
    // From back to front, so that a new dash doesn't shift the places still to come. The groups
    // have 8, 4, 4, 4 and 12 digits.
    for (size_t place : {20, 16, 12, 8}) text.insert(place, 1, '-');
    return text;
}

}  // namespace

std::optional<CipherKey> CipherKey::FromText(std::string_view key, std::string_view vector) {
    if (key.size() != kBlock || vector.size() != kBlock) return std::nullopt;
    CipherKey result;
    std::ranges::copy(AsBytes(key), result.key.begin());
    std::ranges::copy(AsBytes(vector), result.vector.begin());
    return result;
}

Bytes Encrypt(ByteView plain, const CipherKey& key, Padding padding) {
    Bytes filled;
    if (padding == Padding::Zero) {
        filled.assign(plain.begin(), plain.end());
        // Rounds up to whole blocks: 20 bytes become 32, while 32 or 0 stay as they are.
        filled.resize((plain.size() + kBlock - 1) / kBlock * kBlock);
        plain = filled;
    }
    std::optional<Bytes> encrypted = Run(plain, key, true, padding == Padding::Pkcs7);
    if (!encrypted) throw std::runtime_error("The crypto library can't encrypt with AES");
    return std::move(*encrypted);
}

std::optional<Bytes> Decrypt(ByteView encrypted, const CipherKey& key, Padding padding) {
    if (encrypted.size() % kBlock != 0) return std::nullopt;
    // With Padding::Zero there is no padding to check, so a wrong key gives wrong bytes instead of
    // nullopt.
    return Run(encrypted, key, false, padding == Padding::Pkcs7);
}

std::string Md5(std::string_view bytes) {
    return Digest(bytes, EVP_md5());
}
std::string Sha256(std::string_view bytes) {
    return Digest(bytes, EVP_sha256());
}

std::string NewGuid() {
    std::array<std::uint8_t, 16> bytes;
    // RAND_bytes can also return -1 for failure, so only 1 counts as success.
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1)
        throw std::runtime_error("The system can't provide random bytes");
    return ToGuid(bytes);
}

std::string NewGuid(Random& random) {
    std::array<std::uint8_t, 16> bytes;
    for (std::uint8_t& byte : bytes) byte = std::uint8_t(random.Next(256));
    return ToGuid(bytes);
}

}  // namespace engine
