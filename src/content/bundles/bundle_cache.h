#pragma once
// The bundles that are on this machine: a folder for each version, in the player's data. Those that haven't been used
// for two weeks are removed.

#include <memory>
#include <string>
#include <vector>

#include "engine/data/describe.h"
#include "engine/scene/bundle.h"

namespace game {

// An entry in the published list of bundles.
struct AssetBundleInfo {
    std::string Name;      // in lower case, with "_bundle" at the end
    std::string NameHash;  // name of its file on the server, and in the Dependencies of other bundles
    std::string Hash;      // its version: MD5 of the file
    uint32_t CRC = 0;      // unused, since Hash is enough to check the file
    std::vector<std::string> Dependencies;

    DESCRIBE(AssetBundleInfo, fields(Name, NameHash, Hash, CRC, Dependencies))
};

namespace bundle_cache {

bool Has(const AssetBundleInfo& info);
// Returns null if this version isn't cached, or is damaged.
std::shared_ptr<engine::Bundle> Open(const AssetBundleInfo& info);
// Unpacks a downloaded file into the cache. Returns false if the file isn't this version. If it can't be written, that
// is only logged: check Has() afterwards.
bool Keep(const AssetBundleInfo& info, const std::string& file);
void Remove(const AssetBundleInfo& info);
void RemoveUnused();

}  // namespace bundle_cache
}  // namespace game
