#pragma once
// Messages to the player, and what he has left lying about. Urgent messages show themselves, without the inbox.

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
    // ---- The post ----
    static bool HasPostArrived();  // the letters to the player, and those to everybody
    void Show();
    void Close();
    void PutOutBadge() const;  // when nothing is left to read
    void CollapseAll();
    void RemoveItem(MessageItem& item);
    engine::Ref<MessageMenuContent> MenuContent;  // while it is open
    // What lies beside letters, from where it is shown. They are the player's also when he has left the post meanwhile.
    void TakePresents(const std::vector<std::shared_ptr<PendingRewardsData>>& presents, engine::Object* from);

    // ---- Lost Property ----
    void ShowStash();
    StashContent* Stash() const;  // null without that screen
    void Leave();                 // closes it, and the post

    // ---- Urgent ones, the newest first ----
    void CheckUrgentMessages();  // shows the next one, when the game is idle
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
