/*
 * Fills each side of an arena battle again for a given round. Both coroutines look up that round's
 * members, start adding them all together, wait for all of them, and then sort the team by the
 * order of the source list. A round without a team ends the coroutine early, with nobody added and
 * no welcome.
 */
#include "arena/pvp_teams.h"

#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "data/layer/data_layer.h"
#include "data/layer/pvp_battle_data.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(PlayerPvPTeam)
REGISTER(AIPvPTeam)

engine::Routine PlayerPvPTeam::PopulateTeamAtRound(int round) {
    const auto player = DataLayer::Instance()->PvPData;
    const UserTeamData* team = player ? player->PvPTeamData.GetTeamData(round) : nullptr;
    if (!team) co_return;
    // A copy, because the sort after the wait still reads it, and the player's record could change
    // in the meantime.
    const std::vector<int> members = team->Members;
    std::vector<engine::Async<>> coming;
    for (const int id : members)
        if (const auto monster = MonsterCollection::Instance()->GetMonsterData(id))
            coming.push_back(AddTeamMemberAsync(monster, round, true));
    co_await engine::All(coming);
    // A creature's sort key is its index in the list: with members 7, 3, 9, the creature with MUID
    // 3 gets 1. An id that isn't listed would get 3, the size.
    SortMembers(
        [&](const MonsterData& monster) { return int(std::ranges::find(members, *monster.MUID) - members.begin()); });
    if (round == 0) Welcome();
}

engine::Routine AIPvPTeam::PopulateTeamAtRound(int round) {
    const PvPBattleData& opponent = *PvPBattleData::Instance();
    // Must come before the indexing below, where a negative round would turn into a huge index.
    if (round < 0 || round >= opponent.Rounds()) co_return;
    const auto stored = opponent.Teams[size_t(round)].MonsterDataList;
    const ContentLeagueData* league = UtilityMethods::GetLeagueAt(opponent.Trophies);
    std::vector<engine::Async<>> coming;
    for (const auto& record : stored) {
        const ContentMonsterData* species = record ? record->Content() : nullptr;
        if (!species) continue;
        const int rating =
            MonsterFactory::CalculateMonsterRating(*species, record->lvl, MonsterGrade(int(record->grd)), false);
        const auto monster = MonsterFactory::Instance()->GenerateMonsterData(record, rating);
        if (!monster) continue;
        if (league) monster->AICollectionLevel = league->AICollectionLevel;
        coming.push_back(AddTeamMemberAsync(monster, round, false));
    }
    co_await engine::All(coming);
    // Looks for the record itself instead of an id, so this relies on InitData still being the
    // entry from the stored list.
    SortMembers(
        [&](const MonsterData& monster) { return int(std::ranges::find(stored, monster.InitData) - stored.begin()); });
    if (round == 0) Welcome();
}

}  // namespace game
