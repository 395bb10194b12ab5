#pragma once
// Changes the player's creatures: their levels, grades and runes, and whether they are locked. Also records which
// species the player has seen.

#include "data/messages/monsters.h"
#include "data/messages/player.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/monsters/promotion.h"
#include "data/records/monster_init_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerMonsters final : public ServerClass<DevServerMonsters, MLevelUp, MUpgrade, MAutoUpgrade, MEquipRune,
                                                   MLockMonster, MEncyclopediaUpdate> {
public:
    using Monsters = std::vector<std::shared_ptr<MonsterInitData>>;

    // Return whether these are the right creatures to raise the grade of `monster`, or to boost it. They don't check
    // whether the player can give them up: see GetStayReason.
    static bool AreMaterialMonstersValid(const Monsters& materials, const MonsterInitData& monster, bool isBoost);
    static bool AreMaterialMonstersValidForAutoUpgrade(const Monsters& materials, const MonsterInitData& monster);

    // Returns why the first creature that can't be given away must stay, or None if all of them may leave.
    static engine::Async<StayReason> GetStayReason(PlayerRecords player, Monsters monsters);

    // Returns the runes of creatures that leave, and their price. Refuses if the player can't pay it.
    static std::vector<RewardData> KeepRunes(const UtilityMethods::WornRunes& worn, const UserCurrencyData& purse,
                                             RewardSourceType source);

    // Returns a level for a new creature, similar to those of the player's best creatures. Unused at present.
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
