#pragma once
// The game's encrypted binary files: whole objects with the names of their classes, so that a list of a base class
// comes back with the very kinds that were written.
//
//   const auto config = BsonFileIO::DecryptObjectFromByteArray<ClientConfig>(bytes, path);
//
// Reading fills an object that its constructor has made: lists grow, maps take entries in, all else is replaced. It
// gives null, and a line in the log, for damaged bytes, another key, and a class that isn't known there.

#include <memory>

#include "engine/base/cipher.h"
#include "engine/data/forms.h"
#include "engine/platform/files.h"

namespace game {

class BsonFileIO {
public:
    template <class T>
    static std::unique_ptr<T> DecryptObjectFromByteArray(engine::ByteView bytes, std::string_view source = {}) {
        const engine::Bytes document = Decrypt(bytes, source);
        return document.empty() ? nullptr : engine::FromBson<T>(document, source);
    }
    // The same, for code that handles objects of all classes.
    using Parser = std::shared_ptr<void> (*)(engine::ByteView bytes, std::string_view source);
    template <class T>
    static std::shared_ptr<void> Parse(engine::ByteView bytes, std::string_view source) {
        return std::shared_ptr<T>(DecryptObjectFromByteArray<T>(bytes, source));
    }
    template <class T>
    static std::unique_ptr<T> DecryptObjectFromBsonFile(const engine::Folder& folder, const std::string& filePath) {
        const engine::FileContent file = folder.Read(FullPath(filePath));
        if (!file) return Report(file), nullptr;
        return DecryptObjectFromByteArray<T>(engine::AsBytes(file.bytes), filePath);
    }

    // For tools: what the game can read. "config/ClientConfig.bde" is written as "config/ClientConfig.bde.encrypted".
    // With a second path there is a readable copy, too. Gives the encrypted bytes; none when nothing could be written.
    template <class T>
    static engine::Bytes EncryptObjectToBsonFile(const T& object, engine::Folder& folder, const std::string& filePath,
                                                 const std::string& rawJsonPath = {}) {
        if (!rawJsonPath.empty() &&
            !Write(folder, rawJsonPath, engine::ToJson(object, {.indented = true, .type_names = true})))
            return {};
        const engine::Bytes bytes = Encrypt(engine::ToBson(object));
        return Write(folder, FullPath(filePath), engine::AsText(bytes)) ? bytes : engine::Bytes();
    }

private:
    static std::string FullPath(const std::string& path) {
        return path.ends_with(".encrypted") ? path : path + ".encrypted";
    }
    static engine::Bytes Encrypt(engine::ByteView document);
    static engine::Bytes Decrypt(engine::ByteView bytes, std::string_view source);  // empty when that fails
    static bool Write(engine::Folder& folder, const std::string& path, std::string_view bytes);
    static void Report(const engine::FileStatus& problem);
};

}  // namespace game
