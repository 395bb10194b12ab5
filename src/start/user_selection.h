#pragma once
// The choices of a new player: a character, the first creature, and later a house. The tutorial queues one of them and
// changes to State::UserSelect. The server carries out the choice, and its reply is applied here.

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/first_run.h"
#include "navigation/state_handlers.h"
#include "start/user_selection_panel.h"

namespace game {

class UserSelection final
    : public ListenerHandlerSingleton<UserSelection, IMessageHandler<MUserSelection, MsgSender::Server>,
                                      IMessageHandler<MMonsterSelection, MsgSender::Server>,
                                      IMessageHandler<MFactionSelection, MsgSender::Server>,
                                      IStateHandler<State::UserSelect>, IStateDataHandler<State::UserSelect>> {
public:
    enum class Mode { Invalid = -1, Character, Monster, Faction };
    Mode QueuedSelection = Mode::Invalid;  // the choice that the screen shows next

    engine::Routine LoadStateData() override;
    void OnEnterState(State::UserSelect, State::Type previousState) override;
    engine::Routine UnloadStateData() override;

    // ---- The buttons ----
    void ConfirmCharSelection();
    void ConfirmSelections();  // confirms the first creature
    void ConfirmFactionSelection();

    DESCRIBE(UserSelection)

private:
    engine::Async<void> CreateAsync();
    engine::Routine OfferAnotherTry();
    void ShowChoice();
    int Take(SelectionPanelManager* panels, void (UserSelection::*confirm)());
    engine::Routine WaitForAnswer();
    void Release();

    engine::Routine Handle(MUserSelection::SMsg reply) override;
    engine::Routine Handle(MMonsterSelection::SMsg reply) override;
    engine::Routine Handle(MFactionSelection::SMsg reply) override;

    engine::Ref<engine::Object> Canvas;
    engine::Ref<UserSelectionPanel> panel_;
    bool is_waiting_ = false;  // a request to the server is pending
};

}  // namespace game
