#pragma once
// The files that the game asks for, each in its encoding, and the lists of hashes that show which have changed.
//
//   package/      comes with the game, in plain text
//   universal/    the same for all versions of the game
//   <bucket>/     what one version downloads
//
// Nothing is written until all files are ready. Then only changed files are written, and the lists of hashes after
// them: a running game notices a change only when it can download it.

#include "engine/base/ordered_map.h"
#include "engine/platform/files.h"
#include "keys.h"
#include "sources.h"

namespace builder {

class Publication {
public:
    Publication(const Keys& keys, std::string bucket) : keys_(keys), bucket_(std::move(bucket)) {}

    void AddText(const std::string& path, const Json& content);    // adds ".encrypted" to the path, as the game does
    void AddBinary(const std::string& path, const Json& content);  // the path is the whole name of the file
    void AddMap(const std::string& path, const Json& entries);     // a binary file of records by their names
    // The path includes the top folder: "package/...", "universal/...".
    void AddPlain(const std::string& path, const Json& content);
    void AddBundle(const std::string& file, std::string packed);

    struct Result {
        int files = 0, written = 0, removed = 0;
    };
    Result Write(engine::Folder& folder);

private:
    void AddKeyFiles();
    void AddHashes();
    void Add(const std::string& path, std::string bytes);
    std::string Seal(const Json& content) const;
    int RemoveOld(engine::Folder& folder) const;

    Keys keys_;
    std::string bucket_;
    engine::OrderedMap<std::string, std::string> files_;  // by path, including the top folder
    engine::OrderedMap<std::string, std::string> hashes_, loot_hashes_;
};

}  // namespace builder
