/*
 * Fills the gaps in the player's arena teams and sets up an invented opponent. Both functions
 * write into shared singletons, so what they set stays there for later readers.
 */
#include "devtools/arena_opponent.h"

#include <algorithm>

#include "content/global.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/contains.h"
#include "server/cloud/rivals.h"

namespace game {

void FillArenaTeams() {
    std::vector<std::shared_ptr<MonsterData>> monsters = MonsterCollection::Instance()->GetMonstersList();
    std::ranges::stable_sort(monsters, std::greater(), [](const auto& monster) { return *monster->Rating; });
    auto& teams = DataLayer::Instance()->PvPData->PvPTeamData;
    const std::vector<int> members = teams.GetAllTeamMembers();
    // Creatures that already have a place are taken out first, so none gets a second one.
    std::erase_if(monsters, [&](const auto& monster) { return engine::Contains(members, int(monster->MUID)); });
    for (int round = 0; round < 3; ++round)
        for (int& member : teams.GetTeamData(round)->Members) {
            // A negative member marks an empty place: 7, -1, -1 keeps 7 and takes the two best
            // rated creatures left. Once none are left, places stay empty.
            if (member >= 0 || monsters.empty()) continue;
            member = monsters.front()->MUID;
            monsters.erase(monsters.begin());
        }
}

void MeetRival(int number, int rounds) {
    const RealPlayerPvPData rival = cloud::MakeRival(number);
    PvPBattleData::Instance()->SetData(rival.Name, rival.Region, rival.Avatar, rival.Trophies,
                                       rival.GetTeams(rounds).value_or(std::vector<Team>()));
    Global::BattleMode = BattleModeType::PvP;
}

}  // namespace game
