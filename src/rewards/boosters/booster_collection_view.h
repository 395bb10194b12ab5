#pragma once
// Boosters help the player for a limited time. This class shows the screen where the player starts them, and raises an
// event when one starts or ends:
//
//   BoosterCollectionView::Instance()->OnBoosterActivated.Add(this, &Hatchery::SpeedUp);     // with its BoosterType

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/cheats.h"
#include "data/messages/shop.h"
#include "navigation/state_handlers.h"

namespace game {

class BoosterContent;

class BoosterCollectionView final
    : public ListenerHandlerSingleton<BoosterCollectionView, IMessageHandler<MUserActivateBooster, MsgSender::Server>,
                                      IMessageHandler<MUserDeactivateBooster, MsgSender::Server>,
                                      IMessageHandler<MUserDeactivateBoosterCheat, MsgSender::Server>,
                                      IStateHandler<State::BoosterCollection>,
                                      IStateDataHandler<State::BoosterCollection>> {
public:
    engine::Event<BoosterType> OnBoosterActivated, OnBoosterDeactivated;
    engine::Ref<BoosterContent> ContentComponent;  // null unless the screen is loaded

    void OnPurchaseBooster(unsigned boosterPID, double expires);  // boosters bought on their screen start at once

    void Update() override;

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::BoosterCollection, State::Type previousState) override;
    void OnExitState(State::BoosterCollection, State::Type nextState) override;

    DESCRIBE(BoosterCollectionView, base(engine::Component))

private:
    engine::Routine Handle(MUserActivateBooster::SMsg reply) override;
    engine::Routine Handle(MUserDeactivateBooster::SMsg reply) override;
    engine::Routine Handle(MUserDeactivateBoosterCheat::SMsg reply) override;
    void End(unsigned boosterPID);
    double next_look_ = 0;  // when to look for boosters that have run out, in real time
};

}  // namespace game
