/*
 * Holds the opponent's name, region, avatar, trophies and teams for a fight in the arena, until
 * they are replaced or cleared.
 */
#include "data/layer/pvp_battle_data.h"

#include "data/rules/battle_rules.h"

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

// Trophies keeps its value, so it says nothing about whether there is an opponent.
void PvPBattleData::ClearBattleData() {
    PlayerName = PlayerRegion = PlayerAvatar = "";
    Teams.clear();
}

// One team is enough for a single round; any other number of rounds requires at least three.
bool PvPBattleData::HaveBattleData(int rounds) const {
    return !PlayerName.empty() && !PlayerRegion.empty() && !PlayerAvatar.empty() && Rounds() >= (rounds == 1 ? 1 : 3);
}

int PvPBattleData::GetTeamRating() const {
    return UtilityMethods::GetTeamRating(Teams);
}

}  // namespace game
