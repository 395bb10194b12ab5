#pragma once
// The list of all versions of the game that may still play, with the place where each finds its content and its server.

#include <memory>
#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

DESCRIBED_ENUM(OrvaneEnvironment, DEV, QA, LIVE)

struct VersionToServerEntry {
    std::string Version;   // of the game, exactly
    std::string GCBucket;  // where its content lies
    int SaveVersion = 1;   // the format of the records that it writes
    int TermsVersion = 1;
    std::string Environment = "LIVE";
    std::string MaintenanceTitle, MaintenanceBody;  // text ids or texts; while there is one, nobody plays
    bool IsDeprecated = false;                      // only still served to old phones

    OrvaneEnvironment _Env = OrvaneEnvironment::DEV;  // Environment, once the row is picked

    bool IsInMaintenance() const { return !MaintenanceTitle.empty() || !MaintenanceBody.empty(); }

    DESCRIBE(VersionToServerEntry, fields(Version, GCBucket, SaveVersion, TermsVersion, Environment, MaintenanceTitle,
                                          MaintenanceBody, IsDeprecated))
};

struct VersionToServerInfo {
    std::vector<VersionToServerEntry> VersionToServerData;

    // Null when the version may not play.
    std::shared_ptr<const VersionToServerEntry> GetServerAddressFromVersion(const std::string& version) const;

    static bool IsPhoneDeprecated();       // too old for newer versions of the game
    static std::string GetMinOSVersion();  // the oldest system on which newer versions run

    DESCRIBE(VersionToServerInfo, fields(VersionToServerData))
};

}  // namespace game
