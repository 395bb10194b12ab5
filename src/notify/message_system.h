#pragma once
// Opens the inbox and Lost Property, and shows urgent messages by itself, without the inbox.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/rewards.h"
#include "engine/scene/reference.h"
#include "engine/ui/popup.h"
#include "navigation/state_handlers.h"

namespace game {

class MessageItem;
class MessageMenuContent;
class PendingRewardsData;
class StashContent;
class UrgentMessagePopup;
class UserMessage;

class MessageSystem final : public ListenerHandlerSingleton<MessageSystem, IStateHandler<State::All>>,
                            public IMessageHandler<MClaimPendingReward, MsgSender::Server> {
public:
    // ---- The inbox ----
    static bool HasPostArrived();  // the messages to this player and those to all players are loaded
    void Show();
    void Close();
    void PutOutBadge() const;  // turns the inbox's badge off if all messages are read
    void CollapseAll();
    void RemoveItem(MessageItem& item);
    engine::Ref<MessageMenuContent> MenuContent;  // null while the inbox is closed
    // Takes presents that came with letters. `from` is where they are shown. The player gets them even if the inbox is
    // closed before the server replies.
    void TakePresents(const std::vector<std::shared_ptr<PendingRewardsData>>& presents, engine::Object* from);

    // ---- Lost Property ----
    void ShowStash();
    StashContent* Stash() const;  // null if the template has no Lost Property
    void Leave();                 // closes Lost Property and the inbox

    // ---- Urgent messages, the newest first ----
    void CheckUrgentMessages();  // shows the next one, unless it would interrupt the player
    std::shared_ptr<UserMessage> GetNextUrgentMessage() const;
    void ShowUrgent(const std::shared_ptr<UserMessage>& message);
    void HideUrgent();

    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(MessageSystem, base(engine::Component),
             fields(LostProperty, UrgentRoot, UrgentMessageTemplate, MessageMenuContentPath))

private:
    void OnAwake() override;
    void OnSingletonDestroy() override;
    engine::Routine Handle(MClaimPendingReward::SMsg reply) override;
    engine::Routine PutUrgentAway();
    engine::Routine Initialise();
    engine::Async<void> Load();
    std::string AssetName() const;

    engine::Ref<engine::Popup> LostProperty;
    engine::Ref<engine::Object> UrgentRoot, UrgentMessageTemplate;
    std::string MessageMenuContentPath;
    engine::Ref<UrgentMessagePopup> UrgentPopup;
    engine::Ref<engine::Object> presents_from_;
    bool is_loading_ = false;
};

}  // namespace game
