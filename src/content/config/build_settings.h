#pragma once
// What is decided when the game is built and published: the address of its content, and the keys that decrypt it. The
// settings are stored beside the published content, never in the source code.
//
// Builds that fetch their content from a server set "ContentAddress": "https://content.example/". Without it, the
// content is read from the folder of the settings.

#include <filesystem>
#include <string>

#include "engine/base/cipher.h"
#include "engine/data/describe.h"
#include "engine/platform/files.h"

namespace game {

struct BuildSettings {
    std::string ContentAddress;                 // of the folder with all buckets. Each bucket is a folder of content
    std::string UniversalBucket = "universal";  // the bucket for all versions of the game
    std::string StoreAddress;                   // where players get a newer version; empty: nowhere
    std::string LookupServer;                   // asked which server to use, but the game ignores the answer so far

    // Pairs of key and vector, 16 characters each.
    std::string StartKey, StartVector;      // for the files with the key and vector of all other encrypted text files
    std::string ContentKey, ContentVector;  // for binary files

    engine::CipherKey StartCipher() const { return *engine::CipherKey::FromText(StartKey, StartVector); }
    engine::CipherKey ContentCipher() const { return *engine::CipherKey::FromText(ContentKey, ContentVector); }

    // The current settings. Before OpenContent(), the keys are random: only this process can read what it encrypts.
    static const BuildSettings& Current();

    DESCRIBE(BuildSettings, fields(ContentAddress, UniversalBucket, StoreAddress, LookupServer, StartKey, StartVector,
                                   ContentKey, ContentVector))
};

// Applies the settings of a folder with published content, and adds its packaged files to those of the game.
engine::FileStatus OpenContent(const std::filesystem::path& folder);

}  // namespace game
