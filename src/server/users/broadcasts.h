#pragma once
// Delivers messages and gifts from the developers to the player: see data/records/dev_broadcasts.h.

#include "data/messages/player.h"
#include "data/messages/records.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerDevMessages final : public ServerClass<DevServerDevMessages, MDevUserMessages, MDevUserMessageWrite> {
public:
    static void Cleanup();  // stops listening for new messages; call it when the game reloads

    DESCRIBE(DevServerDevMessages)

private:
    Reply<MDevUserMessages> Serve(MDevUserMessages::CMsg request, PlayerRecords player) override;
    Reply<MDevUserMessageWrite> Serve(MDevUserMessageWrite::CMsg request, PlayerRecords player) override;
};

class DevServerDevPendingRewards final
    : public ServerClass<DevServerDevPendingRewards, MDevPendingRewards, MDevPendingRewardsWrite> {
public:
    static void Cleanup();

    DESCRIBE(DevServerDevPendingRewards)

private:
    Reply<MDevPendingRewards> Serve(MDevPendingRewards::CMsg request, PlayerRecords player) override;
    Reply<MDevPendingRewardsWrite> Serve(MDevPendingRewardsWrite::CMsg request, PlayerRecords player) override;
};

}  // namespace game
