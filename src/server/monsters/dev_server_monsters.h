#pragma once
// What is changed on creatures that the player has: their levels, their runes, and whether they may be given away. And
// which kinds he has met.

#include "data/messages/monsters.h"
#include "data/messages/player.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerMonsters final
    : public ServerClass<DevServerMonsters, MLevelUp, MEquipRune, MLockMonster, MEncyclopediaUpdate> {
public:
    DESCRIBE(DevServerMonsters)

private:
    Reply<MLevelUp> Serve(MLevelUp::CMsg request, PlayerRecords player) override;
    Reply<MEquipRune> Serve(MEquipRune::CMsg request, PlayerRecords player) override;
    Reply<MLockMonster> Serve(MLockMonster::CMsg request, PlayerRecords player) override;
    Reply<MEncyclopediaUpdate> Serve(MEncyclopediaUpdate::CMsg request, PlayerRecords player) override;
};

}  // namespace game
