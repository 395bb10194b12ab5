#pragma once
// The button for bundles, on the map and in the hub, and conditions about bundles.

#include "content/catalogue/generic_conditional.h"
#include "core/base/listeners.h"
#include "data/rules/player_conditionals.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class AssetPlace;
class BundleButtonIcon;
class ContentBundleData;

// Shows the bundle whose offer ends first. Ignores bundles without a start date (AvailableFrom).
class BundleButtonController final
    : public ListenerHandlerComponent<IStateHandler<State::Map>, IStateHandler<State::Hub>> {
public:
    void Refresh();
    void Cleanup();

    void OnEnterState(State::Map, State::Type) override { Refresh(); }
    void OnExitState(State::Map, State::Type) override { Cleanup(); }
    void OnEnterState(State::Hub, State::Type) override { Refresh(); }
    void OnExitState(State::Hub, State::Type) override { Cleanup(); }

    DESCRIBE(BundleButtonController, base(engine::Component), fields(BundleIconRoot))

private:
    engine::Routine ShowIcon(std::string name);

    engine::Ref<AssetPlace> BundleIconRoot;
    const ContentBundleData* CurrentBundle = nullptr;
    engine::Ref<BundleButtonIcon> buttonIcon;
};

// Belongs on the root object of each bundle's icon.
class BundleButtonIcon final : public engine::Component {
public:
    void Setup(BundleButtonController* controller, const ContentBundleData* bundle);
    void UpdateTimerText();
    void RestartTextUpdate();
    void Cleanup();
    void OnClick();

    DESCRIBE(BundleButtonIcon, base(engine::Component), fields(TimerText), optional(TitleText), method(OnClick))

private:
    engine::Ref<BundleButtonController> Controller;
    const ContentBundleData* CurrentBundle = nullptr;
    engine::Ref<engine::Text> TitleText, TimerText;
    TimerManager::TimerHandle TimerTextHandle;
};

// True while one of these bundles is Available(). Ignores one-time purchases that the player has already made. Doesn't
// check whether the bundle's feature is unlocked.
class ShopBundleConditional final : public GenericConditionalBase {
public:
    std::vector<unsigned> BundlePIDs;
    DESCRIBE(ShopBundleConditional, base(GenericConditionalBase), fields(BundlePIDs))

protected:
    bool InternalCheckCondition() const override;
};

class HasSeenPersonalizedBundleConditional final : public UserCurrencyDataConditional {
public:
    unsigned BundleID = 0;
    DESCRIBE(HasSeenPersonalizedBundleConditional, base(UserCurrencyDataConditional), fields(BundleID))

protected:
    bool InternalCheckCondition() const override;
};

// When enabled, shows its targets if the condition holds, and hides them otherwise. With TargetState false, it is the
// other way round.
class EnableViaShopBundle final : public engine::Component {
public:
    ShopBundleConditional BundleConditional;
    std::vector<engine::Ref<engine::Object>> Targets;
    bool TargetState = true;

    void RunEnable();
    void OnEnable() override { RunEnable(); }

    DESCRIBE(EnableViaShopBundle, base(engine::Component), fields(BundleConditional, Targets, TargetState))
};

}  // namespace game
