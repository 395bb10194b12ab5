#pragma once
// Ciphers, digests and identifiers.

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Random;

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<const std::uint8_t>;

inline ByteView AsBytes(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}
inline std::string_view AsText(ByteView bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// The key and the initialisation vector for AES-128 in CBC mode.
struct CipherKey {
    std::array<std::uint8_t, 16> key{}, vector{};

    // Returns nullopt unless both texts are 16 bytes long.
    static std::optional<CipherKey> FromText(std::string_view key, std::string_view vector);
};

// Pkcs7 always adds 1 to 16 bytes, which Decrypt removes. Zero fills up the last block with zeros, which Decrypt
// leaves in the result.
enum class Padding { Pkcs7, Zero };

Bytes Encrypt(ByteView plain, const CipherKey& key, Padding padding = Padding::Pkcs7);
// Returns nullopt if the length isn't a multiple of 16 or the Pkcs7 padding is wrong. Another key usually leads to
// wrong padding. Damaged bytes can only do so in the last 32 bytes; elsewhere they aren't noticed.
std::optional<Bytes> Decrypt(ByteView encrypted, const CipherKey& key, Padding padding = Padding::Pkcs7);

// Digests as lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);
std::string Sha256(std::string_view bytes);

// A new random identifier: "0f8fad5b-d9cb-469f-a165-70867728950e". Without a generator, nobody can predict it.
std::string NewGuid();
std::string NewGuid(Random& random);

constexpr std::uint32_t kFnvOffset32 = 2166136261u, kFnvPrime32 = 16777619u;
constexpr std::uint32_t Fnv1a32(std::string_view bytes) {
    std::uint32_t hash = kFnvOffset32;
    for (char byte : bytes) hash = (hash ^ std::uint8_t(byte)) * kFnvPrime32;
    return hash;
}

}  // namespace engine
