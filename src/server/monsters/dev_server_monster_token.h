#pragma once
// Exchanges tokens for creatures. Tokens of a creature give that creature, wild tokens a random one of their rarity.

#include "data/messages/monsters.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerMonsterToken final
    : public ServerClass<DevServerMonsterToken, MSummonMonsterFromToken, MSummonMonsterFromWildToken> {
public:
    DESCRIBE(DevServerMonsterToken)

private:
    Reply<MSummonMonsterFromToken> Serve(MSummonMonsterFromToken::CMsg request, PlayerRecords player) override;
    Reply<MSummonMonsterFromWildToken> Serve(MSummonMonsterFromWildToken::CMsg request, PlayerRecords player) override;
};

}  // namespace game
