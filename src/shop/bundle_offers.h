#pragma once
// Boxes whose window opens by itself on the map and in the hub: because of what the player did, because of a creature
// that he got, and one last time before they are gone. Each shows nothing, and says so, when its offer has run out
// since the check.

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
    bool IsRunning() const { return is_running_; }  // the offer is shown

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
    void RegisterBundle(unsigned pid);    // the player has seen it
    void DeregisterBundle(unsigned pid);  // the player has bought it, or let it go

    bool AutoOpen() override { return ShowLastChanceBundleOffer(); }

    DESCRIBE(BundleLastChanceSystem)

private:
    const ContentPersonalizedBundleData* personal_ = nullptr;  // found by the last check, or the next one
    const ContentBundleData* bundle_ = nullptr;
    bool IsWatched(unsigned pid) const;
    std::vector<unsigned> asked_, let_go_;  // the player's record may not know of it yet
};

}  // namespace game
