/*
 * These dialogue actions prepare what a later screen will read. The two gacha actions run only in
 * a tutorial: they send a request through the Dispatcher and then change the client's own
 * UserCurrencyData, without waiting for a reply. The queue actions stay on the client and just
 * leave a value in UserSelection or HatchSystem, so they have to come before the step that uses
 * it.
 */
#include "tutorial/actions/request_actions.h"

#include "content/types/object_type.h"
#include "core/base/dispatcher.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "monsters/hatch_system.h"
#include "navigation/busy.h"
#include "start/user_selection.h"

using engine::Routine;

namespace game {

STATEMENT_ACTIONS(EnsureGachaTicketAvailableAction, ResetGachaTimeAction, QueueGenderSelectAction,
                  QueueMonsterSelectAction, QueueFactionSelectAction, QueueHatchExitStateAction)

// The client changes its own record by the same rule as the server, so that the player has the ticket at once. The
// server refuses this request while no tutorial is running, for example if the player has already left it.
Routine EnsureGachaTicketAvailableAction::PerformAction() {
    // 0 is the parser's fallback for the tag, so a tag without a usable number sends nothing.
    if (TicketType == 0 || !IsTutorialRunning()) co_return;
    Dispatcher::Send(MEnsureGachaTicketAvailable::CMsg{.TicketType = TicketType});
    // The request has already gone out, so this check only spares the local record a second
    // ticket. With 0 tickets of the type the player gets 1; with 3 nothing is added.
    if (DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::NewGachaTicket, TicketType) >= 1) co_return;
    RewardReceiver::ApplyReward({.RewardType = ZXObjectType::NewGachaTicket,
                                 .Quantity = 1,
                                 .ObjectId = TicketType,
                                 .TrackingSource = RewardSourceType::Gacha,
                                 .TrackingSourceData = "Tutorial"});
}

Routine ResetGachaTimeAction::PerformAction() {
    if (GachaPID == 0 || !IsTutorialRunning()) co_return;
    Dispatcher::Send(MResetGachaTime::CMsg{.GachaPID = GachaPID});
    DataLayer::Instance()->UserCurrencyData->ResetGachaRoll(GachaPID);
}

// This action and the next two write the same field, so the last one to run before the selection
// decides.
Routine QueueGenderSelectAction::PerformAction() {
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Character;
    co_return;
}
Routine QueueMonsterSelectAction::PerformAction() {
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Monster;
    co_return;
}
Routine QueueFactionSelectAction::PerformAction() {
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Faction;
    co_return;
}

Routine QueueHatchExitStateAction::PerformAction() {
    // Only these four names are accepted. With any other ExitState, an empty one included, no
    // entry matches and the override keeps its earlier value.
    for (const State::Type state : {State::Type(State::Map()), State::Type(State::Hub()), State::Type(State::Gacha()),
                                    State::Type(State::Incubation())})
        if (state.Name() == ExitState) HatchSystem::Instance()->SourceStateOverride = state;
    co_return;
}

}  // namespace game
