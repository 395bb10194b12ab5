#pragma once
// The player's inbox.

#include "data/messages/player.h"
#include "data/messages/records.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerMessages final : public ServerClass<DevServerMessages, MUserMessages, MReadMessage, MDeleteMessage> {
public:
    // When the client requests the inbox, the oldest messages beyond this number are deleted, read ones first.
    static constexpr int MaxMessages = 15;

    DESCRIBE(DevServerMessages)

private:
    Reply<MUserMessages> Serve(MUserMessages::CMsg request, PlayerRecords player) override;
    Reply<MReadMessage> Serve(MReadMessage::CMsg request, PlayerRecords player) override;
    Reply<MDeleteMessage> Serve(MDeleteMessage::CMsg request, PlayerRecords player) override;
};

}  // namespace game
