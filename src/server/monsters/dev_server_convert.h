#pragma once
// Exchanges creatures for tokens and points of the player's house, and three runes for a better one.

#include "data/messages/monsters.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerConvert final : public ServerClass<DevServerConvert, MConvertMonsters, MCraftRune> {
public:
    DESCRIBE(DevServerConvert)

private:
    Reply<MConvertMonsters> Serve(MConvertMonsters::CMsg request, PlayerRecords player) override;
    Reply<MCraftRune> Serve(MCraftRune::CMsg request, PlayerRecords player) override;
};

}  // namespace game
