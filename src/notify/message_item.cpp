/*
 * Keeps a row of the inbox in step with its message and passes on what the player does with it.
 * SetData() has to come first, as Refresh() and Tap() use Message without a check. The row itself
 * only knows whether it is expanded; the sheet with the whole letter belongs to the menu, which is
 * reached through MessageSystem.
 */
#include "notify/message_item.h"

#include "core/base/dispatcher.h"
#include "data/messages/player.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_message.h"
#include "engine/base/text.h"
#include "frame/pop_up_handler.h"
#include "frame/settings/feedback_popup.h"
#include "notify/letter_sheet.h"
#include "notify/message_menu_content.h"
#include "notify/message_system.h"
#include "online/orvane_accounts.h"
#include "rewards/hud/presents.h"

namespace game {

REGISTER(MessageItem)

void MessageItem::SetData(std::shared_ptr<UserMessage> message) {
    Message = std::move(message);
    Letter letter = ReadLetter(*Message);
    letter.words = engine::Join(engine::Split(letter.words, '\n', engine::Empty::Drop), " ");  // a row is one line high
    if (Sheet) Sheet->Show(letter);
    Refresh();
}

void MessageItem::Refresh() {
    const auto presents = PresentsOf(*Message);
    if (Unread) Unread->SetActive(!Message->Read);
    if (Gift) {
        Gift->SetActive(!presents.empty());
        if (!presents.empty()) ShowPresent(*Gift, presents[0]->PendingReward);
    }
    if (Taken) Taken->SetActive(!TakenFrom(*Message).empty());
    // Urgent wins over the other two. A letter that was read looks normal until its last present
    // is taken.
    if (PanelBG)
        PanelBG->SetSprite(Message->Urgent                     ? UrgentSprite
                           : Message->Read && presents.empty() ? ReadSprite
                                                               : NormalSprite);
}

void MessageItem::Tap() {
    // Only the first tap tells the server, and the row changes without waiting for a reply.
    if (!Message->Read) {
        Message->Read = true;
        Dispatcher::Send(MReadMessage::CMsg{.UserID = OrvaneAccounts::UserID(), .MessageIDs = {*Message->ID}});
        Refresh();
    }
    if (IsExpanded) return CollapseItem();
    MessageSystem* post = MessageSystem::Instance();
    // IsExpanded is set after this call, which is there to close open rows, and before Open(),
    // which finds the letter to show by that flag.
    post->CollapseAll();
    IsExpanded = true;
    if (post->MenuContent) post->MenuContent->Open(*this);
}

void MessageItem::CollapseItem() {
    // The flag is cleared before the sheet closes, so a repeated call ends here.
    if (!std::exchange(IsExpanded, false)) return;
    if (MessageMenuContent* menu = MessageSystem::Instance()->MenuContent) menu->CloseSheet();
}

void MessageItem::DeleteItem() {
    MessageSystem::Instance()->RemoveItem(*this);
}

void MessageItem::Reply() {
    PopUpHandler::Instance()->ShowFeedbackPopup(FeedbackPopupSource::Inbox);
}

}  // namespace game
