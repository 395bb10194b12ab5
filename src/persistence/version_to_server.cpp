/*
 * Looks up a version in a table and returns a copy of its row with the environment parsed.
 */
#include "persistence/version_to_server.h"

#include <algorithm>

namespace game {

std::shared_ptr<const VersionToServerEntry> VersionToServerInfo::GetServerAddressFromVersion(
    const std::string& version) const {
    const auto row = std::ranges::find(VersionToServerData, version, &VersionToServerEntry::Version);
    // Callers get null for an unknown version and for a deprecated one alike.
    if (row == VersionToServerData.end() || row->IsDeprecated) return nullptr;  // this is no old phone
    auto entry = std::make_shared<VersionToServerEntry>(*row);
    entry->_Env = engine::ParseEnum(entry->Environment, OrvaneEnvironment::LIVE);
    return entry;
}

}  // namespace game
