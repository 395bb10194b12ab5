/*
 * Keeps the list as one text preference: SetPendingBundles joins the PIDs and overwrites the
 * stored text, and GetPendingBundles splits it again.
 */
#include "shop/pending_bundles.h"

#include "content/util/parsing.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"

namespace game {
namespace {

constexpr const char* kPendingBundlesKey = "PendingPersonalizedBundlesKey";  // its value is a list of PIDs: "12|34"

}  // namespace

std::vector<unsigned> GetPendingBundles() {
    return UtilityMethods::SplitToUInts(engine::Preferences::GetText(kPendingBundlesKey), '|');
}

void SetPendingBundles(const std::vector<unsigned>& pids) {
    std::string text;
    // The separator is added only once text holds something, so {12} gives "12", without a bar.
    for (const unsigned pid : pids) text += (text.empty() ? "" : "|") + engine::ToText(pid);
    engine::Preferences::SetText(kPendingBundlesKey, text);
}

}  // namespace game
