#pragma once
// The keys with which published content is encrypted. They are settings: the game reads the same file.
//
// If there is no such file yet, one with random keys is created. They are never part of the source code or its history,
// so each checkout has its own. To publish content for others, keep one file and use it for every build.

#include <optional>
#include <string>

#include "engine/base/cipher.h"
#include "engine/data/describe.h"
#include "engine/platform/files.h"

namespace builder {

struct Keys {
    // Pairs of key and vector, 16 characters each.
    std::string StartKey, StartVector;      // for the two files that contain TextKey and TextVector
    std::string TextKey, TextVector;        // for the files of Publication::AddText()
    std::string ContentKey, ContentVector;  // for the files of Publication::AddBinary()

    engine::CipherKey Start() const { return *engine::CipherKey::FromText(StartKey, StartVector); }
    engine::CipherKey Text() const { return *engine::CipherKey::FromText(TextKey, TextVector); }
    engine::CipherKey Content() const { return *engine::CipherKey::FromText(ContentKey, ContentVector); }

    static Keys Draw();

    DESCRIBE(Keys, fields(StartKey, StartVector, TextKey, TextVector, ContentKey, ContentVector))
};

// Returns the keys in the file, which is created if it is missing. If it can't be used, reports that and returns
// nothing.
std::optional<Keys> LoadKeys(engine::Folder& folder, const std::string& file);

}  // namespace builder
