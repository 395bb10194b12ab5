#pragma once
// Whom the player meets in the arena: the one opponent of the moment, with a team for each round.

#include "core/base/singleton.h"
#include "data/records/player_request_response.h"

namespace game {

class PvPBattleData final : public MonoSingleton<PvPBattleData> {
public:
    std::string PlayerName, PlayerRegion, PlayerAvatar;  // empty while there is nobody
    int Trophies = 0;
    std::vector<Team> Teams;

    void SetData(const PlayerRequestResponse& player);
    void SetData(std::string name, std::string region, std::string avatar, int trophies, std::vector<Team> teams);
    void ClearBattleData();
    int Rounds() const { return int(Teams.size()); }
    bool HaveBattleData(int rounds) const;  // somebody is there, with teams for that many
    int GetTeamRating() const;              // the mean of all creatures; 0 without any

    DESCRIBE(PvPBattleData)
};

}  // namespace game
