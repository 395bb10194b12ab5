#pragma once
// Asks the player whether they like the game: on the map, when the game is idle after the first win of certain battles
// (ClientConfig::RateAppBattles). Players who like the game are asked to rate it in the store; the others can send
// feedback. Players aren't asked any more once they have agreed to rate the game, or have said RateAppMaxDisplays times
// that they like it.

#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "navigation/state_handlers.h"

namespace game {

class UserData;

class RateAppManager final : public ListenerHandlerSingleton<RateAppManager, IStateHandler<State::Map>,
                                                             IStateHandler<State::Battle>, IDataObserver<UserData>> {
public:
    // Opens the game's page in the store, or only says thanks if that isn't possible.
    static void TriggerAndroidReviewPopup();

    bool QueuePopup = false;  // ask the player when the map opens next

    using IStateHandler<State::Battle>::StateListenerPriority;
    int StateListenerPriority(State::Map) const override { return -1; }
    void OnEnterState(State::Map, State::Type previousState) override;
    // Cancels the question: the player may lose this battle, and shouldn't be asked after a defeat.
    void OnEnterState(State::Battle, State::Type previousState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(RateAppManager, base(engine::Component))

private:
    engine::TaskHandle calm_moment_;  // waits until the game is idle
};

class RateAppPopup final : public engine::Component {
public:
    void Show() {}  // nothing to do: the animation starts with the first question
    void Hide() {}

    void HandleUserLike();
    void HandleUserDislike();
    void HandleUserRatingCancel();
    void HandleUserRatingConfirm();

    DESCRIBE(RateAppPopup, base(engine::Component), fields(Animator),
             method(HandleUserLike, HandleUserDislike, HandleUserRatingCancel, HandleUserRatingConfirm))

private:
    engine::Ref<engine::Animator> Animator;
};

}  // namespace game
