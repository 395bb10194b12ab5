#pragma once
// What is changed on creatures that the player has: their levels and grades, their runes, and whether they may be given
// away. And which kinds he has met.

#include "data/messages/monsters.h"
#include "data/messages/player.h"
#include "data/monsters/nests_and_runes.h"
#include "data/monsters/promotion.h"
#include "data/records/monster_init_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerMonsters final : public ServerClass<DevServerMonsters, MLevelUp, MUpgrade, MAutoUpgrade, MEquipRune,
                                                   MLockMonster, MEncyclopediaUpdate> {
public:
    using Monsters = std::vector<std::shared_ptr<MonsterInitData>>;

    // Whether these can be given up for the next grade of a creature, or for a boost.
    static bool AreMaterialMonstersValid(const Monsters& materials, const MonsterInitData& monster, bool isBoost);
    static bool AreMaterialMonstersValidForAutoUpgrade(const Monsters& materials, const MonsterInitData& monster);

    // What keeps the first of them who has a reason to stay; None when all may leave.
    static engine::Async<Bond> GetBond(PlayerRecords player, Monsters monsters);

    // What creatures wear who leave: the player has it back for a price. Refuses when he can't pay.
    static std::vector<RewardData> KeepRunes(const UtilityMethods::WornRunes& worn, const UserCurrencyData& purse,
                                             RewardSourceType source);

    // For a creature that comes to the player: about as strong as those that he has.
    static engine::Async<int> GetLevelForMonsterDrop(PlayerRecords player);

    DESCRIBE(DevServerMonsters)

private:
    static std::shared_ptr<MonsterInitData> Find(const Stored<MonsterInitData>& monsters, int id);  // null: none

    Reply<MLevelUp> Serve(MLevelUp::CMsg request, PlayerRecords player) override;
    Reply<MUpgrade> Serve(MUpgrade::CMsg request, PlayerRecords player) override;
    Reply<MAutoUpgrade> Serve(MAutoUpgrade::CMsg request, PlayerRecords player) override;
    Reply<MEquipRune> Serve(MEquipRune::CMsg request, PlayerRecords player) override;
    Reply<MLockMonster> Serve(MLockMonster::CMsg request, PlayerRecords player) override;
    Reply<MEncyclopediaUpdate> Serve(MEncyclopediaUpdate::CMsg request, PlayerRecords player) override;
};

}  // namespace game
