#pragma once
// Bundles that are offered by themselves on the map and in the hub: because of what the player did, because of a
// creature that he got, and one last time before they are gone. Each shows nothing, and says so, when its offer has
// run out since the check.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "start/auto_open_screen.h"

namespace game {

class PAUConversionSystem final : public MonoSingleton<PAUConversionSystem>, public IAutoOpenScreen {
public:
    bool CheckForConversionTrigger() {
        NOT_BUILT("offers for what the player did");
        return false;
    }
    bool ShowConversionOffer() { return false; }
    bool IsRunning() const { return false; }  // the offer is shown

    bool AutoOpen() override { return ShowConversionOffer(); }

    DESCRIBE(PAUConversionSystem)
};

class PersonalizedBundleSystem final : public MonoSingleton<PersonalizedBundleSystem>, public IAutoOpenScreen {
public:
    bool CheckForPopup() {
        NOT_BUILT("offers for a creature");
        return false;
    }
    bool ShowBundle() { return false; }

    bool AutoOpen() override { return ShowBundle(); }

    DESCRIBE(PersonalizedBundleSystem)
};

class BundleLastChanceSystem final : public MonoSingleton<BundleLastChanceSystem>, public IAutoOpenScreen {
public:
    bool CheckForLastChances() {
        NOT_BUILT("the last chance for a bundle");
        return false;
    }
    bool ShowLastChanceBundleOffer() { return false; }

    bool AutoOpen() override { return ShowLastChanceBundleOffer(); }

    DESCRIBE(BundleLastChanceSystem)
};

}  // namespace game
