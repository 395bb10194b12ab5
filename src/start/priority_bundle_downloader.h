#pragma once
// Fetches the bundles that this player needs next, before he comes there.

#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "engine/ui/slider.h"

namespace game {

struct PriorityBundleGroup {
    std::string Group;    // "Common" for all players, "Sub_3" for those on the third part of the map
    std::string Bundles;  // names with commas between them

    DESCRIBE(PriorityBundleGroup, fields(Group, Bundles))
};

class PriorityBundleDownloader final : public engine::Component {
public:
    // Nothing before he is on the map.
    engine::Async<void> RunPriorityBundleLoading(bool showUI);
    // What can come beside the game. Nobody waits for it.
    void RunBackgroundBundleLoading();
    void UpdateProgress(int majorProgress, int majorTotal, int minorProgress, int minorTotal);

    DESCRIBE(PriorityBundleDownloader, base(engine::Component), fields(LoadingUIRoot, LoadingBar))

private:
    engine::Ref<engine::Object> LoadingUIRoot;
    engine::Ref<engine::Slider> LoadingBar;
};

}  // namespace game
