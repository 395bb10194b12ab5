#include "content/bundles/priority_bundle_downloader.h"

namespace game {

REGISTER(PriorityBundleDownloader)

}  // namespace game
