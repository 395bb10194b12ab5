#pragma once
// Tokens become creatures: those of a kind that one, wild ones of a rarity any of it.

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
