#pragma once
// What is decided when the game is built and published: where its content lies, and the keys that open it. The settings
// lie beside the published content and never in the source code.
//
// A build that fetches its content from a server says so there: "ContentAddress": "https://content.example/". Without
// one the content is read from the folder itself.

#include <filesystem>
#include <string>

#include "engine/base/cipher.h"
#include "engine/data/describe.h"
#include "engine/platform/files.h"

namespace game {

struct BuildSettings {
    std::string ContentAddress;                 // of all buckets
    std::string UniversalBucket = "universal";  // the same for all versions of the game
    std::string StoreAddress;                   // where a newer version can be had; none: nowhere
    std::string LookupServer;                   // a host that says where to play; none: nobody is asked

    // Pairs of key and vector, 16 characters each.
    std::string StartKey, StartVector;      // for the two files that bring the keys of all texts
    std::string ContentKey, ContentVector;  // for binary files

    engine::CipherKey StartCipher() const { return *engine::CipherKey::FromText(StartKey, StartVector); }
    engine::CipherKey ContentCipher() const { return *engine::CipherKey::FromText(ContentKey, ContentVector); }

    // Those in force. Until a folder is opened they have keys drawn at random: good for what never leaves the program.
    static const BuildSettings& Current();

    DESCRIBE(BuildSettings, fields(ContentAddress, UniversalBucket, StoreAddress, LookupServer, StartKey, StartVector,
                                   ContentKey, ContentVector))
};

// Takes the settings of a folder of published content, and adds its packaged files to those of the game.
engine::FileStatus OpenContent(const std::filesystem::path& folder);

}  // namespace game
