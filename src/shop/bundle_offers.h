#pragma once
// Bundles whose pop-up opens by itself on the map and in the hub: because of what the player did, because of one of
// their creatures, or one last time after the offer has ended.

#include "core/base/listeners.h"
#include "frame/auto_open_screen.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentBundleData;
class ContentPAUConversionData;
class ContentPersonalizedBundleData;

class PAUConversionSystem final : public MonoSingleton<PAUConversionSystem>, public IAutoOpenScreen {
public:
    bool CheckForConversionTrigger();
    bool ShowConversionOffer();
    bool IsRunning() const { return is_running_; }  // an offer is being shown

    bool AutoOpen() override { return ShowConversionOffer(); }

    DESCRIBE(PAUConversionSystem)

private:
    const ContentPAUConversionData* offer = nullptr;
    bool is_running_ = false;
};

class PersonalizedBundleSystem final : public MonoSingleton<PersonalizedBundleSystem>, public IAutoOpenScreen {
public:
    bool CheckForPopup();
    bool ShowBundle();

    bool AutoOpen() override { return ShowBundle(); }

    DESCRIBE(PersonalizedBundleSystem)
};

class BundleLastChanceSystem final : public MonoSingleton<BundleLastChanceSystem>, public IAutoOpenScreen {
public:
    bool CheckForLastChances();
    bool ShowLastChanceBundleOffer();
    void RegisterBundle(unsigned pid);    // call this when the player has seen the bundle
    void DeregisterBundle(unsigned pid);  // call this when the player has bought it, or turned down the last chance

    bool AutoOpen() override { return ShowLastChanceBundleOffer(); }

    DESCRIBE(BundleLastChanceSystem)

private:
    const ContentPersonalizedBundleData* personal_ = nullptr;  // the last check sets this, bundle_ or neither
    const ContentBundleData* bundle_ = nullptr;
    bool IsWatched(unsigned pid) const;
    std::vector<unsigned> asked_, let_go_;  // PIDs that the server was told to add, and to remove
};

}  // namespace game
