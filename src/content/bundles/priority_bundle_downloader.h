#pragma once
// Fetches the pictures and sounds that this player needs next, before he comes there.

#include "engine/base/not_built.h"
#include "engine/core/object.h"

namespace game {

class PriorityBundleDownloader final : public engine::Component {
public:
    engine::Async<void> RunPriorityBundleLoading(bool showUI) {
        NOT_BUILT("bundles that are fetched early");
        co_return;
    }

    DESCRIBE(PriorityBundleDownloader, base(engine::Component))
};

}  // namespace game
