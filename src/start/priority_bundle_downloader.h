#pragma once
// Downloads the bundles that the player will need next.

#include "engine/core/object.h"
#include "engine/scene/reference.h"
#include "engine/ui/slider.h"

namespace game {

struct PriorityBundleGroup {
    std::string Group;    // "Common" for all players, "Sub_3" for those on the third part of the map, "Background"
    std::string Bundles;  // names, separated by commas

    DESCRIBE(PriorityBundleGroup, fields(Group, Bundles))
};

class PriorityBundleDownloader final : public engine::Component {
public:
    // Does nothing before the player's first victory.
    engine::Async<void> RunPriorityBundleLoading(bool showUI);
    // Downloads less urgent bundles in the background. Nothing calls this yet.
    void RunBackgroundBundleLoading();
    void UpdateProgress(int majorProgress, int majorTotal, int minorProgress, int minorTotal);

    DESCRIBE(PriorityBundleDownloader, base(engine::Component), fields(LoadingUIRoot, LoadingBar))

private:
    engine::Ref<engine::Object> LoadingUIRoot;
    engine::Ref<engine::Slider> LoadingBar;
};

}  // namespace game
