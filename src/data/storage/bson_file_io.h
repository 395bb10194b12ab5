#pragma once
// Reads and writes the game's encrypted binary files. They contain whole objects with the names of their classes, so
// that each item in a list of a base class keeps its derived type.
//
//   const auto config = BsonFileIO::DecryptObjectFromByteArray<ClientConfig>(bytes, path);
//
// Reading starts with a newly constructed object: lists and maps get the stored items in addition to their own (except
// those described as `array`). Other values are replaced if the file has them. If the bytes can't be parsed, because
// they are damaged, encrypted with another key, or contain an unknown class, this returns null and logs an error.

#include <memory>

#include "engine/base/cipher.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace game {

class BsonFileIO {
public:
    template <class T>
    static std::unique_ptr<T> DecryptObjectFromByteArray(engine::ByteView bytes, std::string_view source = {}) {
        const engine::Bytes document = Decrypt(bytes, source);
        return document.empty() ? nullptr : engine::FromBson<T>(document, source);
    }
    // Does the same as DecryptObjectFromByteArray. As a Parser, it can be passed to code that doesn't know the class.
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

    // Writes a file that the game can read. "config/ClientConfig.bde" becomes "config/ClientConfig.bde.encrypted". With
    // `rawJsonPath`, there is a readable copy, too. Returns the encrypted bytes; empty if writing has failed.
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
    static engine::Bytes Decrypt(engine::ByteView bytes, std::string_view source);  // empty if this fails
    static bool Write(engine::Folder& folder, const std::string& path, std::string_view bytes);
    static void Report(const engine::FileStatus& problem);
};

}  // namespace game
