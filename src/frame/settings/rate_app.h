#pragma once
// Whether the player likes the game. He is asked on the map, in a calm moment after a battle that he has won for the
// first time; which battles, and how often at most, is configured (ClientConfig::RateAppBattles). Who likes it is led
// to the store, who doesn't can write to us.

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
    static void TriggerAndroidReviewPopup();  // the game's page in the store; where there is none, it says thanks

    bool QueuePopup = false;  // asks when the map opens next

    using IStateHandler<State::Battle>::StateListenerPriority;
    int StateListenerPriority(State::Map) const override { return -1; }
    void OnEnterState(State::Map, State::Type previousState) override;
    // The next battle may be lost, and nobody is asked then whether he likes it here.
    void OnEnterState(State::Battle, State::Type previousState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(RateAppManager, base(engine::Component))

private:
    engine::TaskHandle calm_moment_;  // waits for one
};

class RateAppPopup final : public engine::Component {
public:
    void Show() {}  // its animation begins with the first question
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
