#pragma once
// Knows all bundles of assets, and loads each with those that it needs.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class BundleLoader final : public MonoSingleton<BundleLoader> {
public:
    bool Initialised = false;

    engine::Async<void> Initialise() {  // reads the lists of bundles
        NOT_BUILT("bundles of assets");
        Initialised = true;
        co_return;
    }

    DESCRIBE(BundleLoader)
};

}  // namespace game
