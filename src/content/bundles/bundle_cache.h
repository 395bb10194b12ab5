#pragma once
// The bundles that are on this machine: a folder for each version, in the player's data. What nobody has used for two
// weeks goes.

#include <memory>
#include <string>
#include <vector>

#include "engine/data/describe.h"
#include "engine/scene/bundle.h"

namespace game {

// What the published list says of a bundle.
struct AssetBundleInfo {
    std::string Name;      // in lower case, with "_bundle" at the end
    std::string NameHash;  // its file on the server. Others name it by this when they need it
    std::string Hash;      // its version: MD5 of the file
    uint32_t CRC = 0;      // none: the hash is check enough
    std::vector<std::string> Dependencies;

    DESCRIBE(AssetBundleInfo, fields(Name, NameHash, Hash, CRC, Dependencies))
};

namespace bundle_cache {

bool Has(const AssetBundleInfo& info);
// Null when this version isn't there, or is damaged.
std::shared_ptr<engine::Bundle> Open(const AssetBundleInfo& info);
// Tells whether the file is this version. Then it is there, unless the disk refuses it, which the log says.
bool Keep(const AssetBundleInfo& info, const std::string& file);
void Remove(const AssetBundleInfo& info);
void RemoveUnused();

}  // namespace bundle_cache
}  // namespace game
