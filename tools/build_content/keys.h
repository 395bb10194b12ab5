#pragma once
// The keys under which content is published. They are settings: the game is given the same file.
//
// They are drawn at random when there is no such file yet, and stay out of the source code and its history. So every
// checkout has keys of its own; whoever publishes for others keeps one file and hands it to every build.

#include <optional>
#include <string>

#include "engine/base/cipher.h"
#include "engine/data/describe.h"
#include "engine/platform/files.h"

namespace builder {

struct Keys {
    // Pairs of key and vector, 16 characters each.
    std::string StartKey, StartVector;      // for the two files that bring the next pair
    std::string TextKey, TextVector;        // for tables written as text
    std::string ContentKey, ContentVector;  // for binary files

    engine::CipherKey Start() const { return *engine::CipherKey::FromText(StartKey, StartVector); }
    engine::CipherKey Text() const { return *engine::CipherKey::FromText(TextKey, TextVector); }
    engine::CipherKey Content() const { return *engine::CipherKey::FromText(ContentKey, ContentVector); }

    static Keys Draw();

    DESCRIBE(Keys, fields(StartKey, StartVector, TextKey, TextVector, ContentKey, ContentVector))
};

// Those of the file, which is made when it is missing. None, and a report, when it can't be used.
std::optional<Keys> LoadKeys(engine::Folder& folder, const std::string& file);

}  // namespace builder
