/*
 * Compares digests and one encrypted block with published values, and tests the rest by round
 * trips, refusals and form. Encrypt and Decrypt have to be given the same padding, because the
 * default mode adds bytes that Padding::Zero doesn't. Identifiers are random, so they are judged
 * by their layout and by what equal seeds produce.
 */
#include "engine/base/cipher.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace engine {
namespace {

// The result is dereferenced unchecked, which needs two texts of 16 characters: FromText gives
// nothing for a key such as "short".
const CipherKey kKey = *CipherKey::FromText("0123456789abcdef", "fedcba9876543210");

TEST(Cipher, DigestsMatchPublishedValues) {
    EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Fnv1a32(""), 2166136261u);
    EXPECT_EQ(Fnv1a32("a"), 0xe40c292cu);
}

// The first block of the published example for AES in CBC mode.
TEST(Cipher, EncryptionMatchesAPublishedExample) {
    const CipherKey key{
        {0x2b, 0x7e, 0x15, 0x16, 0x28, 0xae, 0xd2, 0xa6, 0xab, 0xf7, 0x15, 0x88, 0x09, 0xcf, 0x4f, 0x3c},
        {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15}};
    const Bytes plain{0x6b, 0xc1, 0xbe, 0xe2, 0x2e, 0x40, 0x9f, 0x96, 0xe9, 0x3d, 0x7e, 0x11, 0x73, 0x93, 0x17, 0x2a};
    const Bytes expected{0x76, 0x49, 0xab, 0xac, 0x81, 0x19, 0xb2, 0x46,
                         0xce, 0xe9, 0x8e, 0x9b, 0x12, 0xe9, 0x19, 0x7d};
    // The plain text is one full block, so zero padding adds nothing; the default padding would
    // append a second block.
    EXPECT_EQ(Encrypt(plain, key, Padding::Zero), expected);
}

TEST(Cipher, PaddingDecidesTheLength) {
    const std::string text = "grün, 16 bytes:";  // 16 in UTF-8
    ASSERT_EQ(text.size(), 16u);
    // The text fills its block exactly: the default padding still adds a whole one (32 bytes),
    // zero padding none (16).
    const Bytes always = Encrypt(AsBytes(text), kKey), filled = Encrypt(AsBytes(text), kKey, Padding::Zero);
    EXPECT_EQ(always.size(), 32u);
    EXPECT_EQ(filled.size(), 16u);
    EXPECT_EQ(AsText(*Decrypt(always, kKey)), text);
    EXPECT_EQ(AsText(*Decrypt(filled, kKey, Padding::Zero)), text);
    EXPECT_EQ(Encrypt({}, kKey).size(), 16u);
    EXPECT_TRUE(Decrypt(Encrypt({}, kKey), kKey)->empty());
    // Zero padding isn't removed again, so a caller has to know the real length.
    EXPECT_EQ(AsText(*Decrypt(Encrypt(AsBytes("a"), kKey, Padding::Zero), kKey, Padding::Zero)),
              std::string("a") + std::string(15, '\0'));
}

TEST(Cipher, RefusesOtherKeysAndIncompleteBytes) {
    Bytes bytes = Encrypt(AsBytes("a secret"), kKey);
    EXPECT_FALSE(Decrypt(bytes, *CipherKey::FromText("another key 1234", "fedcba9876543210")));
    // Leaves 15 bytes, which is no whole number of 16-byte blocks.
    bytes.pop_back();
    EXPECT_FALSE(Decrypt(bytes, kKey));
    EXPECT_FALSE(Decrypt({}, kKey));
    EXPECT_FALSE(CipherKey::FromText("short", "fedcba9876543210"));
}

TEST(Cipher, IdentifiersDifferAndHaveTheUsualForm) {
    const std::string guid = NewGuid();
    ASSERT_EQ(guid.size(), 36u);
    EXPECT_EQ(guid[14], '4');
    for (size_t place : {8, 13, 18, 23}) EXPECT_EQ(guid[place], '-');
    EXPECT_NE(guid, NewGuid());
}

TEST(Cipher, GeneratorsWithTheSameSeedGiveTheSameIdentifiers) {
    Random first(5), second(5);
    const std::string guid = NewGuid(first);
    EXPECT_EQ(guid, NewGuid(second));
    EXPECT_NE(guid, NewGuid(first));
}

}  // namespace
}  // namespace engine
