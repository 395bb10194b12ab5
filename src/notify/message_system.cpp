/*
 * Runs the inbox, Lost Property and the urgent messages that pop up without either. The inbox is
 * loaded and copied into the scene at each opening and destroyed on closing, so MenuContent also
 * tells whether it is open. Leaving a screen closes both windows, and entering the hub or the map
 * looks for an urgent message. The Read flag makes a queue of the urgent ones: ShowUrgent sets it,
 * and GetNextUrgentMessage skips messages that have it. Claims for presents go out in TakePresents
 * and are answered in Handle.
 */
#include "notify/message_system.h"

#include <algorithm>

#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "core/base/dispatcher.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/messages/player.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_message.h"
#include "engine/anim/motion.h"
#include "engine/scene/template.h"
#include "engine/ui/deliberate.h"
#include "frame/action_wait_system.h"
#include "navigation/state_manager.h"
#include "notify/ig_notification_system.h"
#include "notify/letter_sheet.h"
#include "notify/message_item.h"
#include "notify/message_menu_content.h"
#include "notify/urgent_message_popup.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/stash_content.h"
#include "shop/shop_user_interface.h"

namespace game {

SYSTEM(MessageSystem)
REGISTER(UrgentMessagePopup)

namespace {

constexpr engine::Motion::Entrance kInboxFade{.from = {}, .seconds = 0.16f, .real_time = true};

// Blocks all input while it exists.
struct NoTaps {
    NoTaps() { EventSystemSingleton::SwitchInput(false); }
    ~NoTaps() { EventSystemSingleton::SwitchInput(true); }
};

}  // namespace

void MessageSystem::OnAwake() {
    // Leave runs both when a state is requested and when the old one is exited. The second call
    // finds MenuContent null, so the inbox is not closed twice.
    StateManager::CurrentStateRequested.Add(this, &MessageSystem::Leave);
    Start(Initialise());
}

bool MessageSystem::HasPostArrived() {
    return !DataLayer::IsNull() && DataLayer::Instance()->DataLoadFinished<UserMessage>() &&
           DataLayer::Instance()->DataLoadFinished<DevUserMessageData>();
}

engine::Routine MessageSystem::Initialise() {
    co_await engine::Until(&HasPostArrived);
    DataLayer::Instance()->MessagesArrived.Add(this, &MessageSystem::CheckUrgentMessages);
    // Messages that came before the line above subscribed raise no event here, so look for them
    // once by hand.
    CheckUrgentMessages();
}

void MessageSystem::OnEnterState(State::All, State::Type) {
    if (StateManager::IsState<State::Hub>() || StateManager::IsState<State::Map>()) CheckUrgentMessages();
}

// The inbox and Lost Property lie over the screen that the player leaves, so they have to close with it.
void MessageSystem::OnExitState(State::All, State::Type) {
    Leave();
}

void MessageSystem::Leave() {
    Close();
    if (LostProperty) LostProperty->Close();
}

// ---- The inbox ----

std::string MessageSystem::AssetName() const {
    // "menus/Inbox.prefab" gives "Inbox.prefab" here and "Inbox" below. Without a slash, npos + 1
    // wraps to 0 and the whole path is kept; without a dot, nothing is cut off.
    const std::string file = MessageMenuContentPath.substr(MessageMenuContentPath.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

void MessageSystem::Show() {
    // MenuContent is still null during a load, so is_loading_ is what keeps a second call from
    // loading another inbox.
    if (!MenuContent && !is_loading_ && !MessageMenuContentPath.empty()) Load();
}

engine::Async<void> MessageSystem::Load() {
    // The system may be destroyed during the load. This reference is tested after the wait, before
    // any member is touched.
    const engine::Ref<MessageSystem> self = this;
    const std::string name = AssetName();
    is_loading_ = true;
    engine::Ref<engine::Object> original;
    {
        // Lives in the coroutine across the wait, so input is off for the whole load and comes
        // back at the closing brace, whether or not the load succeeded.
        const NoTaps pause;
        original = co_await DataLoader::LoadAsync<engine::Object>(name, name, AssetBundleLoadType::Cached);
    }
    if (!self) co_return;
    is_loading_ = false;
    engine::Object* made = original ? engine::Copy(original, GetObject()) : nullptr;
    MenuContent = made ? made->Get<MessageMenuContent>() : nullptr;
    // The asset failed to load or has no MessageMenuContent. Undo whatever was done; MenuContent
    // stays null, so the next Show tries again.
    if (!MenuContent) {
        if (made) made->Destroy();
        if (original) DataLoader::ReturnAsset(name, true, true, false);
        co_return;
    }
    made->SetSiblingIndex(0);  // Lost Property opens over it
    ExtensionMethods::LocaliseAllTexts(made);
    engine::Motion::Arrive(made, kInboxFade);
    MenuContent->Show();
}

void MessageSystem::Close() {
    if (!MenuContent) return;
    const engine::Ref<engine::Object> menu = MenuContent->GetObject();
    // Cleared before the fade, so that Show can open a new inbox meanwhile and calls such as
    // RemoveItem no longer reach the old one.
    MenuContent = nullptr;
    PutOutBadge();
    // The arguments are passed by value and nothing is captured: a coroutine keeps its parameters,
    // but captures would die with the lambda when Close returns.
    const auto leave = [](engine::Ref<engine::Object> menu, std::string name) -> engine::Async<void> {
        co_await engine::Motion::Leave(menu, kInboxFade);
        // The copy may have gone during the fade. The asset is returned in either case, to match
        // the load.
        if (menu) menu->Destroy();
        DataLoader::ReturnAsset(name, true, true, false);
    };
    leave(menu, AssetName());
}

// Messages to all players (DevMessages) count as unread until the inbox is next opened.
void MessageSystem::PutOutBadge() const {
    const DataLayer& data = *DataLayer::Instance();
    // With no messages at all, all_of is true, so an empty inbox puts the badge out too.
    if (data.DevMessages.Count() == 0 &&
        std::ranges::all_of(data.Messages, [](const auto& entry) { return bool(entry.second->Read); }))
        IGNotificationSystem::Instance()->Clear(IGNType::NewMessage);
}

void MessageSystem::CollapseAll() {
    if (MenuContent) MenuContent->CollapseAll();
}

void MessageSystem::RemoveItem(MessageItem& item) {
    if (MenuContent) MenuContent->RemoveItem(item);
}

void MessageSystem::TakePresents(const std::vector<std::shared_ptr<PendingRewardsData>>& presents,
                                 engine::Object* from) {
    if (presents.empty()) return;
    std::vector<std::string> ids;
    for (const auto& present : presents) ids.push_back(present->PID);
    // Kept for Handle, which needs it when the reply comes.
    presents_from_ = from;
    // Only one object can handle this reply, and other screens claim rewards, too. So register before each request.
    IMessageHandler<MClaimPendingReward, MsgSender::Server>::Register(this);
    ServerWait::Show();
    Dispatcher::Send(MClaimPendingReward::CMsg{
        .UserID = OrvaneAccounts::UserID(), .RequestingExpiredRewards = true, .PendingRewardIDs = std::move(ids)});
}

engine::Routine MessageSystem::Handle(MClaimPendingReward::SMsg reply) {
    ServerWait::Hide();
    RewardReceiver::ApplyRewards(reply.Results);
    ShopUserInterface::Instance()->ShowGains(reply.Results, presents_from_);
    // Takes out what the server lists, which need not be all that was requested.
    RemoveFromStash(reply.PendingRewardPIDsToRemove);
    co_return;
}

void MessageSystem::OnSingletonDestroy() {
    ListenerHandlerSingleton::OnSingletonDestroy();
    IMessageHandler<MClaimPendingReward, MsgSender::Server>::Remove(this);
}

// ---- Lost Property ----

StashContent* MessageSystem::Stash() const {
    return LostProperty ? LostProperty->GetObject()->GetInChildren<StashContent>(true) : nullptr;
}

void MessageSystem::ShowStash() {
    if (!LostProperty) return;
    LostProperty->Open();
    // The list is filled again at each opening, by a routine that runs on the stash itself.
    if (StashContent* stash = Stash()) stash->Start(stash->PopulateItems());
}

// ---- Urgent messages ----

std::shared_ptr<UserMessage> MessageSystem::GetNextUrgentMessage() const {
    std::shared_ptr<UserMessage> next;
    // Of unread urgent messages stamped 100 and 250, this picks 250; once that is marked as read,
    // the next call picks 100.
    for (const auto& [id, message] : DataLayer::Instance()->Messages)
        if (message->Urgent && !message->Read && (!next || message->TimeStamp > next->TimeStamp)) next = message;
    return next;
}

void MessageSystem::CheckUrgentMessages() {
    constexpr int kToTown = 5;  // the lesson that leads the player to the town
    if (UrgentPopup) return;    // when the player closes it, the next one is shown
    const std::shared_ptr<UserMessage> message = GetNextUrgentMessage();
    const auto user = DataLayer::Instance()->UserGameData;
    // Nothing is queued for later here. The message stays unread, and the next arrival of messages
    // or entry to the hub or map looks again.
    if (!message || !user || !user->IsTutorialComplete(kToTown) || ActionWaitSystem::WaitForTutorialFinished() ||
        ActionWaitSystem::WaitForDialogueFinished())
        return;
    // Tested here too, because MessagesArrived can call this on any screen.
    if (StateManager::IsState<State::Hub>() || StateManager::IsState<State::Map>()) ShowUrgent(message);
}

void MessageSystem::ShowUrgent(const std::shared_ptr<UserMessage>& message) {
    if (!UrgentRoot || !UrgentMessageTemplate) return;
    // Set at once, without waiting for the server, or UrgentMessagePopup::Hide would get the same
    // message again as the next one. The test above comes first, so a message with nowhere to
    // appear stays unread.
    message->Read = true;
    Dispatcher::Send(MReadMessage::CMsg{.UserID = OrvaneAccounts::UserID(), .MessageIDs = {*message->ID}});
    UrgentRoot->SetActive(true);
    if (!UrgentPopup) {
        engine::Object* made = engine::Copy(UrgentMessageTemplate, UrgentRoot.Get());
        ExtensionMethods::LocaliseAllTexts(made);
        UrgentPopup = made->Get<UrgentMessagePopup>();
    }
    if (UrgentPopup) UrgentPopup->Show(message);
}

void MessageSystem::HideUrgent() {
    Start(PutUrgentAway());
    PutOutBadge();
}

engine::Routine MessageSystem::PutUrgentAway() {
    const engine::Ref<engine::Object> closing = UrgentPopup ? UrgentPopup->GetObject() : nullptr;
    // Cleared before the wait, so a message that arrives while this popup closes gets a popup of
    // its own. The last line then sees that one and leaves UrgentRoot active for it.
    UrgentPopup = nullptr;
    if (auto* popup = closing ? closing->Get<engine::Popup>() : nullptr) co_await popup->Close();
    if (closing) closing->Destroy();
    if (UrgentRoot && !UrgentPopup) UrgentRoot->SetActive(false);
}

void UrgentMessagePopup::Show(const std::shared_ptr<UserMessage>& message) {
    const Letter letter = ReadLetter(*message);
    if (Subject) Subject->SetContent(letter.subject);
    if (Message) Message->SetContent(letter.words);
    if (Sheet) Sheet->Show(letter);
    GetObject()->SetActive(true);
    engine::Deliberate::RenewAll(GetObject());  // a tap meant for the previous message mustn't close this one
}

void UrgentMessagePopup::Hide() {
    MessageSystem& post = *MessageSystem::Instance();
    // While urgent messages remain, the same popup is filled with the next one, without the checks
    // in CheckUrgentMessages. It is put away after the last.
    if (const auto next = post.GetNextUrgentMessage())
        post.ShowUrgent(next);
    else
        post.HideUrgent();
}

}  // namespace game
