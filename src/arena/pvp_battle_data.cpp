/*
 * Keeps the opponent of an arena battle, filled by SetData() and emptied by ClearBattleData(). It
 * also tells whether the data is complete enough for a number of rounds, and how strong the
 * opponent's monsters are on average.
 */
#include "arena/pvp_battle_data.h"

#include "engine/base/number.h"
#include "monsters/monster_factory.h"

namespace game {

SYSTEM(PvPBattleData)

void PvPBattleData::SetData(const PlayerRequestResponse& player) {
    SetData(player.PlayerName, player.PlayerRegion, player.PlayerAvatar, player.Trophies, player.Teams);
}

void PvPBattleData::SetData(std::string name, std::string region, std::string avatar, int trophies,
                            std::vector<Team> teams) {
    PlayerName = std::move(name);
    PlayerRegion = std::move(region);
    PlayerAvatar = std::move(avatar);
    Trophies = trophies;
    Teams = std::move(teams);
}

void PvPBattleData::ClearBattleData() {
    PlayerName = PlayerRegion = PlayerAvatar = "";
    Teams.clear();
}

bool PvPBattleData::HaveBattleData(int rounds) const {
    // One round needs one team; any other number, 2 included, needs three.
    return !PlayerName.empty() && !PlayerRegion.empty() && !PlayerAvatar.empty() && Rounds() >= (rounds == 1 ? 1 : 3);
}

int PvPBattleData::GetTeamRating() const {
    int sum = 0, count = 0;
    for (const Team& team : Teams)
        for (const auto& monster : team.MonsterDataList) {
            const ContentMonsterData* content = monster->Content();
            // Monsters without content count neither in the sum nor in the number, so they don't
            // lower the average. Ratings of 100, 100 and 101 give 301 / 3, rounded to 100. With no
            // monsters left the result is 0, which avoids dividing by zero.
            if (!content) continue;
            sum +=
                MonsterFactory::CalculateMonsterRating(*content, monster->lvl, MonsterGrade(int(monster->grd)), false);
            ++count;
        }
    return count > 0 ? engine::RoundToInt(float(sum) / float(count)) : 0;
}

}  // namespace game
