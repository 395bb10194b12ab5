#include "data/storage/bson_file_io.h"

#include <cstring>

#include "content/config/build_settings.h"
#include "engine/base/log.h"

namespace game {

engine::Bytes BsonFileIO::Encrypt(engine::ByteView document) {
    return engine::Encrypt(document, BuildSettings::Current().ContentCipher(), engine::Padding::Zero);
}

engine::Bytes BsonFileIO::Decrypt(engine::ByteView bytes, std::string_view source) {
    // The zeros that pad the last block can stay, because a document contains its own length.
    auto document = engine::Decrypt(bytes, BuildSettings::Current().ContentCipher(), engine::Padding::Zero);
    if (!document || document->empty()) {
        engine::LogError(std::string(source) + ": cut off, " + std::to_string(bytes.size()) + " bytes are left");
        return {};
    }
    // The length at the beginning is too large if the end of the document is missing. A wrong key or a damaged first
    // block almost always has the same effect.
    uint32_t length = 0;
    std::memcpy(&length, document->data(), sizeof(length));
    if (length <= document->size()) return std::move(*document);
    engine::LogError(std::string(source) + ": damaged, or written with another key");
    return {};
}

bool BsonFileIO::Write(engine::Folder& folder, const std::string& path, std::string_view bytes) {
    const engine::FileStatus status = folder.Write(path, bytes);
    if (!status) Report(status);
    return bool(status);
}

void BsonFileIO::Report(const engine::FileStatus& problem) {
    engine::LogError(problem.text);
}

}  // namespace game
