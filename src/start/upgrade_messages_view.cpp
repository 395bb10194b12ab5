/*
 * Takes messages one by one from the queue in upgrade_messages and shows them in the same two
 * texts. AutoOpen() brings up the first, and ProcessItteration() the next one, until none is left
 * and AutoOpenStateSystem is told that this screen has finished.
 */
#include "start/upgrade_messages_view.h"

#include "frame/auto_open_state_system.h"
#include "online/message_popup.h"

namespace game {

SYSTEM(UpgradeMessagesView)

void UpgradeMessagesView::QueueMessage(const std::string& id, const UpgradeMessage& message) {
    upgrade_messages::Queue(id, message);
}

bool UpgradeMessagesView::HasPendingMessages() {
    return !upgrade_messages::Pending().empty();
}

bool UpgradeMessagesView::HasPendingOrActiveMessages() const {
    return IsShown(content) || HasPendingMessages();
}

bool UpgradeMessagesView::DisplayNextMessage() {
    const UpgradeMessage message = upgrade_messages::TakeNext();
    // A message without body lines counts as the end of the series, so a queued message needs at
    // least one.
    if (message.BodyLocIDs.empty()) return false;

    std::vector<std::string> lines;
    for (const std::string& line : message.BodyLocIDs)
        if (!line.empty()) lines.push_back(UpgradeMessage::Evaluate(line));
    if (title) title->SetContent(UpgradeMessage::Evaluate(message.TitleLocID));
    if (body) body->SetContent(engine::Join(lines, "\n"));
    ShowMessage(content);
    return true;
}

void UpgradeMessagesView::ProcessItteration() {
    if (DisplayNextMessage()) return;
    ShowMessage(content, false);
    AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(this, true);
}

}  // namespace game
