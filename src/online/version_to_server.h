#pragma once
// The list of all versions of the game that can still be played, and where each has its content.

#include <memory>
#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

DESCRIBED_ENUM(OrvaneEnvironment, DEV, QA, LIVE)

struct VersionToServerEntry {
    std::string Version;   // of the game; has to match exactly
    std::string GCBucket;  // where the version has its content
    int SaveVersion = 1;   // the format of the records that the version writes
    int TermsVersion = 1;
    std::string Environment = "LIVE";
    std::string MaintenanceTitle, MaintenanceBody;  // text ids or texts; if set, the server is in maintenance
    bool IsDeprecated = false;                      // only phones that are too old for newer versions may play it

    OrvaneEnvironment _Env = OrvaneEnvironment::DEV;  // parsed from Environment when the row is picked

    bool IsInMaintenance() const { return !MaintenanceTitle.empty() || !MaintenanceBody.empty(); }

    DESCRIBE(VersionToServerEntry, fields(Version, GCBucket, SaveVersion, TermsVersion, Environment, MaintenanceTitle,
                                          MaintenanceBody, IsDeprecated))
};

struct VersionToServerInfo {
    std::vector<VersionToServerEntry> VersionToServerData;

    // Returns null if the version isn't in the list, or if it is deprecated and this device can run a newer one.
    std::shared_ptr<const VersionToServerEntry> GetServerAddressFromVersion(const std::string& version) const;

    static bool IsPhoneDeprecated();       // too old for newer versions of the game
    static std::string GetMinOSVersion();  // the oldest system of a phone on which newer versions run; "??" elsewhere

    DESCRIBE(VersionToServerInfo, fields(VersionToServerData))
};

}  // namespace game
