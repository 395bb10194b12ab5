#pragma once
// Components that show their object only while a feature is open to the player.

#include "core/base/listeners.h"
#include "data/rules/feature_controller.h"
#include "navigation/state_handlers.h"

namespace game {

// For buttons of the map and the hub: checks the feature whenever the player enters one of these screens.
class FeatureButton final : public ListenerHandlerComponent<IStateHandler<State::Map>, IStateHandler<State::Hub>> {
public:
    game::Feature feature = Feature::None;

    void CheckStatus() { GetObject()->SetActive(FeatureController::IsFeatureUnlocked(feature)); }

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    void OnEnterState(State::Map, State::Type) override { CheckStatus(); }
    void OnEnterState(State::Hub, State::Type) override { CheckStatus(); }
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;

    DESCRIBE(FeatureButton, base(engine::Component), fields(feature))
};

// Checks the feature when the object appears, and in ForceFeatureCheck(). If `inverse` is set, the object shows only
// while the feature is closed.
class FeatureComponentActivator final : public engine::Component {
public:
    game::Feature Feature = game::Feature::None;
    bool inverse = false;

    void ForceFeatureCheck();

    void Awake() override { ForceFeatureCheck(); }
    void OnEnable() override { ForceFeatureCheck(); }
    void OnStart() override { ForceFeatureCheck(); }

    DESCRIBE(FeatureComponentActivator, base(engine::Component), fields(Feature, inverse))
};

}  // namespace game
