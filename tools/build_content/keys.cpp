/*
 * Draws or loads the keys for published content: LoadKeys() creates the file on the first run and
 * later accepts it only if each key and vector has 16 characters, which Keys relies on when it
 * makes its cipher keys.
 */
#include "keys.h"

#include <openssl/rand.h>

#include "engine/data/formats.h"
#include "sources.h"

namespace builder {
namespace {

// The 64 characters divide the 256 values of a byte evenly, so each is equally likely: byte 200
// gives 200 % 64 = 8, an "I".
std::string DrawText() {
    constexpr std::string_view kCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) std::abort();  // never create keys without real random numbers
    std::string text;
    for (unsigned char byte : bytes) text += kCharacters[byte % kCharacters.size()];
    return text;
}

}  // namespace

Keys Keys::Draw() {
    return {DrawText(), DrawText(), DrawText(), DrawText(), DrawText(), DrawText()};
}

std::optional<Keys> LoadKeys(engine::Folder& folder, const std::string& file) {
    if (!folder.Exists(file)) {
        const Keys keys = Keys::Draw();
        const engine::FileStatus written = folder.Write(file, engine::ToJson(keys, {.indented = true}));
        if (written) return keys;
        // Keys that couldn't be saved are not used, because the next run would draw different
        // ones.
        Report(file, "", written.text);
        return std::nullopt;
    }
    const engine::FileContent content = folder.Read(file);
    const auto keys = engine::FromJson<Keys>(content.bytes, file);
    if (!keys) {
        Report(file, "", "this isn't a file with keys");
        return std::nullopt;
    }
    for (const std::string* text : {&keys->StartKey, &keys->StartVector, &keys->TextKey, &keys->TextVector,
                                    &keys->ContentKey, &keys->ContentVector}) {
        if (text->size() == 16) continue;
        Report(file, "", "every key and vector must have 16 characters");
        return std::nullopt;
    }
    return *keys;
}

}  // namespace builder
