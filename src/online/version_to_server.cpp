/*
 * Finds the row for a version of the game and decides whether this device may have it, with the
 * device's platform and system text as the measure for deprecated rows.
 */
#include "online/version_to_server.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"

namespace game {

std::shared_ptr<const VersionToServerEntry> VersionToServerInfo::GetServerAddressFromVersion(
    const std::string& version) const {
    const auto row = std::ranges::find(VersionToServerData, version, &VersionToServerEntry::Version);
    // On an Android phone whose system text contains API-19 or API-20, a deprecated row is still
    // handed out; on iOS it gives null.
    if (row == VersionToServerData.end() || (row->IsDeprecated && !IsPhoneDeprecated())) return nullptr;
    // The row is copied because _Env has to be filled in and this method is const. The caller's
    // entry also outlives the list.
    auto entry = std::make_shared<VersionToServerEntry>(*row);
    entry->_Env = engine::ParseEnum(entry->Environment, OrvaneEnvironment::LIVE);
    if (engine::EnumName(entry->_Env) != entry->Environment)
        engine::LogWarning("version_to_server.json: '" + entry->Environment +
                           "' isn't an environment; LIVE is used instead");
    return entry;
}

bool VersionToServerInfo::IsPhoneDeprecated() {
    constexpr std::string_view kDeprecatedVerAndroid[] = {"API-19", "API-20"};
    return engine::Device().platform == "android" &&
           std::ranges::any_of(kDeprecatedVerAndroid,
                               [](std::string_view old) { return engine::Contains(engine::Device().system, old); });
}

std::string VersionToServerInfo::GetMinOSVersion() {
    if (engine::Device().platform == "ios") return "10";
    return engine::Device().platform == "android" ? "5.0" : "??";
}

}  // namespace game
