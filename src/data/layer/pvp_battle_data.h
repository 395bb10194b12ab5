#pragma once
// The player's current opponent in the arena, with one team for each round.

#include "core/base/singleton.h"
#include "data/records/player_request_response.h"

namespace game {

class PvPBattleData final : public MonoSingleton<PvPBattleData> {
public:
    std::string PlayerName, PlayerRegion, PlayerAvatar;  // empty if there is no opponent
    int Trophies = 0;
    std::vector<Team> Teams;

    void SetData(const PlayerRequestResponse& player);
    void SetData(std::string name, std::string region, std::string avatar, int trophies, std::vector<Team> teams);
    void ClearBattleData();
    int Rounds() const { return int(Teams.size()); }
    bool HaveBattleData(int rounds) const;  // whether there is an opponent with a team for each round
    int GetTeamRating() const;              // mean rating of all creatures; 0 if there are none

    DESCRIBE(PvPBattleData)
};

}  // namespace game
