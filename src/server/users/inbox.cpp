/*
 * Serves the player's inbox and changes it in place. Fetching it first adds the letters that are
 * due, then cuts the list to size and sends what remains. Marking messages as read matters for
 * that cut, as it makes them go sooner. IDs that aren't in the inbox are ignored when reading or
 * deleting.
 */
#include "server/users/inbox.h"

#include <algorithm>

#include "data/records/user_message.h"
#include "engine/base/contains.h"
#include "server/users/letters.h"

namespace game {

SERVER_CLASS(DevServerMessages)

namespace {

using Message = std::shared_ptr<UserMessage>;

void ThrowAwaySurplus(std::vector<Message>& inbox) {
    if (inbox.size() <= DevServerMessages::MaxMessages) return;
    std::vector<Message> oldest = inbox;
    // False sorts before true, so read messages come first, each group by age. With 17 messages of
    // which one is read, that one and the oldest unread one go. Sorting a copy keeps the inbox in
    // its own order.
    std::ranges::stable_sort(oldest, {},
                             [](const Message& message) { return std::pair(!message->Read, *message->TimeStamp); });
    oldest.resize(inbox.size() - DevServerMessages::MaxMessages);
    std::erase_if(inbox, [&](const Message& message) { return engine::Contains(oldest, message); });
}

}  // namespace

Reply<MUserMessages> DevServerMessages::Serve(MUserMessages::CMsg, PlayerRecords player) {
    co_await WriteDueLetters(player);
    const auto inbox = co_await player.LoadData<UserMessage>();
    ThrowAwaySurplus(inbox->DataList);
    co_return MUserMessages::SMsg{.Data = engine::ToJson(*inbox), .IsLastMessage = true};
}

Reply<MReadMessage> DevServerMessages::Serve(MReadMessage::CMsg request, PlayerRecords player) {
    const auto inbox = co_await player.LoadData<UserMessage>();
    for (const Message& message : inbox->DataList)
        if (engine::Contains(request.MessageIDs, *message->ID)) message->Read = true;
}

Reply<MDeleteMessage> DevServerMessages::Serve(MDeleteMessage::CMsg request, PlayerRecords player) {
    const auto inbox = co_await player.LoadData<UserMessage>();
    std::erase_if(inbox->DataList,
                  [&](const Message& message) { return engine::Contains(request.MessageIDs, *message->ID); });
}

}  // namespace game
